import type { ButtonHTMLAttributes } from 'preact'
import { pressable } from './press-feedback'
import styles from './varnel-pressable.module.css'

export interface VarnelPressableProps extends Omit<ButtonHTMLAttributes, 'type' | 'disabled' | 'onClick' | 'style'> {
  /** Without it there is nothing to press. */
  readonly onTap?: () => void
  readonly pressedScale?: number
  /** Takes taps from around it as well, up to the size of a fingertip. */
  readonly roomy?: boolean
  readonly style?: Readonly<Record<string, string | number | undefined>>
  readonly 'data-key'?: string
}

/** Anything that can be tapped: it shrinks and dims a little under the finger, at once. */
export function VarnelPressable(props: VarnelPressableProps) {
  const { onTap, pressedScale = 0.97, roomy, class: own, style, ...attributes } = props
  return (
    <button
      {...attributes}
      type="button"
      disabled={!onTap}
      onClick={() => onTap?.()}
      class={[styles.pressable, roomy && styles.roomy, own].filter(Boolean).join(' ')}
      style={{ '--pressed-scale': pressedScale, ...style }}
      {...pressable}
    />
  )
}
