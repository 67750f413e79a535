import { expect, it } from 'vitest'
import { ReaderWeeklyReadingStats } from '../../../api/reader/reading-stats'
import { gridStep, readingWeekOf, sharesOf } from './reading-week'

it('steps by the calendar, and knows nothing of days to come', () => {
  const stats = ReaderWeeklyReadingStats({
    days: [
      { weekday: 1, seconds: 60 },
      { weekday: 6, seconds: 600 },
      { weekday: 8, seconds: 5 },
    ],
  })
  // The last Sunday of March, late in the evening: clocks have changed that morning in much of Europe.
  const sunday = readingWeekOf(stats, new Date(2026, 2, 29, 23, 30))
  expect(sunday.map(({ date }) => date.getDate())).toEqual([23, 24, 25, 26, 27, 28, 29])
  expect(sunday.map(({ isRead }) => isRead)).toEqual([true, false, false, false, false, true, false])
  const friday = readingWeekOf(stats, new Date(2026, 2, 27, 0, 10))
  expect(friday.map(({ seconds, when }) => `${when} ${seconds}`).slice(4)).toEqual(['today 0', 'ahead 0', 'ahead 0'])
})

it('shares a day among its tags without making it longer', () => {
  const day = { seconds: 100, tagSeconds: { mystery: 80, history: 50 } }
  expect(sharesOf(day, ['mystery', 'history', 'poetry'])).toEqual([80, 20, 0, 0])
  expect(sharesOf(day, [])).toEqual([100])
})

it.each([
  [2400, 0.5],
  [5400, 1],
  [5 * 3600, 3],
  [24 * 3600, 12],
])('holds a longest day of %i seconds between two lines', (seconds, step) => expect(gridStep(seconds)).toBe(step))
