import { beforeEach, expect, it } from 'vitest'
import { provideTexts } from '../../provide-texts'
import { textNow } from '../../use-text'
import { VarnelMyRatingsPageText } from './my-ratings-text'
import { VarnelProfilePageText } from './profile-text'
import { VarnelReadingMarksBookPageText } from './reading-marks-book-text'
import { marksSummary, VarnelReadingMarksPageText } from './reading-marks-text'
import { VarnelReadingWeekPageText } from './reading-week-text'

beforeEach(() => provideTexts('en'))

it.each([
  [0, '0 min'],
  [59, '0 min'],
  [3600, '1 h'],
  [3660, '1 h 1 min'],
  [7199, '1 h 59 min'],
])('writes %i seconds of reading as %s', (seconds, shown) => {
  expect(textNow(VarnelReadingWeekPageText).duration(seconds)).toBe(shown)
})

it.each([
  [3659, 3600, 'About the same as last week'],
  [0, 3600, '1 h less than last week'],
  [3660, 3600, '1 min more than last week'],
])('compares %i seconds with %i', (now, before, shown) => {
  expect(textNow(VarnelReadingWeekPageText).comparison(now, before)).toBe(shown)
})

it.each([
  ['en', /^Mar 30\s–\sApr 5$/],
  ['zh-Hans', /^3月30日 – 4月5日$/],
])('tells a week that ends in another month in %s', async (tag, shown) => {
  await provideTexts(tag)
  const range = textNow(VarnelReadingWeekPageText).dateRange(new Date(2026, 2, 30), new Date(2026, 3, 5))
  expect(range).toMatch(shown)
})

it('sums up the marks of a book without what it has none of', () => {
  const text = textNow(VarnelReadingMarksPageText)
  expect(marksSummary(text, { progress: 1.2, highlights: 2, notes: 0, bookmarks: 1 })).toBe(
    '100% read · 2 highlights · 1 bookmark',
  )
  expect(marksSummary(text, { progress: null, highlights: 0, notes: 0, bookmarks: 0 })).toBe('')
})

it.each([
  [3, 'The Ferry', '3. The Ferry'],
  [3, '第三章 渡船', '3. 渡船'],
  [3, '第三章', 'Chapter 3'],
  [3, '', 'Chapter 3'],
  [0, 'Preface', 'Preface'],
  [0, '', 'Elsewhere'],
])('heads the marks of chapter %i "%s" with "%s"', (chapter, title, shown) => {
  expect(textNow(VarnelReadingMarksBookPageText).chapterHeading(chapter, title)).toBe(shown)
})

it('captions the reading card and the ratings', () => {
  const profile = textNow(VarnelProfilePageText)
  const ratings = textNow(VarnelMyRatingsPageText)
  expect([0, 3].map((days) => profile.readingCaption(days, 'Night Rain'))).toEqual([
    'Read a little today',
    '3 days in a row · Night Rain',
  ])
  expect(profile.readingCaption(3, null)).toBe('3 days in a row')
  expect([4, 3.5, null].map((value) => ratings.rating(value))).toEqual(['4 of 5', '3.5 of 5', 'No rating'])
})
