import { VarnelIcon, type VarnelIconName } from '../icons/varnel-icon'
import styles from './varnel-empty-state.module.css'

export interface VarnelEmptyStateProps {
  readonly message: string
  readonly icon?: VarnelIconName
  readonly description?: string
}

/** A list with nothing in it, in the middle of the room it has. */
export const VarnelEmptyState = ({ message, icon, description }: VarnelEmptyStateProps) => (
  <div class={styles.state}>
    {icon && (
      <div class={styles.icon}>
        <VarnelIcon name={icon} size={32} color="var(--text-tertiary)" />
      </div>
    )}
    <p>{message}</p>
    {description && <p class={styles.description}>{description}</p>}
  </div>
)
