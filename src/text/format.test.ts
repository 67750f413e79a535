import { effect } from '@preact/signals'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { ContentTextLimits } from './content-text-limits'
import { lookAtClock, VarnelFormat } from './format'
import { VarnelExploreRankingsPageText } from './groups/explore/explore-rankings-text'
import { provideTexts } from './provide-texts'
import { textNow } from './use-text'

beforeEach(() => provideTexts('en'))
afterEach(() => vi.useRealTimers())

describe('counts', () => {
  it.each([
    ['en', [999, 1000, 1200, 9999, 999_999, 2_500_000], ['999', '1K', '1.2K', '10K', '1000K', '2.5M']],
    ['zh-Hans', [999, 1000, 9999, 15_000, 100_000_000], ['999', '1千', '10千', '1.5万', '10000万']],
    ['ja', [1904, 9999, 15_000], ['1904', '9999', '1.5万']],
  ])('are short in %s', async (tag, counts, shown) => {
    await provideTexts(tag)
    expect(counts.map(VarnelFormat.count)).toEqual(shown)
  })
})

it('sets the thousands of long numbers apart, also within texts', async () => {
  const shown = () => [9999, 287_753].map((count) => textNow(VarnelExploreRankingsPageText).metricReaders(count))
  expect(shown()).toEqual(['9999 readers', '287,753 readers'])
  await provideTexts('de')
  expect(shown()[1]).toContain('287.753')
})

describe('relative time', () => {
  it.each([
    ['2026-03-10T12:00:30', 'just now'],
    ['2026-03-10T11:59:01', 'just now'],
    ['2026-03-10T11:59:00', '1 min ago'],
    ['2026-03-10T11:00:01', '59 min ago'],
    ['2026-03-10T10:00:00', '2 hours ago'],
    ['2026-03-09T23:59:00', 'yesterday'],
    ['2026-03-08T12:00:00', '2 days ago'],
    ['2026-03-04T00:10:00', '6 days ago'],
    ['2026-03-02T12:00:00', 'Mar 2'],
    ['2025-12-31T12:00:00', 'Dec 31, 2025'],
  ])('of %s is "%s"', (time, shown) => {
    vi.useFakeTimers({ now: new Date('2026-03-10T12:00:00') })
    expect(VarnelFormat.relativeTime(new Date(time))).toBe(shown)
  })

  it('is said anew to who comes back to an open page', () => {
    vi.useFakeTimers({ now: new Date('2026-03-10T12:00:00') })
    const time = new Date()
    const shown: string[] = []
    const stop = effect(() => void shown.push(VarnelFormat.relativeTime(time)))
    vi.setSystemTime('2026-03-11T08:00:00')
    lookAtClock()
    stop()
    expect(shown).toEqual(['just now', 'yesterday'])
  })

  it('names the month in every language', async () => {
    const time = new Date(2025, 2, 2)
    expect(VarnelFormat.date(time, time)).toBe('Mar 2')
    await provideTexts('en-GB')
    expect(VarnelFormat.date(time, time)).toBe('2 Mar')
    await provideTexts('zh-TW')
    expect(VarnelFormat.date(time)).toBe('2025年3月2日')
  })

  it('knows yesterday on the day after the clocks went forward', () => {
    vi.stubEnv('TZ', 'Europe/Berlin')
    vi.useFakeTimers({ now: new Date(2026, 2, 30, 0, 30) })
    expect(VarnelFormat.relativeTime(new Date(2026, 2, 29, 0, 10))).toBe('yesterday')
    vi.unstubAllEnvs()
  })
})

it.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1024, '1 KB'],
  [1126, '1.1 KB'],
  [10 * 1024 + 512, '11 KB'],
  [3 * 1024 ** 2, '3 MB'],
  [2048 * 1024 ** 3, '2048 GB'],
])('writes %i bytes as %s', (bytes, shown) => expect(VarnelFormat.bytes(bytes)).toBe(shown))

it.each([
  ['《 雨夜 》', '雨夜'],
  ['〈雨夜〉', '雨夜'],
  ['《《雨夜》》', '《雨夜》'],
  ['《》', '《》'],
  [' 《雨夜》外传 ', '《雨夜》外传'],
])('takes the marks off %s', (title, bare) => expect(VarnelFormat.bareTitle(title)).toBe(bare))

it('limits texts by characters, and by Chinese ones apart', () => {
  const fitsChapter = (text: string, locale: string) =>
    ContentTextLimits.fits(text, ContentTextLimits.chapter(locale), { maxHan: 10_000 })
  expect(ContentTextLimits.fits('😀😀😀', 3)).toBe(true)
  expect(fitsChapter('a'.repeat(12_000), 'en')).toBe(true)
  expect(fitsChapter('雨'.repeat(10_001), 'en_US')).toBe(false)
  expect(fitsChapter('a'.repeat(10_001), 'zh_Hant')).toBe(false)
  expect(ContentTextLimits.hanCount('雨々〇a，𠀀')).toBe(4)
})
