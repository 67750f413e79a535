/*
 * Runs raw language tags through the parser and compares three readings of each: the cleaned tag,
 * the locale for `Intl` and the key of the language's name.
 */
import { expect, it } from 'vitest'
import { VarnelLocaleTag } from './locale-tag'

// `zh-HK` keeps its short tag, but its region alone makes the locale `zh-Hant-HK`.
it.each([
  ['zh_hant_tw', 'zh-Hant-TW', 'zh-Hant-TW', 'zhHant'],
  ['zh-HK', 'zh-HK', 'zh-Hant-HK', 'zhHant'],
  ['zh-Hans-HK', 'zh-Hans-HK', 'zh-Hans-HK', 'zhHans'],
  ['zh', 'zh', 'zh-Hans-CN', 'zhHans'],
  [null, 'zh-Hans', 'zh-Hans-CN', 'zhHans'],
  [' - ', 'zh', 'zh-Hans-CN', 'zhHans'],
  ['EN-us', 'en-US', 'en-US', 'en'],
  ['es-419', 'es-419', 'es-419', 'es'],
  ['en-中文', 'en', 'en', 'en'],
  ['en-GB-oed', 'en-GB', 'en-GB', 'en'],
  ['ca-ES-valencia', 'ca-ES', 'ca-ES', 'ca'],
])('reads %s', (raw, canonical, locale, nameKey) => {
  const tag = VarnelLocaleTag.parse(raw)
  expect([tag.tag, VarnelLocaleTag.toLocale(tag), VarnelLocaleTag.languageNameKey(tag)]).toEqual([
    canonical,
    locale,
    nameKey,
  ])
})
