/** A language as people and devices write it ("zh_hant_tw", "EN-us"), read once into its parts. */
export interface VarnelLocaleTag {
  readonly language: string
  /** Four letters, for example "Hant". */
  readonly script: string | null
  /** For example "TW" or "419". */
  readonly region: string | null
  /** The parts that are known, joined in the usual order. */
  readonly tag: string
}

const traditionalRegions = ['TW', 'HK', 'MO']

const joined = (...parts: readonly (string | null)[]) => parts.filter((part) => part !== null).join('-')

export const VarnelLocaleTag = {
  fallback: 'zh-Hans',

  parse(raw: string | null | undefined): VarnelLocaleTag {
    const parts = (raw?.trim() || VarnelLocaleTag.fallback).replaceAll('_', '-').split('-')
    const [first = 'zh', ...rest] = parts.filter((part) => part.trim() !== '')
    const language = first.toLowerCase()
    let script: string | null = null
    let region: string | null = null
    // Whatever else stands in a tag is left out: `Intl` throws at what it doesn't know.
    for (const part of rest) {
      if (/^[a-z]{4}$/i.test(part)) script = part.charAt(0).toUpperCase() + part.slice(1).toLowerCase()
      else if (/^([a-z]{2}|\d{3})$/i.test(part)) region = part.toUpperCase()
    }
    return { language, script, region, tag: joined(language, script, region) }
  },

  /** Looks at script and region only; ask for the language first. */
  isTraditionalChinese({ script, region }: VarnelLocaleTag): boolean {
    if (script === 'Hant') return true
    return script !== 'Hans' && region !== null && traditionalRegions.includes(region)
  },

  /** For `lang` attributes and `Intl`: Chinese always tells its script, since browsers pick its typeface by it. */
  toLocale(tag: VarnelLocaleTag): string {
    if (tag.language !== 'zh') return tag.tag
    return VarnelLocaleTag.isTraditionalChinese(tag)
      ? joined('zh', 'Hant', tag.region ?? 'TW')
      : joined('zh', 'Hans', tag.region ?? 'CN')
  },

  /** Names the language itself: two tags with the same key are written in the same language. */
  languageNameKey(tag: VarnelLocaleTag): string {
    if (tag.language !== 'zh') return tag.language
    return VarnelLocaleTag.isTraditionalChinese(tag) ? 'zhHant' : 'zhHans'
  },
}
