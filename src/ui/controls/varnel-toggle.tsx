import { VarnelIcon } from '../icons/varnel-icon'
import { VarnelPressable } from './varnel-pressable'
import type { VarnelSwitchProps } from './varnel-switch'
import styles from './varnel-toggle.module.css'

/** A round check mark that can be set and taken away. */
export const VarnelToggle = ({ value, onChanged, semanticLabel, ...rest }: VarnelSwitchProps) => (
  <VarnelPressable
    class={styles.ring}
    role="checkbox"
    aria-checked={value}
    aria-label={semanticLabel}
    data-key={rest['data-key']}
    onTap={onChanged && (() => onChanged(!value))}
    pressedScale={1}
    roomy
  >
    {value && <VarnelIcon name="check" size={12.96} color="var(--background)" />}
  </VarnelPressable>
)
