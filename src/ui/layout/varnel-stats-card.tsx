import { Fragment } from 'preact'
import { VarnelDivider } from './varnel-divider'
import styles from './varnel-stats-card.module.css'

export interface VarnelStatsCardProps {
  readonly items: readonly { readonly label: string; readonly value: string }[]
  readonly color?: string
}

export const VarnelStatsCard = ({ items, color }: VarnelStatsCardProps) => (
  <dl class={styles.card} style={{ background: color }}>
    {items.map(({ label, value }, place) => (
      <Fragment key={label}>
        {place > 0 && <VarnelDivider axis="vertical" />}
        <div class={styles.item}>
          <dt class={styles.label}>{label}</dt>
          <dd class={styles.value}>{value}</dd>
        </div>
      </Fragment>
    ))}
  </dl>
)
