import type { ComponentChildren } from 'preact'
import { VarnelPressable } from './varnel-pressable'

export interface OnOffProps {
  readonly value: boolean
  /** Without it the control is disabled. */
  readonly onChanged?: (value: boolean) => void
  readonly semanticLabel?: string
  readonly 'data-key'?: string
}

interface Look {
  readonly role: 'switch' | 'checkbox'
  readonly class?: string
  readonly children: ComponentChildren
}

/** What is either on or off, and changes with every tap; `VarnelSwitch` and `VarnelToggle` give it their looks. */
export const OnOff = ({ value, onChanged, semanticLabel, ...rest }: OnOffProps & Look) => (
  <VarnelPressable
    {...rest}
    aria-checked={value}
    aria-label={semanticLabel}
    onTap={onChanged && (() => onChanged(!value))}
    pressedScale={1}
    roomy
  />
)
