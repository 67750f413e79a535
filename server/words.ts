import type { Context } from 'hono'
import { dataOf, namesIn, once } from './library/files'

/** What the server itself says. Further languages stand in `library/words/`, by the English. */
export type Words = readonly [chinese: string, english: string]

type Dictionary = Readonly<Record<string, string>>

const dictionaries = once(
  () => new Map(namesIn('words').map((file) => [file.replace('.json', ''), dataOf<Dictionary>('words', file)])),
)

/** The language of the app's buttons and menus, in which the server names things. */
const languageOf = (c: Context): string => c.req.header('x-varnel-locale') ?? 'zh-Hans'

export const isAskedInChinese = (c: Context): boolean => languageOf(c).startsWith('zh')

export function worded(c: Context, [chinese, english]: Words): string {
  return dictionaries().get(languageOf(c))?.[english] ?? (isAskedInChinese(c) ? chinese : english)
}
