import { VarnelPressable } from '../controls/varnel-pressable'
import styles from './profile-stat-row.module.css'

export interface ProfileStat {
  readonly label: string
  readonly value: string
  readonly onTap?: () => void
  readonly semanticLabel?: string
}

/** Numbers side by side; some of them lead to what they count. */
export const ProfileStatRow = ({ items }: { items: readonly ProfileStat[] }) => (
  <div class={styles.row}>
    {items.map(({ label, value, onTap, semanticLabel }) => {
      const content = (
        <>
          <span class={styles.value}>{value}</span>
          <span class={styles.label}>{label}</span>
        </>
      )
      return onTap ? (
        <VarnelPressable key={label} class={styles.cell} onTap={onTap} aria-label={semanticLabel}>
          {content}
        </VarnelPressable>
      ) : (
        <div key={label} class={styles.cell}>
          {content}
        </div>
      )
    })}
  </div>
)
