import { developerLog } from '../core/developer-log'
import { VarnelLocaleTag } from './locale-tag'
import { VarnelPlural } from './plural'

/** Texts by name, in namespaces: {"reader": {"search": {"title": "..."}}}. */
export type CatalogTree = Readonly<Record<string, unknown>>

/** Values by placeholder; they are put in one after the other, in this order. */
export type TextValues = Readonly<Record<string, string | number>>

function lookUp(tree: CatalogTree, key: string): string | null {
  let value: unknown = tree
  for (const name of key.split('.')) {
    if (typeof value !== 'object' || value === null || !Object.hasOwn(value, name)) return null
    value = (value as CatalogTree)[name]
  }
  return typeof value === 'string' ? value : null
}

const fill = (text: string, values: TextValues) =>
  Object.entries(values).reduce((filled, [name, value]) => filled.replaceAll(`{${name}}`, () => String(value)), text)

/** The texts of one interface language, and behind them those of the language that has every text. */
export class VarnelTextCatalog {
  static readonly empty = new VarnelTextCatalog(VarnelLocaleTag.fallback, {}, {})

  readonly fallbackLocaleTag = VarnelLocaleTag.fallback

  constructor(
    readonly localeTag: string,
    private readonly primary: CatalogTree,
    private readonly fallback: CatalogTree,
  ) {}

  maybeText(key: string): string | null {
    const text = lookUp(this.primary, key)
    if (text !== null) return text
    const fallback = lookUp(this.fallback, key)
    if (fallback !== null) report(`Missing "${key}" in ${this.localeTag}, fallback to ${this.fallbackLocaleTag}.`)
    return fallback
  }

  /** A text that no catalogue has shows its key. */
  text(key: string): string {
    const text = this.maybeText(key)
    if (text === null) report(`Missing "${key}" in all catalogs.`)
    return text ?? key
  }

  format(key: string, values: TextValues): string {
    return fill(this.text(key), values)
  }

  plural(key: string, count: number, values: TextValues): string {
    const category = VarnelPlural.categoryOf(this.localeTag, count)
    return fill(this.maybeText(`${key}.${category}`) ?? this.text(`${key}.other`), values)
  }
}

const reported = new Set<string>()

/** Once a text: a list would otherwise repeat the same line for every row. */
function report(line: string) {
  if (reported.has(line)) return
  reported.add(line)
  developerLog('VarnelI18n', line)
}
