import { choice } from '../../choice'
import { VarnelFormatText } from '../../format-text'
import { at, counted, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelReadingWeekPageText extends texts('pages.profileReadingWeek', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  refreshFailed: plain,
  empty: plain,
  readDays: counted('count'),
  dayRead: plain,
  dayUnread: plain,
  durationMinutes: at('durationM', format('minutes')),
  durationHoursAndMinutes: at('durationHm', format('hours', 'minutes')),
  durationHours: at('durationH', format('hours')),
  same: at('compare.same'),
  less: at('compare.less', format('duration')),
  more: at('compare.more', format('duration')),
  chartTitle: plain,
  otherTag: plain,
  axisHours: format('hours'),
  days: plural('count'),
  hours: plural('count'),
  streak: plural('count'),
  streakEmpty: plain,
  longestStreak: plural('count'),
  sticker: at('stickers', choice(['time', 'days', 'books', 'finished', 'highlights', 'notes'])),
  ticketSide: choice(['week', 'lifetime']),
}) {
  dateRange(start: Date, end: Date): string {
    return new VarnelFormatText(this.catalog).dateRange(start, end)
  }

  duration(seconds: number): string {
    const hours = Math.floor(seconds / 3600)
    const minutes = Math.floor(seconds / 60) % 60
    if (hours === 0) return this.durationMinutes({ minutes })
    return minutes === 0 ? this.durationHours({ hours }) : this.durationHoursAndMinutes({ hours, minutes })
  }

  /** This week beside the last one; less than a minute is no difference. */
  comparison(seconds: number, previousSeconds: number): string {
    const difference = seconds - previousSeconds
    if (Math.abs(difference) < 60) return this.same
    const duration = this.duration(Math.abs(difference))
    return difference < 0 ? this.less({ duration }) : this.more({ duration })
  }
}
