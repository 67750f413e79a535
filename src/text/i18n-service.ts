import { batch, type ReadonlySignal, signal } from '@preact/signals'
import { isJsonObject } from '../core/json'
import { find, service } from '../core/registry'
import { asFailure, Failure } from '../platform/failure'
import { loadTextAsset } from '../platform/text-asset'
import { VarnelLocaleTag } from './locale-tag'
import { shippedCatalogs } from './shipped-catalogs'
import { type CatalogTree, VarnelTextCatalog } from './text-catalog'

export class CatalogFailure extends Failure {}

/** Catalogues that may serve a language, the closest first. */
function candidates(tag: VarnelLocaleTag): readonly string[] {
  if (tag.language !== 'zh') return [...new Set([tag.tag, tag.language])]
  return [tag.tag, ...(VarnelLocaleTag.isTraditionalChinese(tag) ? ['zh-Hant'] : []), 'zh-Hans']
}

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
    private readonly catalogs: readonly string[] = shippedCatalogs,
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
  async ensureInitialized(tag: string = VarnelLocaleTag.fallback): Promise<void> {
    // Texts in another language are better than none.
    if (this.revision.peek() === 0) await this.load(tag, { orFallback: true })
  }

  /** The stored choice, else the first language of the device that has a catalogue. */
  initialLocaleTag(deviceLocales: readonly string[], stored: string | null): string {
    const device = deviceLocales.find((locale) => this.hasUiCatalog(locale))
    return stored || VarnelLocaleTag.parse(device).tag
  }

  /** Switches the interface; when that fails, or the reader meanwhile chose again, nothing changes. */
  async useLocale(tag: string): Promise<void> {
    if (await this.load(tag)) this.persistLocaleTag?.(this.currentTag.peek())
  }

  /** The language that a signed-in account carries. */
  async useAccountLocale(tag: string | null): Promise<void> {
    if (!tag) return
    const wanted = VarnelLocaleTag.parse(tag).tag
    if (wanted !== this.currentTag.peek()) await this.useLocale(wanted)
  }

  hasUiCatalog(tag: string): boolean {
    return this.shippedFor(VarnelLocaleTag.parse(tag)).length > 0
  }

  private shippedFor(tag: VarnelLocaleTag): readonly string[] {
    return candidates(tag).filter((candidate) => this.catalogs.includes(candidate))
  }

  private async load(raw: string, { orFallback = false } = {}): Promise<boolean> {
    const load = ++this.newestLoad
    const tag = VarnelLocaleTag.parse(raw)
    const fallback = this.tree(VarnelLocaleTag.fallback)
    const closest = tag.tag === VarnelLocaleTag.fallback ? fallback : this.closestTree(tag)
    const [primaryTree, fallbackTree] = await Promise.all([
      orFallback ? closest.catch((thrown) => asFailure(thrown) && fallback) : closest,
      fallback,
    ])
    if (load !== this.newestLoad) return false
    batch(() => {
      this.currentTag.value = tag.tag
      this.currentCatalog.value = new VarnelTextCatalog(tag.tag, primaryTree, fallbackTree)
      this.revision.value++
    })
    return true
  }

  /** Empty for a language that has no catalogue; fails when those that it has cannot be read. */
  private async closestTree(tag: VarnelLocaleTag): Promise<CatalogTree> {
    let failure: Failure | null = null
    for (const candidate of this.shippedFor(tag)) {
      try {
        return await this.tree(candidate)
      } catch (thrown) {
        failure = asFailure(thrown)
      }
    }
    if (failure) throw failure
    return {}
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
