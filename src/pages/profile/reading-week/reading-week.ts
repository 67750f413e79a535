import { noReading, type ReaderReadingDay, type ReaderWeeklyReadingStats } from '../../../api/reader/reading-stats'

export interface ReadingWeekDay extends ReaderReadingDay {
  /** From 1 for Monday. */
  readonly number: 1 | 2 | 3 | 4 | 5 | 6 | 7
  readonly date: Date
  readonly isRead: boolean
  readonly when: 'past' | 'today' | 'ahead'
}

const numbers = [1, 2, 3, 4, 5, 6, 7] as const

/** The present week by the reader's calendar. Days to come are empty, whatever a server in another zone says of them. */
export function readingWeekOf({ days }: ReaderWeeklyReadingStats, now: Date): readonly ReadingWeekDay[] {
  const today = ((now.getDay() + 6) % 7) + 1
  return numbers.map((number) => {
    const when = number === today ? 'today' : number < today ? 'past' : 'ahead'
    const read = when === 'ahead' ? noReading : (days[number - 1] ?? noReading)
    const date = new Date(now.getFullYear(), now.getMonth(), now.getDate() + number - today)
    return { ...read, number, date, when, isRead: read.seconds > 0 }
  })
}

export const totalOf = (week: readonly ReaderReadingDay[]): number =>
  week.reduce((total, { seconds }) => total + seconds, 0)

/** What of a day went to the tags that were read most, and last to everything else. Never more than the whole day. */
export function sharesOf({ seconds, tagSeconds }: ReaderReadingDay, tags: readonly string[]): readonly number[] {
  let rest = seconds
  const shares = tags.map((tag) => {
    const share = Math.min(rest, tagSeconds[tag] ?? 0)
    rest -= share
    return share
  })
  return [...shares, rest]
}

/** Hours between two lines of the chart, so that two of them hold the longest day. */
export function gridStep(longestSeconds: number): number {
  const hours = longestSeconds / 3600
  if (hours <= 1) return 0.5
  return hours <= 2 ? 1 : Math.ceil(hours / 2)
}
