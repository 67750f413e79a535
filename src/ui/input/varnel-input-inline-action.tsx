import { VarnelButton } from '../controls/varnel-button'
import styles from './varnel-input-inline-action.module.css'

export interface VarnelInputInlineActionProps {
  readonly label: string
  /** Without it the button is disabled. */
  readonly onPressed?: () => void
}

/** A few words to press at the end of a field. */
export const VarnelInputInlineAction = ({ label, onPressed }: VarnelInputInlineActionProps) => (
  <span class={styles.action}>
    <VarnelButton label={label} onPressed={onPressed} variant="plain" size="medium" />
  </span>
)
