import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { LanguageOption } from '../../api/languages/i18n-language-api'
import { provideTexts } from '../../text/provide-texts'
import { LanguageChoice, labelOfLanguage } from './language-choice'

const options = [
  { code: 'zh', locale: 'zh-Hant', native_name: '繁體中文', zh_name: '繁体中文' },
  { code: 'fr', native_name: 'français', english_name: 'French' },
  { code: 'en', english_name: 'English' },
  { code: 'ja', native_name: '日本語', english_name: 'Japanese' },
  { english_name: 'Nameless' },
].map((json) => LanguageOption(json))

beforeEach(async () => void (await provideTexts('en')))
afterEach(async () => void (await provideTexts()))

const found = (choice: LanguageChoice) =>
  choice.sections.value.map(({ letter, options }) => `${letter}: ${options.map(labelOfLanguage).join()}`)

describe('LanguageChoice', () => {
  it('finds languages by any of their names, under the letter of their tag', () => {
    const choice = new LanguageChoice(options, [])
    expect(found(choice)).toEqual(['E: English', 'F: French', 'J: Japanese', 'Z: Traditional Chinese'])
    choice.searchText.value = ' FR '
    expect(found(choice)).toEqual(['F: French'])
    choice.searchText.value = '繁体'
    expect(found(choice)).toEqual(['Z: Traditional Chinese'])
    choice.searchText.value = 'klingon'
    expect(found(choice)).toEqual([])
  })

  it('keeps the order of the choice, and leaves the given one alone', () => {
    const given = new Set(['en', 'xx'])
    const choice = new LanguageChoice(options, given)
    choice.toggle('ja')
    choice.toggle('en')
    choice.toggle('en')
    expect([...choice.selected]).toEqual(['xx', 'ja', 'en'])
    expect([...given]).toEqual(['en', 'xx'])
  })

  it('leaves the letters on back and on typing, before the sheet may close', () => {
    const choice = new LanguageChoice(options, [])
    choice.isIndexOpen.value = true
    expect([choice.handleBack(), choice.isIndexOpen.value, choice.handleBack()]).toEqual([true, false, false])
    choice.isIndexOpen.value = true
    choice.searchText.value = 'f'
    expect(choice.isIndexOpen.value).toBe(false)
  })
})
