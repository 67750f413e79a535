import type { ComponentChildren } from 'preact'
import { navigator } from '../../navigation/navigator'
import { VarnelPressable } from '../controls/varnel-pressable'
import { VarnelIcon } from '../icons/varnel-icon'
import styles from './varnel-app-bar.module.css'

export interface VarnelAppBarProps {
  readonly title?: string
  /** Stands in the title's place when there is no text, such as tabs. */
  readonly titleWidget?: ComponentChildren
  readonly showBack?: boolean
  readonly backLabel?: string
  /** In place of going back, which a page may also refuse. */
  readonly onBack?: () => void
  readonly actions?: ComponentChildren
}

/** The top bar of ordinary pages: 56 high, below whatever the device takes. */
export function VarnelAppBar(props: VarnelAppBarProps) {
  const { title, titleWidget, showBack = true, backLabel, onBack = () => navigator.back(), actions } = props
  return (
    <header class={showBack ? `${styles.bar} ${styles.centered}` : styles.bar}>
      {showBack && (
        <VarnelPressable class={styles.back} onTap={onBack} aria-label={backLabel} data-key="back">
          <VarnelIcon name="back" state="active" size={24} color="currentColor" />
        </VarnelPressable>
      )}
      {title ? <h1 class={styles.title}>{title}</h1> : <div class={styles.title}>{titleWidget}</div>}
      <div class={styles.actions}>{actions}</div>
    </header>
  )
}
