import { compactCount } from './compact-count'
import { decimal, figuresLocale, wholeNumber } from './decimal'
import { at, format, plural } from './text-kinds'
import { texts } from './texts'

/** What stands around numbers and times, and between things that are listed. */
export class VarnelFormatText extends texts('format', {
  thousand: at('count.thousand', format('value')),
  tenThousand: at('count.tenThousand', format('value')),
  million: at('count.million', format('value')),
  daysAgo: at('time.daysAgo', plural('count')),
  hoursAgo: at('time.hoursAgo', plural('count')),
  minutesAgo: at('time.minutesAgo', plural('count')),
  justNow: at('time.justNow'),
  yesterday: at('time.yesterday'),
  listSeparator: at('listSeparator'),
  labeledValue: format('label', 'value'),
  /** Joins two texts into one that is spoken. */
  semanticPair: format('first', 'second'),
}) {
  count(count: number): string {
    return compactCount(this.catalog, count)
  }

  wholeNumber(value: number): string {
    return wholeNumber(this.catalog.localeTag, value)
  }

  decimal(value: number, digits?: number): string {
    return decimal(this.catalog.localeTag, value, digits)
  }

  /** "Mar 2": with the month's name, since "03/02" is a day in March for some readers and in February for others. */
  date(time: Date, { withYear }: { withYear: boolean }): string {
    return this.dates({ day: 'numeric', year: withYear ? 'numeric' : undefined }).format(time)
  }

  dateRange(first: Date, last: Date): string {
    const dates = this.dates({ day: 'numeric' })
    const range = dates.formatRange(first, last)
    // Chinese, Japanese and Lao shorten it to mere figures: 3/7 – 3/12.
    return /\d\/\d/.test(range) ? `${dates.format(first)} – ${dates.format(last)}` : range
  }

  /** By its number, from one on. */
  monthName(month: number): string {
    return this.dates({}).format(new Date(2000, month - 1))
  }

  /** Made once each: to make one takes longer than all else about the row that shows a date. */
  private readonly formats = new Map<string, Intl.DateTimeFormat>()

  private dates(parts: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
    // Each keeps the time zone that it was made in, which travellers leave.
    const name = JSON.stringify([new Date().getTimezoneOffset(), parts])
    const known = this.formats.get(name)
    if (known) return known
    const locale = figuresLocale(this.catalog.localeTag)
    const isKnown = Intl.DateTimeFormat.supportedLocalesOf(locale).length > 0
    // A browser that has no names for the months would take those of the device's language.
    const month = isKnown ? 'short' : 'numeric'
    const made = new Intl.DateTimeFormat(isKnown ? locale : 'en-GB', { month, ...parts })
    this.formats.set(name, made)
    return made
  }
}
