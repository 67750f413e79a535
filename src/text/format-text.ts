import { compactCount } from './compact-count'
import { at, format, plural } from './text-kinds'
import { texts } from './texts'

/** What stands around numbers and times, and between things that are listed. */
export class VarnelFormatText extends texts('format', {
  thousand: at('count.thousand', format('value')),
  tenThousand: at('count.tenThousand', format('value')),
  million: at('count.million', format('value')),
  date: at('time.date', format('year', 'month', 'day')),
  dateInYear: at('time.dateInYear', format('month', 'day')),
  daysAgo: at('time.daysAgo', format('count')),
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
}
