import type { ComponentChildren } from 'preact'
import { readerBottomBarHeight } from '../chrome/reader-chrome'
import styles from './panel-layer.module.css'

interface ReaderPanelLayerProps {
  readonly label: string
  readonly onDismiss: () => void
  readonly children: ComponentChildren
}

/** A panel that stands on the lower bar, which stays in reach: it closes the panel, or changes it for another. */
export const ReaderPanelLayer = ({ label, onDismiss, children }: ReaderPanelLayerProps) => (
  <div class={styles.layer} style={{ '--bar': `${readerBottomBarHeight}px` }}>
    {/* For fingers: the keyboard closes the panel with Escape. */}
    <button type="button" class={styles.scrim} tabIndex={-1} aria-hidden="true" onClick={onDismiss} />
    <section class={styles.panel} aria-label={label}>
      {children}
    </section>
  </div>
)
