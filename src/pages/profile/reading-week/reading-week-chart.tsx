import { useState } from 'preact/hooks'
import type { ReaderWeeklyReadingStats } from '../../../api/reader/reading-stats'
import { VarnelFormat } from '../../../text/format'
import { VarnelProfilePageText } from '../../../text/groups/profile/profile-text'
import { VarnelReadingWeekPageText } from '../../../text/groups/profile/reading-week-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { gridStep, type ReadingWeekDay, sharesOf, totalOf } from './reading-week'
import styles from './reading-week-chart.module.css'

interface ChartProps {
  readonly week: readonly ReadingWeekDay[]
  readonly stats: ReaderWeeklyReadingStats
}

const mostTags = 3
/** Between two lines, in pixels. */
const lineGap = 44

/** How long somebody read on each day, and what kind of books. */
export function ReadingWeekChart({ week, stats }: ChartProps) {
  const text = useText(VarnelReadingWeekPageText)
  const tags = stats.tags.slice(0, mostTags)
  const total = totalOf(week)
  const shares = week.map((day) =>
    sharesOf(
      day,
      tags.map(({ key }) => key),
    ),
  )
  const hasOthers = shares.some((parts) => parts.at(-1)! > 0)
  return (
    <section class={styles.card} data-key="reading-week-chart">
      <h2 class={styles.title}>
        <VarnelIcon name="clock" state="active" size={20} />
        {text.chartTitle}
      </h2>
      <p class={styles.total}>{text.duration(total)}</p>
      <p class={styles.comparison}>{text.comparison(total, stats.previousWeekSeconds)}</p>
      <Plot week={week} shares={shares} />
      {tags.length > 0 && (
        <ul class={styles.legend}>
          {tags.map(({ key, name }, place) => (
            <li key={key} data-tag={place}>
              {name}
            </li>
          ))}
          {hasOthers && <li data-tag="other">{text.otherTag}</li>}
        </ul>
      )}
    </section>
  )
}

interface PlotProps {
  readonly week: readonly ReadingWeekDay[]
  /** Of each day, the seconds by tag; the last ones belong to none of them. */
  readonly shares: readonly (readonly number[])[]
}

function Plot({ week, shares }: PlotProps) {
  const text = useText(VarnelReadingWeekPageText)
  const { weekdayLabel } = useText(VarnelProfilePageText)
  const [chosen, choose] = useState(week.find(({ when }) => when === 'today')!.number)
  const step = gridStep(Math.max(...week.map(({ seconds }) => seconds)))
  const hoursLabel = (hours: number) =>
    text.axisHours({ hours: VarnelFormat.decimal(hours, Number.isInteger(hours) ? 0 : 1) })
  const heightOf = (seconds: number) => Math.max(2, (seconds / (step * 3600)) * lineGap)
  return (
    <div class={styles.plot}>
      <div class={styles.axis} aria-hidden="true">
        <span>{hoursLabel(2 * step)}</span>
        <span>{hoursLabel(step)}</span>
      </div>
      <div class={styles.bars}>
        {week.map(({ number, seconds, when }, index) => (
          <VarnelPressable
            key={number}
            class={styles.day}
            pressedScale={1}
            onTap={when === 'ahead' ? undefined : () => choose(number)}
            aria-pressed={number === chosen}
            aria-label={`${weekdayLabel(`${number}`)} ${text.duration(seconds)}`}
            data-when={when}
          >
            {number === chosen && <span class={styles.duration}>{text.duration(seconds)}</span>}
            <span class={styles.bar}>
              {shares[index]!.map(
                (share, tag, all) =>
                  share > 0 && (
                    <span
                      key={tag}
                      data-tag={tag === all.length - 1 ? 'other' : tag}
                      style={{ height: `${heightOf(share)}px` }}
                    />
                  ),
              )}
            </span>
            <span class={styles.weekday}>{weekdayLabel(`${number}`)}</span>
          </VarnelPressable>
        ))}
      </div>
    </div>
  )
}
