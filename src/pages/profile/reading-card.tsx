import { noReading, type ReaderWeeklyReadingStats } from '../../api/reader/reading-stats'
import { firstGrapheme } from '../../core/graphemes'
import { navigator } from '../../navigation/navigator'
import { VarnelFormat } from '../../text/format'
import { VarnelProfilePageText } from '../../text/groups/profile/profile-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import styles from './reading-card.module.css'

interface ReadingCardProps {
  /** Null until it is known. */
  readonly week: ReaderWeeklyReadingStats | null
  readonly latestTitle: string | null
}

/** This week's reading at a glance. */
export function ReadingCard({ week, latestTitle }: ReadingCardProps) {
  const text = useText(VarnelProfilePageText)
  const count = week ? VarnelFormat.count(week.workCount) : text.unavailable
  const caption = week && text.readingCaption(week.streakDays, latestTitle)
  const unit = text.cardUnit(week?.workCount ?? 0)
  return (
    <VarnelPressable
      class={styles.card}
      onTap={() => void navigator.push('/profile/reading-week')}
      aria-label={[text.cardTitle, count, unit, caption ?? ''].join(' ').trim()}
      data-key="profile-reading-week"
    >
      <span class={styles.summary}>
        <span class={styles.head}>
          <VarnelIcon name="clock" state="active" size={20} />
          <span class={styles.title}>{text.cardTitle}</span>
        </span>
        <span class={styles.count}>
          <strong>{count}</strong> {unit}
        </span>
        <span class={styles.caption}>{caption}</span>
      </span>
      <WeekChart seconds={(week?.days ?? noWeek).map((day) => day.seconds)} />
    </VarnelPressable>
  )
}

/** One letter has room, and two: in some languages the first alone is that of several days, as in T2, T3 and T4. */
function shortWeekday(weekday: string): string {
  const letters = weekday.replace('.', '')
  return letters.length > 2 ? firstGrapheme(letters) : letters
}

const noWeek = Array.from({ length: 7 }, () => noReading)

function WeekChart({ seconds }: { readonly seconds: readonly number[] }) {
  const { weekdayLabel } = useText(VarnelProfilePageText)
  const most = Math.max(1, ...seconds)
  return (
    <span class={styles.chart}>
      {seconds.map((value, index) => (
        <span key={index} class={styles.day}>
          <span class={styles.track}>
            {value > 0 && <span class={styles.fill} style={{ height: `max(4px, ${(100 * value) / most}%)` }} />}
          </span>
          {shortWeekday(weekdayLabel(String(index + 1) as '1'))}
        </span>
      ))}
    </span>
  )
}
