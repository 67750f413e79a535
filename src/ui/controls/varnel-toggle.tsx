import { VarnelIcon } from '../icons/varnel-icon'
import { OnOff, type OnOffProps } from './on-off'
import styles from './varnel-toggle.module.css'

/** A round check mark that can be set and taken away. */
export const VarnelToggle = (props: OnOffProps) => (
  <OnOff {...props} role="checkbox" class={styles.ring}>
    {props.value && <VarnelIcon name="check" size={12.96} color="var(--background)" />}
  </OnOff>
)
