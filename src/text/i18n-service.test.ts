import { effect } from '@preact/signals'
import { expect, it, vi } from 'vitest'
import { AssetFailure } from '../platform/text-asset'
import { VarnelI18nService } from './i18n-service'

const words: Record<string, string> = { 'zh-Hans': '书架', 'zh-Hant': '書架', en: 'Shelf', ja: '本棚', fr: '{' }

function setUp() {
  const loadAsset = vi.fn(async (path: string) => {
    const tag = path.replace(/^assets\/i18n\/|\.json$/g, '')
    if (!(tag in words)) throw new AssetFailure(path)
    return tag === 'fr' ? words.fr! : JSON.stringify({ nav: { shelf: words[tag] } })
  })
  const service = new VarnelI18nService(loadAsset, [...Object.keys(words), 'de'])
  return { service, loadAsset, shelf: () => service.catalog.value.text('nav.shelf') }
}

it('starts in the stored language, else in the first of the device that has a catalogue', () => {
  const { service } = setUp()
  expect(service.initialLocaleTag(['en-US'], 'zh_hant_tw')).toBe('zh_hant_tw')
  expect(service.initialLocaleTag(['ar-EG', 'en_us', 'ja'], null)).toBe('en-US')
  expect(service.initialLocaleTag(['ar-EG'], '')).toBe('zh-Hans')
})

it.each([
  ['en-GB', 'Shelf', ['en', 'zh-Hans']],
  ['zh-HK', '書架', ['zh-Hans', 'zh-Hant']],
  ['zh-CN', '书架', ['zh-Hans']],
  ['ar', '书架', ['zh-Hans']],
])('shows %s from the closest catalogue that can be read', async (tag, shelfWord, read) => {
  const { service, loadAsset, shelf } = setUp()
  await service.useLocale(tag)
  expect([service.localeTag.value, shelf()]).toEqual([tag, shelfWord])
  expect(loadAsset.mock.calls.map(([path]) => path).sort()).toEqual(read.map((it) => `assets/i18n/${it}.json`))
})

it('tells everyone of a switch once and saves the choice', async () => {
  const { service, loadAsset, shelf } = setUp()
  const saved: string[] = []
  await service.ensureInitialized('en')
  await service.ensureInitialized('ja')
  service.persistLocaleTag = (tag) => saved.push(tag)
  const seen: string[] = []
  const stop = effect(() => void seen.push(shelf()))
  await service.useLocale('ja_jp')
  await service.useAccountLocale('ja-JP')
  await service.useAccountLocale(null)
  await service.useAccountLocale('en')
  stop()
  expect(seen).toEqual(['Shelf', '本棚', 'Shelf'])
  expect(saved).toEqual(['ja-JP', 'en'])
  expect(service.localeRevision.value).toBe(3)
  expect(loadAsset).toHaveBeenCalledTimes(3)
})

it('keeps the language chosen last, also when an earlier one arrives after it', async () => {
  const { service, loadAsset, shelf } = setUp()
  const saved: string[] = []
  service.persistLocaleTag = (tag) => saved.push(tag)
  await service.useLocale('zh-Hans')
  let deliver = (_: string) => {}
  loadAsset.mockImplementationOnce(() => new Promise((resolve) => (deliver = resolve)))
  const slow = service.useLocale('ja')
  await service.useLocale('en')
  deliver('{"nav":{"shelf":"本棚"}}')
  await slow
  expect([shelf(), saved]).toEqual(['Shelf', ['zh-Hans', 'en']])
})

it('changes nothing when the texts cannot be had, and tries again the next time', async () => {
  const { service, loadAsset, shelf } = setUp()
  loadAsset.mockRejectedValueOnce(new AssetFailure('offline'))
  await expect(service.useLocale('zh-Hans')).rejects.toThrow(AssetFailure)
  expect(service.localeRevision.value).toBe(0)
  await service.useLocale('ja')
  for (const tag of ['fr', 'de']) await expect(service.useLocale(tag)).rejects.toThrow()
  expect([service.localeTag.value, shelf()]).toEqual(['ja', '本棚'])
})

it('starts in the first language of all when the texts of the reader’s cannot be had', async () => {
  const { service, shelf } = setUp()
  await service.ensureInitialized('de')
  expect([service.localeTag.value, shelf()]).toEqual(['de', '书架'])
})
