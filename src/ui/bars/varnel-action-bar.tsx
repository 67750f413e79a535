import type { ComponentChildren } from 'preact'
import { VarnelPressable } from '../controls/varnel-pressable'
import { VarnelGlassSurface } from '../glass/varnel-glass-surface'
import styles from './varnel-action-bar.module.css'

/** What can be done with the thing in view. Floats over its foot. */
export const VarnelActionBar = ({ children }: { readonly children: ComponentChildren }) => (
  <VarnelGlassSurface>
    <div class={styles.bar}>{children}</div>
  </VarnelGlassSurface>
)

interface VarnelActionProps {
  readonly label: string
  /** Where more is to be read out than there is room for. */
  readonly semanticLabel?: string
  /** For what can be on or off. */
  readonly isOn?: boolean
  readonly onTap?: () => void
  /** An icon, 24 by 24. */
  readonly children: ComponentChildren
  readonly 'data-key': string
}

export const VarnelAction = ({ label, semanticLabel = label, isOn, children, ...rest }: VarnelActionProps) => (
  <VarnelPressable {...rest} class={styles.action} aria-label={semanticLabel} aria-pressed={isOn}>
    {children}
    {/* A new one fades in. */}
    <span key={label} class={styles.label}>
      {label}
    </span>
  </VarnelPressable>
)
