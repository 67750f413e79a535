import { signal } from '@preact/signals'
import { VarnelFormatText } from './format-text'
import { useText } from './use-text'

const twoDigits = (value: number) => String(value).padStart(2, '0')

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

/** Counted by the calendar: a day on which the clocks change is a day as well. */
function calendarDaysBetween(earlier: Date, later: Date): number {
  const date = (time: Date) => Date.UTC(time.getFullYear(), time.getMonth(), time.getDate())
  return (date(later) - date(earlier)) / day
}

const titleMarks = ['《》', '〈〉']
const byteUnits = ['B', 'KB', 'MB', 'GB']

const lookedAt = signal(0)

/** What says how long ago something was is said anew, at most once a minute: for readers who come back to an open page. */
export const lookAtClock = () => {
  lookedAt.value = Math.floor(Date.now() / minute)
}

/** Numbers and times as every screen shows them, in the language of the interface. */
export const VarnelFormat = {
  count: (count: number): string => useText(VarnelFormatText).count(count),

  /** To the last figure, where `count` would be too short. */
  wholeNumber: (value: number): string => useText(VarnelFormatText).wholeNumber(value),

  /** With one decimal place, such as a rating. */
  decimal: (value: number, digits?: number): string => useText(VarnelFormatText).decimal(value, digits),

  relativeTime(time: Date): string {
    const text = useText(VarnelFormatText)
    lookedAt.value
    const now = new Date()
    const past = now.getTime() - time.getTime()
    if (past < minute) return text.justNow
    if (past < hour) return text.minutesAgo(Math.floor(past / minute))
    const days = calendarDaysBetween(time, now)
    if (days === 0) return text.hoursAgo(Math.floor(past / hour))
    if (days === 1) return text.yesterday
    if (days < 7) return text.daysAgo(days)
    return VarnelFormat.date(time, now)
  },

  /** Which day it was, or will be; null for today. */
  otherDay(time: Date): string | null {
    lookedAt.value
    const days = calendarDaysBetween(time, new Date())
    if (days === 0) return null
    return days === 1 ? useText(VarnelFormatText).yesterday : VarnelFormat.date(time)
  },

  /** The year is left out when it is that of the second date. */
  date: (time: Date, now = new Date()): string =>
    useText(VarnelFormatText).date(time, { withYear: time.getFullYear() !== now.getFullYear() }),

  clockTime: (time: Date): string => `${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`,

  bytes(bytes: number): string {
    let value = bytes
    let unit = 0
    while (value >= 1024 && unit < byteUnits.length - 1) {
      value /= 1024
      unit++
    }
    const decimals = unit > 0 && value < 10 && !Number.isInteger(value) ? 1 : 0
    return `${VarnelFormat.decimal(value, decimals)} ${byteUnits[unit]}`
  },

  /** A title without the marks it came with, for places that set their own. */
  bareTitle(title: string): string {
    const trimmed = title.trim()
    const isMarked = titleMarks.some(([open, close]) => trimmed.startsWith(open!) && trimmed.endsWith(close!))
    return isMarked && trimmed.length > 2 ? trimmed.slice(1, -1).trim() : trimmed
  },
}
