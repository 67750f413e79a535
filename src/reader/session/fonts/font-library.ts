import { batch, type Signal, signal } from '@preact/signals'
import { service } from '../../../core/registry'
import { download } from '../../../platform/download'
import { Failure, ignoreFailure } from '../../../platform/failure'
import { type FileStore, openFileStore } from '../../../platform/file-store'
import { registerTypeface } from '../../../platform/typeface'
import { ReaderFont } from './reader-font'

class FontVerificationFailure extends Failure {}

/** Where the list of fonts lies. Without it there is none to choose from. */
const buildCatalog: string = import.meta.env.VITE_FONT_CATALOG ?? ''

const catalogLimit = 64 * 1024
const minute = 60_000

const catalogPath = 'catalog-v1.json'
const entryPath = (key: string) => `${key}/font.json`
const filePath = (key: string) => `${key}/font.ttf`

/** The digests of the fonts that are always offered. */
const buildDigests = {
  'lxgw-wenkai': import.meta.env.VITE_FONT_LXGW_WENKAI_SHA256,
  literata: import.meta.env.VITE_FONT_LITERATA_SHA256,
}

interface Device {
  readonly catalogAddress: string
  readonly digests?: Readonly<Record<string, string | undefined>>
  readonly files: FileStore
  readonly download: typeof download
  /** Lets the page draw with a file's letters. */
  readonly register: typeof registerTypeface
}

export interface ReaderFontState {
  /** In percent, while it is being fetched. */
  readonly progress: number | null
  readonly hasFailed: boolean
  readonly isOnDevice: boolean
}

type Keyed<T> = ReadonlyMap<string, T>

function put<T>(map: Signal<Keyed<T>>, key: string, value: T | null) {
  const next = new Map(map.peek())
  if (value === null) next.delete(key)
  else next.set(key, value)
  map.value = next
}

/** The typefaces that readers can fetch, and those that lie on the device. Nothing is fetched that nobody asked for. */
export class ReaderFontLibrary {
  private readonly catalog = signal<readonly ReaderFont[]>([])
  private readonly installed = signal<Keyed<ReaderFont>>(new Map())
  /** Ready to be drawn with. */
  private readonly loaded = signal<Keyed<ReaderFont>>(new Map())
  private readonly progress = signal<Keyed<number>>(new Map())
  private readonly failed = signal<Keyed<true>>(new Map())
  private readonly uses = new Map<string, Promise<boolean>>()
  private refreshing: Promise<void> | null = null
  private refreshedAt = Number.NEGATIVE_INFINITY
  private index: Promise<void> | null = null

  constructor(private readonly device: Device) {}

  /** The chosen font, once it can be drawn with; null when it has no letters for the language. */
  active(key: string | null, localeTag: string | null): ReaderFont | null {
    const font = key === null ? undefined : this.loaded.value.get(key)
    return font && ReaderFont.serves(font, localeTag) ? font : null
  }

  /** What there is for a language: of each font one version, the chosen one if it is on the device. */
  forLocale(localeTag: string | null, chosenKey: string | null): readonly ReaderFont[] {
    const chosen = chosenKey === null ? undefined : this.installed.value.get(chosenKey)
    const { catalogAddress, digests = {} } = this.device
    const always = ReaderFont.alwaysOffered(catalogAddress, digests)
    const fonts = [...always, ...this.catalog.value, ...this.installed.value.values(), ...(chosen ? [chosen] : [])]
    const byId = new Map(fonts.map((font) => [font.id, font]))
    return [...byId.values()].filter((font) => ReaderFont.serves(font, localeTag))
  }

  stateOf(font: ReaderFont): ReaderFontState {
    const key = ReaderFont.keyOf(font)
    return {
      progress: this.progress.value.get(key) ?? null,
      hasFailed: this.failed.value.has(key),
      isOnDevice: this.installed.value.has(key),
    }
  }

  /** Makes a font ready that the reader chose before, if it is still on the device. */
  async restore(key: string | null): Promise<boolean> {
    if (key === null) return false
    await this.readIndex()
    const font = this.installed.peek().get(key)
    return font !== undefined && this.use(font, { mayDownload: false })
  }

  /** Makes a font ready to be read in, and fetches it where it has to. Returns whether it is ready. */
  use(font: ReaderFont, { mayDownload = true } = {}): Promise<boolean> {
    const key = ReaderFont.keyOf(font)
    if (this.loaded.peek().has(key)) return Promise.resolve(true)
    const use = this.uses.get(key) ?? this.makeReady(font, mayDownload).finally(() => this.uses.delete(key))
    this.uses.set(key, use)
    return use
  }

  /** Asks for the list of fonts, once a minute at most. */
  refresh(): Promise<void> {
    if (Date.now() - this.refreshedAt < minute) return Promise.resolve()
    this.refreshing ??= this.fetchCatalog()
      .catch(ignoreFailure)
      .finally(() => {
        this.refreshing = null
      })
    return this.refreshing
  }

  private async fetchCatalog() {
    const { catalogAddress, files } = this.device
    await this.readIndex()
    if (!ReaderFont.isPublicAddress(catalogAddress)) return
    const text = new TextDecoder().decode(await this.device.download(catalogAddress, { limit: catalogLimit }))
    const fonts = ReaderFont.readCatalog(text, catalogAddress)
    if (!fonts) return
    this.catalog.value = fonts
    this.refreshedAt = Date.now()
    await files.write({ [catalogPath]: text })
  }

  private readIndex(): Promise<void> {
    this.index ??= this.readDevice().catch(ignoreFailure)
    return this.index
  }

  private async readDevice() {
    const { catalogAddress, files } = this.device
    const sizes = await files.list()
    const found = new Map<string, ReaderFont>()
    for (const path of sizes.keys()) {
      if (!path.endsWith('/font.json')) continue
      const font = ReaderFont.read(await files.readText(path))
      const key = font && ReaderFont.keyOf(font)
      if (font && key && path === entryPath(key) && sizes.get(filePath(key)) === font.bytes) found.set(key, font)
    }
    const isOffered = ReaderFont.isPublicAddress(catalogAddress)
    const kept = isOffered ? ReaderFont.readCatalog(await files.readText(catalogPath), catalogAddress) : null
    batch(() => {
      if (kept) this.catalog.value = kept
      this.installed.value = found
    })
  }

  private async makeReady(font: ReaderFont, mayDownload: boolean): Promise<boolean> {
    const key = ReaderFont.keyOf(font)
    try {
      await this.readIndex()
      const file = (await this.readFile(font)) ?? (mayDownload ? await this.fetchFile(font) : null)
      if (!file) return false
      await this.device.register(ReaderFont.familyOf(font), file)
      batch(() => {
        put(this.loaded, key, font)
        put(this.failed, key, null)
      })
      return true
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      if (mayDownload) put(this.failed, key, true)
      return false
    } finally {
      put(this.progress, key, null)
    }
  }

  /** Null when it isn't there, or no longer what it was. */
  private async readFile(font: ReaderFont) {
    const key = ReaderFont.keyOf(font)
    if (!this.installed.peek().has(key)) return null
    const file = await this.device.files.readBytes(filePath(key)).catch(ignoreFailure)
    if (file && (await isGenuine(font, file))) return file
    put(this.installed, key, null)
    return null
  }

  private async fetchFile(font: ReaderFont) {
    const key = ReaderFont.keyOf(font)
    batch(() => {
      put(this.failed, key, null)
      put(this.progress, key, 0)
    })
    const onBytes = (received: number) => {
      const percent = Math.floor((received * 100) / font.bytes)
      if (percent !== this.progress.peek().get(key)) put(this.progress, key, percent)
    }
    const file = await this.device.download(font.url, { limit: font.bytes, onBytes })
    if (!(await isGenuine(font, file))) throw new FontVerificationFailure('Reader font verification failed')
    await this.device.files.write({ [filePath(key)]: file, [entryPath(key)]: JSON.stringify(font) })
    put(this.installed, key, font)
    return file
  }
}

/** Whether a file is the very one that its entry describes, and a typeface. The digest is reckoned beside the page. */
async function isGenuine({ bytes, sha256 }: ReaderFont, file: Uint8Array<ArrayBuffer>): Promise<boolean> {
  if (file.length !== bytes || file.length < 12) return false
  const signature = String.fromCharCode(...file.subarray(0, 4))
  if (signature !== '\0\x01\0\0' && signature !== 'OTTO') return false
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', file))
  return [...digest].map((byte) => byte.toString(16).padStart(2, '0')).join('') === sha256
}

export const readerFontLibrary = service(
  'ReaderFontLibrary',
  () =>
    new ReaderFontLibrary({
      catalogAddress: buildCatalog,
      digests: buildDigests,
      files: openFileStore('varnel_reader_fonts'),
      download,
      register: registerTypeface,
    }),
)
