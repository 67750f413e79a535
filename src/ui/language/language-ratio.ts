import { VarnelSupportedLanguage } from './supported-language'

/** The share that one language has in a set of works, in percent. */
export interface VarnelLanguageRatio {
  readonly language: VarnelSupportedLanguage
  readonly percent: number
}

export const VarnelLanguageRatio = {
  /** The largest first; tags that name no known language do not count. */
  fromLocales(tags: Iterable<string | null | undefined>): readonly VarnelLanguageRatio[] {
    const counts = new Map<VarnelSupportedLanguage, number>()
    let total = 0
    for (const tag of tags) {
      const language = VarnelSupportedLanguage.fromLocale(tag)
      if (!language) continue
      counts.set(language, (counts.get(language) ?? 0) + 1)
      total++
    }
    return [...counts]
      .sort(([, first], [, second]) => second - first)
      .map(([language, count]) => ({ language, percent: (count / total) * 100 }))
  },
}
