import type { ComponentChildren } from 'preact'
import { useState } from 'preact/hooks'
import { readerBottomBarHeight } from '../chrome/reader-chrome'
import styles from './panel-layer.module.css'

interface ReaderPanelLayerProps {
  readonly label: string
  readonly onDismiss: () => void
  readonly children: ComponentChildren
}

/** A panel that stands on the lower bar, which stays in reach: it closes the panel, or changes it for another. */
export function ReaderPanelLayer({ label, onDismiss, children }: ReaderPanelLayerProps) {
  const [isUsed, setIsUsed] = useState(false)
  const use = () => setIsUsed(true)
  return (
    <div class={styles.layer} style={{ '--bar': `${readerBottomBarHeight}px` }} data-used={isUsed}>
      {/* For fingers: the keyboard closes the panel with Escape. */}
      <button type="button" class={styles.scrim} tabIndex={-1} aria-hidden="true" onClick={onDismiss} />
      <section class={styles.panel} aria-label={label} onPointerDown={use} onKeyDown={use}>
        {children}
      </section>
    </div>
  )
}
