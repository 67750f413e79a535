import { VarnelIcon, type VarnelIconName } from '../icons/varnel-icon'
import { VarnelPressable } from './varnel-pressable'
import styles from './varnel-tag.module.css'

export interface VarnelTagProps {
  readonly label: string
  /** Squarer and quieter, for facts beside a title. */
  readonly muted?: boolean
  /** For a tag that lies on a picture: how dark its ground is, from 0 to 1. */
  readonly scrimOpacity?: number
  /** Shown on a picture only. */
  readonly icon?: VarnelIconName
  /** With an action the tag can be picked. */
  readonly onTap?: () => void
  readonly selected?: boolean
  readonly 'data-key'?: string
}

export function VarnelTag({ label, muted, scrimOpacity, icon, onTap, selected = false, ...rest }: VarnelTagProps) {
  const key = rest['data-key']
  if (scrimOpacity !== undefined) {
    return (
      <span class={`${styles.tag} ${styles.onPicture}`} style={{ '--scrim': `${scrimOpacity * 100}%` }} data-key={key}>
        {icon && <VarnelIcon name={icon} state="active" size={12} color="currentColor" />}
        <span class={styles.label}>{label}</span>
      </span>
    )
  }
  const look = muted ? `${styles.tag} ${styles.muted}` : styles.tag
  if (!onTap) {
    return (
      <span class={look} data-key={key}>
        {label}
      </span>
    )
  }
  return (
    <VarnelPressable class={`${styles.choice} ${look}`} roomy onTap={onTap} aria-pressed={selected} data-key={key}>
      {label}
    </VarnelPressable>
  )
}
