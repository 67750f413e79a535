import { isJsonObject, type Json, jsonInt, jsonIntOrNull, jsonList } from '../../core/json'
import { int, list, type ModelOf, model, object, text } from '../../core/model'

const ReadingTag = model({ key: text('key'), name: text('name') })
export interface ReaderReadingTag extends ModelOf<typeof ReadingTag> {}

/** A day of the week, with the seconds that were read on it, also by tag. */
export interface ReaderReadingDay {
  readonly seconds: number
  readonly tagSeconds: Readonly<Record<string, number>>
}

export const noReading: ReaderReadingDay = { seconds: 0, tagSeconds: {} }

/** Seven of them, Monday first, whatever the server leaves out. */
function daysIn(map: Json): readonly ReaderReadingDay[] {
  const days = Array.from({ length: 7 }, () => noReading)
  jsonList(map, 'days', (day) => {
    const index = jsonInt(day, 'weekday') - 1
    if (!days[index]) return
    const tags = day.tag_seconds
    const tagSeconds = isJsonObject(tags)
      ? Object.fromEntries(Object.keys(tags).map((key) => [key, jsonInt(tags, key)]))
      : days[index].tagSeconds
    days[index] = { seconds: jsonIntOrNull(day, 'seconds') ?? 0, tagSeconds }
  })
  return days
}

const LifetimeReadingStats = model({
  totalSeconds: int('total_seconds'),
  readingDays: int('reading_days'),
  workCount: int('work_count'),
  finishedWorkCount: int('finished_work_count'),
  highlightCount: int('highlight_count'),
  noteCount: int('note_count'),
})

/** What somebody has read this week, and ever. */
export const ReaderWeeklyReadingStats = model({
  days: daysIn,
  /** The most read first. */
  tags: list('tags', ReadingTag),
  previousWeekSeconds: int('previous_week_seconds'),
  streakDays: int('streak_days'),
  longestStreakDays: int('longest_streak_days'),
  workCount: (map) => jsonList(map, 'works', () => null).length,
  finishedWorkCount: int('finished_work_count'),
  highlightCount: int('highlight_count'),
  noteCount: int('note_count'),
  lifetime: object('lifetime', LifetimeReadingStats),
})
export interface ReaderWeeklyReadingStats extends ModelOf<typeof ReaderWeeklyReadingStats> {}
