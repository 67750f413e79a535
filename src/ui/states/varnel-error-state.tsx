import { VarnelButton } from '../controls/varnel-button'
import styles from './varnel-error-state.module.css'

export interface VarnelErrorStateProps {
  readonly message: string
  readonly actionLabel: string
  readonly onAction: () => void
}

/** Something could not be had, and what can be done about it. */
export const VarnelErrorState = ({ message, actionLabel, onAction }: VarnelErrorStateProps) => (
  <div class={styles.state}>
    <p class={styles.message} role="alert">
      {message}
    </p>
    <VarnelButton label={actionLabel} onPressed={onAction} variant="bordered" size="small" />
  </div>
)
