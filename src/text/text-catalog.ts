import { developerLog } from '../core/developer-log'
import { VarnelLocaleTag } from './locale-tag'
import { VarnelPlural } from './plural'

/** Texts by name, in namespaces: {"reader": {"search": {"title": "..."}}}. */
export type CatalogTree = Readonly<Record<string, unknown>>

/** Values by placeholder. */
export type TextValues = Readonly<Record<string, string | number>>

function lookUp(tree: CatalogTree, key: string): string | null {
  let value: unknown = tree
  for (const name of key.split('.')) {
    if (typeof value !== 'object' || value === null || !Object.hasOwn(value, name)) return null
    value = (value as CatalogTree)[name]
  }
  return typeof value === 'string' ? value : null
}

// Hebrew, Arabic and their like, and the marks that turn what follows them.
const turns =
  /[\u0590-\u08ff\u202a-\u202e\u2066-\u2069\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u

/**
 * All in one pass: a title that reads "{count}" stays as it is. Where writing directions meet, a value is set apart
 * (U+2068, U+2069), since an Arabic title would otherwise turn the words beside it. Other values stay as they are: they
 * may be copied, like the code of an invitation.
 */
function fill(text: string, values: TextValues): string {
  const isTurned = turns.test(text)
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) => {
    if (!Object.hasOwn(values, name)) return placeholder
    const value = String(values[name])
    return isTurned || turns.test(value) ? `\u2068${value}\u2069` : value
  })
}

/** The texts of one interface language. */
export class VarnelTextCatalog {
  static readonly empty = new VarnelTextCatalog(VarnelLocaleTag.fallback, {})

  constructor(
    readonly localeTag: string,
    private readonly tree: CatalogTree,
  ) {}

  maybeText(key: string): string | null {
    return lookUp(this.tree, key)
  }

  /** A text that the catalogue lacks shows its key. */
  text(key: string): string {
    const text = this.maybeText(key)
    if (text === null) report(key)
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
function report(key: string) {
  if (reported.has(key)) return
  reported.add(key)
  developerLog('VarnelI18n', `Missing "${key}" in all catalogs.`)
}
