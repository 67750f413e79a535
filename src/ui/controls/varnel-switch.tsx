import { VarnelPressable } from './varnel-pressable'
import styles from './varnel-switch.module.css'

export interface VarnelSwitchProps {
  readonly value: boolean
  /** Without it the switch is disabled. */
  readonly onChanged?: (value: boolean) => void
  readonly semanticLabel?: string
  readonly 'data-key'?: string
}

export const VarnelSwitch = ({ value, onChanged, semanticLabel, ...rest }: VarnelSwitchProps) => (
  <VarnelPressable
    class={styles.track}
    role="switch"
    aria-checked={value}
    aria-label={semanticLabel}
    data-key={rest['data-key']}
    onTap={onChanged && (() => onChanged(!value))}
    pressedScale={1}
    roomy
  >
    <span class={styles.thumb} />
  </VarnelPressable>
)
