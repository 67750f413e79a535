import type { Context } from 'hono'
import type { Account } from '../accounts'
import { titleFor } from '../editions'
import { chancesOf } from '../library/ids'
import { workOf } from '../library/library'
import { labelled, taxonomy } from '../library/taxonomy'
import { progressOf, type Reading } from '../readings'
import type { State } from '../state'

const day = 24 * 3600_000
const periods = ['night', 'morning', 'afternoon', 'evening'] as const

/** Reading time isn't measured here: every work that was read on a day counts as the same quarter of an hour or so. */
const secondsOf = ({ workId, updatedAt }: Reading) => Math.round(600 + 1800 * chancesOf(`${workId}${updatedAt}`)())

const sum = (readings: readonly Reading[]) => readings.reduce((total, reading) => total + secondsOf(reading), 0)

/** Days in a row with reading, the longest such row first. */
function streaks(readings: readonly Reading[]): readonly number[] {
  const days = [...new Set(readings.map(({ updatedAt }) => Math.floor(Date.parse(updatedAt) / day)))].sort(
    (a, b) => b - a,
  )
  const rows: number[] = []
  days.forEach((date, index) => {
    if (index > 0 && days[index - 1] === date + 1) rows[rows.length - 1]!++
    else rows.push(1)
  })
  return rows
}

export function weeklyStats(c: Context, state: State, account: Account) {
  const readings = state.readings.of(account)
  const today = Math.floor(Date.now() / day) * day
  const monday = today - ((new Date(today).getUTCDay() + 6) % 7) * day
  const isBetween = (from: number, to: number) => (reading: Reading) =>
    Date.parse(reading.updatedAt) >= from && Date.parse(reading.updatedAt) < to
  const week = readings.filter(isBetween(monday, monday + 7 * day))
  const genresOf = ({ workId }: Reading) => workOf(workId)?.genres ?? []
  const isFinished = (reading: Reading) => progressOf(reading) === 1
  const highlights = state.highlights.of(account)
  const notes = highlights.filter(({ note_body }) => note_body !== '')
  const rows = streaks(readings)
  return {
    days: Array.from({ length: 7 }, (_, index) => {
      const read = week.filter(isBetween(monday + index * day, monday + (index + 1) * day))
      const tagged = new Set(read.flatMap(genresOf))
      const secondsOn = (genre: string) => sum(read.filter((reading) => genresOf(reading).includes(genre)))
      const tag_seconds = Object.fromEntries([...tagged].map((genre) => [genre, secondsOn(genre)]))
      return { weekday: index + 1, seconds: sum(read), tag_seconds }
    }),
    tags: labelled(c, taxonomy().categories, [...new Set(week.flatMap(genresOf))]).map(({ key, label: name }) => ({
      key,
      name,
    })),
    previous_week_seconds: sum(readings.filter(isBetween(monday - 7 * day, monday))),
    streak_days: rows[0] ?? 0,
    longest_streak_days: Math.max(0, ...rows),
    finished_work_count: week.filter(isFinished).length,
    highlight_count: highlights.length,
    note_count: notes.length,
    language_count: new Set(week.map(({ workId }) => workOf(workId)?.language)).size,
    period_seconds: Object.fromEntries(
      periods.map((period, index) => [
        period,
        sum(week.filter(({ updatedAt }) => Math.floor(new Date(updatedAt).getUTCHours() / 6) === index)),
      ]),
    ),
    works: week.flatMap((reading) => {
      const work = workOf(reading.workId)
      // Its author has taken it down.
      if (!work) return []
      const [title, progress_ratio] = [titleFor(c, state, work), progressOf(reading)]
      return { work_id: work.id, title, author: work.author, seconds: secondsOf(reading), progress_ratio }
    }),
    lifetime: {
      total_seconds: sum(readings),
      reading_days: rows.reduce((total, row) => total + row, 0),
      work_count: readings.length,
      finished_work_count: readings.filter(isFinished).length,
      highlight_count: highlights.length,
      note_count: notes.length,
    },
  }
}
