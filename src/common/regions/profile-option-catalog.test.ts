import { expect, it } from 'vitest'
import { provideTexts } from '../../text/provide-texts'
import { ProfileOptionCatalog } from './profile-option-catalog'

it.each([
  ['en', 'Germany (DE)', 'AF'],
  ['zh-Hans', '德国（DE）', 'AL'],
  ['zh-TW', '德國（DE）', 'TT'],
])('names every region once in %s, in the order in which its readers look them up', async (locale, germany, first) => {
  await provideTexts(locale)
  const regions = ProfileOptionCatalog.regionsFor(locale)
  expect(regions.find(({ code }) => code === 'DE')?.label).toBe(germany)
  expect(regions[0]?.code).toBe(first)
  expect([regions.length, new Set(regions.map(({ code }) => code)).size]).toEqual([249, 249])
  // A code without a name would be one that no longer exists.
  expect(regions.filter(({ code, label }) => label.startsWith(code))).toEqual([])
})
