import { batch, type ReadonlySignal, signal } from '@preact/signals'
import { isJsonObject } from '../core/json'
import { find, service } from '../core/registry'
import { Failure, ignoreFailure } from '../platform/failure'
import { loadTextAsset } from '../platform/text-asset'
import { VarnelLocaleTag } from './locale-tag'
import { type CatalogTree, VarnelTextCatalog } from './text-catalog'

export class CatalogFailure extends Failure {}

/** The languages that the interface speaks. Only the names of the files are taken into the build, not what is in them. */
export const spokenLanguages: readonly string[] = Object.keys(import.meta.glob('/public/assets/i18n/*.json')).map(
  (path) => path.replace(/^.*\/|\.json$/g, ''),
)

/** For whoever's language the app doesn't speak. */
const commonLanguage = 'en'

/** Owns the language of the interface: its catalogue, and the signals by which everyone else follows a switch. */
export class VarnelI18nService {
  /** Keeps the reader's choice for the next start. */
  persistLocaleTag: ((tag: string) => void) | null = null

  /** Raised by whoever changes the language that works are read in; lists of works reload on it. */
  readonly contentLocaleRevision = signal(0)

  private readonly revision = signal(0)
  private readonly currentTag = signal(VarnelLocaleTag.fallback)
  private readonly currentCatalog = signal(VarnelTextCatalog.empty)
  private readonly trees = new Map<string, Promise<CatalogTree>>()
  private newestLoad = 0

  constructor(
    private readonly loadAsset: (path: string) => Promise<string> = loadTextAsset,
    private readonly catalogs: readonly string[] = spokenLanguages,
  ) {}

  /** Rises with every language that was loaded, the first included. */
  get localeRevision(): ReadonlySignal<number> {
    return this.revision
  }

  /** What was asked for, say "en-GB"; the texts come from the closest catalogue. */
  get localeTag(): ReadonlySignal<string> {
    return this.currentTag
  }

  get catalog(): ReadonlySignal<VarnelTextCatalog> {
    return this.currentCatalog
  }

  /** At start: loads the first language, unless an earlier attempt to start already did. */
  async ensureInitialized(tag: string = commonLanguage): Promise<void> {
    if (this.revision.peek() > 0) return
    // What is asked of the server meanwhile is asked for in this language.
    if (this.hasUiCatalog(tag)) this.currentTag.value = VarnelLocaleTag.parse(tag).tag
    await this.load(tag).catch(ignoreFailure)
    // Texts in another language are better than none.
    if (this.revision.peek() === 0) await this.load(commonLanguage)
  }

  /** The stored choice, else the first language of the device that the interface speaks. */
  initialLocaleTag(deviceLocales: readonly string[], stored: string | null): string {
    if (stored && this.catalogOf(stored)) return stored
    return VarnelLocaleTag.parse(deviceLocales.find((locale) => this.hasUiCatalog(locale)) ?? commonLanguage).tag
  }

  /**
   * Switches the interface. Nothing changes for a language without texts, when they can't be had, or when the reader
   * meanwhile chose again.
   */
  async useLocale(tag: string): Promise<void> {
    if (await this.load(tag)) this.persistLocaleTag?.(this.currentTag.peek())
  }

  /** The language that a signed-in account carries. */
  async useAccountLocale(tag: string | null): Promise<void> {
    if (!tag) return
    const wanted = VarnelLocaleTag.parse(tag).tag
    if (wanted !== this.currentTag.peek()) await this.useLocale(wanted)
  }

  /** What the interface speaks for an account that carries this language: the present one where it has no texts. */
  spokenFor(tag: string): string {
    return tag !== '' && this.hasUiCatalog(tag) ? tag : this.currentTag.value
  }

  /** Whether the interface is offered in this language. */
  hasUiCatalog(tag: string): boolean {
    return this.catalogOf(tag) !== null
  }

  private catalogOf(raw: string): string | null {
    const tag = VarnelLocaleTag.parse(raw)
    const chinese = VarnelLocaleTag.isTraditionalChinese(tag) ? 'zh-Hant' : 'zh-Hans'
    const closest = tag.language === 'zh' ? [chinese] : [tag.tag, tag.language]
    return closest.find((catalog) => this.catalogs.includes(catalog)) ?? null
  }

  private async load(raw: string): Promise<boolean> {
    const catalog = this.catalogOf(raw)
    if (!catalog) return false
    const load = ++this.newestLoad
    const tree = await this.tree(catalog)
    if (load !== this.newestLoad) return false
    batch(() => {
      const { tag } = VarnelLocaleTag.parse(raw)
      this.currentTag.value = tag
      this.currentCatalog.value = new VarnelTextCatalog(tag, tree)
      this.revision.value++
    })
    return true
  }

  /** Read once and kept; a failed read is forgotten, so that the next switch tries again. */
  private tree(catalog: string): Promise<CatalogTree> {
    const known = this.trees.get(catalog)
    if (known) return known
    const reading = this.read(catalog)
    this.trees.set(catalog, reading)
    reading.catch(() => this.trees.delete(catalog))
    return reading
  }

  private async read(catalog: string): Promise<CatalogTree> {
    const text = await this.loadAsset(`assets/i18n/${catalog}.json`)
    try {
      const tree: unknown = JSON.parse(text)
      if (isJsonObject(tree)) return tree
    } catch (cause) {
      throw new CatalogFailure(`The texts of ${catalog} are damaged`, { cause })
    }
    throw new CatalogFailure(`The texts of ${catalog} are no object`)
  }
}

export const i18nService = service('VarnelI18nService', () => new VarnelI18nService())

/** To be watched by what must reload, not only show itself anew, when the interface changes its language. */
export const localeRevision = (): number => find(i18nService).localeRevision.value
