/*
 * Checks the film text that the app ships: which language a device gets, that each has words, and
 * that damaged text is refused.
 */
import { readFile } from 'node:fs/promises'
import { expect, it } from 'vitest'
import { OnboardingFilmText } from './film-text'

const text = OnboardingFilmText.parse(await readFile('public/assets/onboarding/onboarding_phone.json', 'utf8'))

it.each([
  ['zh-TW', 'zh-Hant'],
  ['zh-Hant-CN', 'zh-Hant'],
  ['zh-SG', 'zh-Hans'],
  ['pt_BR', 'pt'],
  ['EN-us', 'en'],
  ['xx', 'en'],
])('offers a device that speaks %s the language %s', (tag, code) => {
  expect(text.langs[text.indexForSystem(tag)]?.code).toBe(code)
})

it('has words in every language', () => {
  // `copyFor` falls back to the very same English object, so comparing by identity finds a
  // language without copy.
  for (const { code } of text.langs) if (code !== 'en') expect(text.copyFor(code)).not.toBe(text.copyFor('en'))
})

it.each(['', '[]', '{"langs":[],"copy":{}}', '{"langs":[{"code":"en"}],"copy":{}}'])('refuses %s', (damaged) => {
  expect(() => OnboardingFilmText.parse(damaged)).toThrow(Error)
})
