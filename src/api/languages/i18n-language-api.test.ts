/*
 * Checks how language tags are matched to the catalogue and how languages are named, with the
 * catalogue read from the local server. The reader's language is shared state, so it is set back
 * after each test.
 */
import { afterEach, describe, expect, it } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { testHttp } from '../../net/test-http'
import { provideTexts } from '../../text/provide-texts'
import { I18nLanguageApi, LanguageCatalog, languageIn, languageNameIn } from './i18n-language-api'

afterEach(async () => void (await provideTexts()))

const languages = () => new I18nLanguageApi(testHttp(createLocalServer().fetch)).languages().ask()

describe('the languages that the platform knows', () => {
  it.each([
    ['zh-TW', 'zh-Hant'],
    ['zh_CN', 'zh-Hans'],
    ['en-GB', 'en'],
    [' FR ', 'fr'],
    [' ', undefined],
    ['xx', undefined],
  ])('have for %j the option %s', async (tag, code) => {
    // `languageIn` gives null for no match, which `?.` turns into the undefined of the table.
    expect(languageIn(await languages(), tag)?.code).toBe(code)
  })

  it.each([
    ['zh-Hans', '日语', '繁体中文'],
    ['zh-HK', '日语', '繁體中文'],
    ['en', '日本語', '繁體中文'],
  ])('are named for a reader of %s', async (reader, japanese, traditional) => {
    await provideTexts(reader)
    const catalog = await languages()
    // An unknown code is shown trimmed, and a blank one as the empty text.
    expect(['ja', 'zh-Hant', ' xx ', ' '].map((code) => languageNameIn(catalog, code))).toEqual([
      japanese,
      traditional,
      'xx',
      '',
    ])
  })

  it('leave out what has no code', () => {
    // Only the last entry has a code; a locale alone isn't enough.
    const { options } = LanguageCatalog({ items: ['en', { locale: 'en' }, { code: 'en' }] })
    expect(options.map(({ code }) => code)).toEqual(['en'])
  })
})
