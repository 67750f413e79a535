import { VarnelIcon } from '../icons/varnel-icon'
import styles from './select-header.module.css'

export type SelectLook = 'field' | 'text'

/** The current choice and its chevron; the open panel repeats it in the very same place. */
export const SelectHeader = ({ look, label }: { look: SelectLook; label: string }) => (
  <span class={`${styles.header} ${styles[look]}`}>
    <span class={styles.label}>{label}</span>
    <VarnelIcon name="chevronRight" quarterTurns={1} size={look === 'text' ? 12 : 18} color="var(--text-tertiary)" />
  </span>
)
