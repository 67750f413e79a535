import type { ComponentChildren } from 'preact'
import { VarnelIcon, type VarnelIconName } from '../icons/varnel-icon'
import { VarnelSpinner } from '../states/varnel-spinner'
import styles from './varnel-button.module.css'
import { VarnelPressable } from './varnel-pressable'

/** The last three have no box: they are words, or an icon, that can be pressed. */
export type VarnelButtonVariant =
  'filled' | 'bordered' | 'danger' | 'ink' | 'neutral' | 'plain' | 'plainDanger' | 'plainQuiet'

export type VarnelButtonSize = 'large' | 'medium' | 'small'

export interface VarnelButtonProps {
  /** Without a label the button is an icon, and needs a `semanticLabel`. */
  readonly label?: string
  /** Without it the button is disabled. */
  readonly onPressed?: () => void
  readonly variant?: VarnelButtonVariant
  readonly size?: VarnelButtonSize
  readonly leadingIcon?: VarnelIconName
  readonly trailingIcon?: VarnelIconName
  /** Drawn instead of an icon, in the colour of the label. */
  readonly leading?: ComponentChildren
  readonly trailing?: ComponentChildren
  readonly loading?: boolean
  /** Lets a long label take several lines. */
  readonly multiline?: boolean
  /** Whether it fills the width; large buttons with a box do. */
  readonly expand?: boolean
  readonly semanticLabel?: string
  /** Colours for a button on a ground of its own. */
  readonly surface?: { readonly foreground?: string; readonly line?: string }
  /** A call to action: the label at the start, an arrow at the end. */
  readonly withArrow?: boolean
  readonly 'aria-pressed'?: boolean
  readonly 'aria-expanded'?: boolean
  readonly 'data-key'?: string
}

const iconSizes = { large: 18, medium: 16, small: 14 }

export function VarnelButton(props: VarnelButtonProps) {
  const { label, onPressed, variant = 'filled', size = 'medium', loading = false, surface } = props
  const { expand = size === 'large' && !variant.startsWith('plain'), withArrow = false } = props
  // One that has all the width there is can only get higher.
  const { multiline = expand && !withArrow } = props
  const iconSize = iconSizes[size]
  const icon = (name: VarnelIconName | undefined) =>
    name && <VarnelIcon name={name} size={iconSize} color="currentColor" />
  const looks = [
    styles.button,
    styles[variant],
    styles[size],
    multiline && styles.multiline,
    !label && styles.iconOnly,
    expand && styles.expand,
    withArrow && styles.withArrow,
  ]
  return (
    <VarnelPressable
      class={looks.filter(Boolean).join(' ')}
      style={{ '--own-foreground': surface?.foreground, '--own-line': surface?.line }}
      pressedScale={0.96}
      roomy
      // A button at work keeps the keyboard's focus, so it is not disabled for the browser.
      onTap={loading ? () => {} : onPressed}
      aria-disabled={loading || undefined}
      aria-busy={loading || undefined}
      aria-label={props.semanticLabel}
      aria-pressed={props['aria-pressed']}
      aria-expanded={props['aria-expanded']}
      data-key={props['data-key']}
    >
      {!withArrow && (loading ? <VarnelSpinner size={iconSize} /> : (props.leading ?? icon(props.leadingIcon)))}
      {label && <span class={styles.label}>{label}</span>}
      {!withArrow && (props.trailing ?? icon(props.trailingIcon))}
      {withArrow && <span class={styles.arrow}>{loading ? <VarnelSpinner size={12} /> : <ArrowUpRight />}</span>}
    </VarnelPressable>
  )
}

/** The arrow that ends a call to action, 20 by 20, in the colour of the text around it. */
const ArrowUpRight = () => (
  <svg
    viewBox="0 0 20 20"
    width="20"
    height="20"
    fill="none"
    stroke="currentColor"
    stroke-width="1.5"
    stroke-linecap="round"
    stroke-linejoin="round"
    aria-hidden="true"
  >
    <path d="M5.25 14.75l9.25-9.25M7 5.25h7.75V13" />
  </svg>
)
