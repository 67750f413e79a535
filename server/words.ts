import type { Context } from 'hono'
import { dataOf, namesIn, once } from './library/files'

/** What the server itself says. Further languages stand in `library/words/`, by the English. */
export type Words = readonly [chinese: string, english: string]

type Dictionary = Readonly<Record<string, string>>

/** One text may be asked for by many tags: "zh-CN", "zh" and "zh-Hans" mean the same. */
export function languageOf(tag: string): string {
  const [language = '', ...rest] = tag.toLowerCase().split(/[-_]/)
  if (language !== 'zh') return language
  return rest.some((part) => ['hant', 'tw', 'hk', 'mo'].includes(part)) ? 'zh-hant' : 'zh-hans'
}

const dictionaries = once(
  () =>
    new Map(namesIn('words').map((file) => [languageOf(file.replace('.json', '')), dataOf<Dictionary>('words', file)])),
)

/** The language of the app's buttons and menus, in which the server names things. Its own pages have it in their address. */
const languageAsked = (c: Context): string => languageOf(c.req.header('x-varnel-locale') ?? c.req.query('lang') ?? 'zh')

export const isAskedInChinese = (c: Context): boolean => languageAsked(c).startsWith('zh')

export function worded(c: Context, [chinese, english]: Words): string {
  return dictionaries().get(languageAsked(c))?.[english] ?? (isAskedInChinese(c) ? chinese : english)
}

/** 288K, 28.8万. */
export const shortCount = (c: Context, count: number): string =>
  new Intl.NumberFormat(`${languageAsked(c)}-u-nu-latn`, { notation: 'compact', maximumFractionDigits: 1 }).format(
    count,
  )
