import { VarnelTabs } from './varnel-tabs'
import styles from './varnel-view-switch-row.module.css'

export interface VarnelViewSwitchRowProps {
  readonly labels: readonly string[]
  readonly index: number
  readonly onChanged: (index: number) => void
}

/** Switches between the views of a page. */
export const VarnelViewSwitchRow = ({ labels, index, onChanged }: VarnelViewSwitchRowProps) => (
  <div class={styles.row}>
    <VarnelTabs look="section" items={labels} index={index} onChanged={onChanged} />
  </div>
)
