interface Limit {
  readonly maxHan?: number
}

/** Lengths as readers and the server count them: in characters, not in code units. */
export const ContentTextLimits = {
  length: (text: string): number => text.length - (text.match(/[\uD800-\uDBFF][\uDC00-\uDFFF]/g)?.length ?? 0),

  hanCount: (text: string): number => text.match(/\p{Script=Han}/gu)?.length ?? 0,

  fits: (text: string, max: number, { maxHan }: Limit = {}): boolean =>
    ContentTextLimits.length(text) <= max && (maxHan === undefined || ContentTextLimits.hanCount(text) <= maxHan),

  /** How long a chapter may be; Chinese says the same in fewer characters. */
  chapter: (sourceLocale: string | null): number =>
    /^zh(-|$)/i.test((sourceLocale ?? '').replaceAll('_', '-')) ? 10_000 : 60_000,
}
