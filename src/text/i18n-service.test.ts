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

it.each([
  [['en-US'], 'zh_hant_tw', 'zh_hant_tw'],
  [['ar-EG', 'en_us', 'zh'], null, 'en-US'],
  [['zh-HK'], '', 'zh-HK'],
  // Chosen by a former version or another device, in a language that this one can't speak.
  [['zh-CN'], 'ar', 'zh-CN'],
  [['ar-EG'], null, 'en'],
])('on a device in %j with "%s" stored it starts in %s', (device, stored, tag) => {
  expect(setUp().service.initialLocaleTag(device, stored)).toBe(tag)
})

it.each([
  ['en-GB', 'Shelf', 'en'],
  ['zh-HK', '書架', 'zh-Hant'],
  ['zh-CN', '书架', 'zh-Hans'],
  ['ja', '本棚', 'ja'],
])('shows %s from the closest catalogue, and reads no other', async (tag, shelfWord, read) => {
  const { service, loadAsset, shelf } = setUp()
  await service.ensureInitialized(tag)
  expect([service.localeTag.value, shelf()]).toEqual([tag, shelfWord])
  expect(loadAsset.mock.calls).toEqual([[`assets/i18n/${read}.json`]])
})

it.each(['ar', '中文', ''])('changes nothing for an account in "%s", which has no catalogue', async (tag) => {
  const { service, shelf } = setUp()
  const saved: string[] = []
  await service.ensureInitialized('en-GB')
  service.persistLocaleTag = (it) => saved.push(it)
  await service.useAccountLocale(tag)
  expect([service.localeTag.value, shelf(), saved]).toEqual(['en-GB', 'Shelf', []])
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
  expect(loadAsset).toHaveBeenCalledTimes(2)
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

it('starts in English when the texts of the reader’s language cannot be had', async () => {
  const { service, shelf } = setUp()
  await service.ensureInitialized('de')
  expect([service.localeTag.value, shelf()]).toEqual(['en', 'Shelf'])
})
