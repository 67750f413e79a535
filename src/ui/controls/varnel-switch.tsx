/*
 * Gives `OnOff` the role and look of a switch; taps are handled there.
 */
import { OnOff, type OnOffProps } from './on-off'
import styles from './varnel-switch.module.css'

export const VarnelSwitch = (props: OnOffProps) => (
  <OnOff {...props} role="switch" class={styles.track}>
    <span class={styles.thumb} />
  </OnOff>
)
