import type { ReaderWeeklyReadingStats } from '../../../api/reader/reading-stats'
import { VarnelProfilePageText } from '../../../text/groups/profile/profile-text'
import { VarnelReadingWeekPageText } from '../../../text/groups/profile/reading-week-text'
import { useText } from '../../../text/use-text'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import type { ReadingWeekDay } from './reading-week'
import styles from './reading-week-calendar.module.css'

interface CalendarProps {
  readonly week: readonly ReadingWeekDay[]
  readonly stats: ReaderWeeklyReadingStats
}

/** A leaf of a wall calendar with a stamp on every day that was read on. */
export function ReadingWeekCalendar({ week, stats }: CalendarProps) {
  const text = useText(VarnelReadingWeekPageText)
  const read = week.filter(({ isRead }) => isRead)
  const { streakDays, longestStreakDays } = stats
  return (
    <section class={styles.sheet} data-key="reading-week-calendar">
      <div class={styles.binding} aria-hidden="true">
        {week.map(({ number }) => (
          <span key={number} />
        ))}
      </div>
      <header class={styles.head}>
        <h2>{text.dateRange(week[0]!.date, week.at(-1)!.date)}</h2>
        <span>{text.readDays({ count: read.length })}</span>
      </header>
      <ol class={styles.days}>
        {week.map((day) => (
          <Day key={day.number} day={day} place={read.indexOf(day)} />
        ))}
      </ol>
      <p class={styles.streak}>
        <VarnelIcon name="flame" state="active" size={20} />
        <span class={styles.run}>{streakDays > 0 ? text.streak(streakDays) : text.streakEmpty}</span>
        {longestStreakDays > 0 && <span class={styles.longest}>{text.longestStreak(longestStreakDays)}</span>}
      </p>
    </section>
  )
}

/** `place` counts the stamps: they come down one after the other. */
function Day({ day, place }: { readonly day: ReadingWeekDay; readonly place: number }) {
  const text = useText(VarnelReadingWeekPageText)
  const weekday = useText(VarnelProfilePageText).weekdayLabel(`${day.number}`)
  const date = day.date.getDate()
  return (
    <li class={styles.day} data-when={day.when}>
      <span class={styles.spoken}>{[weekday, date, day.isRead ? text.dayRead : text.dayUnread].join(' ')}</span>
      <span aria-hidden="true">{weekday}</span>
      {day.isRead ? <Stamp number={day.number} place={place} /> : <EmptyPlace />}
      <span class={styles.date} aria-hidden="true">
        {date}
      </span>
    </li>
  )
}

const EmptyPlace = () => (
  <svg class={styles.place} viewBox="-19 -19 38 38" aria-hidden="true">
    <circle r="16" pathLength="36" />
  </svg>
)

/** In degrees, from Monday on: nobody stamps quite straight. */
const tilts = [-12, 7, -5, 11, -9, 3, 14]

/** An open book in a double ring, in worn ink; each day has a wear of its own. */
function Stamp({ number, place }: { readonly number: number; readonly place: number }) {
  const wear = `reading-week-wear-${number}`
  return (
    <svg
      class={styles.stamp}
      viewBox="-19 -19 38 38"
      style={{ '--tilt': `${tilts[number - 1]}deg`, '--place': place }}
      aria-hidden="true"
    >
      <mask id={wear}>
        <rect x="-19" y="-19" width="38" height="38" fill="white" />
        {specks(number).map(({ x, y, radius }) => (
          <circle key={`${x}`} cx={x} cy={y} r={radius} fill="black" />
        ))}
      </mask>
      <g mask={`url(#${wear})`}>
        <circle r="17" stroke-width="2" />
        <circle r="13.5" stroke-width="0.8" />
        <path d="M0-4Q-4.2-6.2-8.4-6.2V4Q-4.2 4 0 6.2 4.2 4 8.4 4V-6.2Q4.2-6.2 0-4V6.2" stroke-width="1.4" />
      </g>
    </svg>
  )
}

/** The same ones for a day whenever it is drawn: points on a spiral that turns by the golden angle. */
const specks = (number: number) =>
  Array.from({ length: 16 }, (_, index) => {
    const angle = 2.4 * (index + 1) * number
    const distance = 4.6 * Math.sqrt(index + 1)
    return {
      x: Math.cos(angle) * distance,
      y: Math.sin(angle) * distance,
      radius: 0.4 + (((index + 1) * number * 7) % 11) / 12,
    }
  })
