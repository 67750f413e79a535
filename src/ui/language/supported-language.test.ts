import { afterEach, describe, expect, it } from 'vitest'
import { provideTexts } from '../../text/provide-texts'
import { VarnelLanguageRatio } from './language-ratio'
import { VarnelSupportedLanguage } from './supported-language'

describe('VarnelSupportedLanguage', () => {
  afterEach(async () => void (await provideTexts()))

  it.each([
    ['zh_Hant', 'zhHant'],
    ['ZH-mo', 'zhHant'],
    ['zh-Hans-HK', 'zhHans'],
    ['pt-BR', 'pt'],
    ['  ', null],
    [undefined, null],
    ['tl', null],
    ['toString', null],
  ])('reads %j as %j', (tag, language) => expect(VarnelSupportedLanguage.fromLocale(tag)).toBe(language))

  it('has a name in the language of the interface for every language', async () => {
    await provideTexts('en')
    expect(VarnelSupportedLanguage.label('ko')).toBe('Korean')
    expect(VarnelSupportedLanguage.all.map(VarnelSupportedLanguage.label).filter((it) => it.length < 3)).toEqual([])
  })
})

it('counts the languages of a set, the largest first, and leaves out what it does not know', () => {
  const shares = (...tags: (string | null)[]) =>
    VarnelLanguageRatio.fromLocales(tags).map(({ language, percent }) => `${language} ${percent.toFixed(1)}`)
  expect(shares('zh-CN', 'en', 'en-GB', null, 'xx')).toEqual(['en 66.7', 'zhHans 33.3'])
  expect(shares('ja', 'fr', 'fr', 'ja')).toEqual(['ja 50.0', 'fr 50.0'])
  expect(shares(null, 'xx')).toEqual([])
})
