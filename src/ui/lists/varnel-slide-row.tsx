import type { ComponentChildren } from 'preact'
import { VarnelButton } from '../controls/varnel-button'
import styles from './varnel-slide-row.module.css'

interface VarnelSlideRowProps {
  readonly children: ComponentChildren
  readonly removeLabel: string
  /** Names what is removed, for screen readers. */
  readonly subject: string
  readonly onRemove: () => void
  readonly 'data-key'?: string
}

/** A row that slides aside under a finger to show what removes it; with a mouse there is room for both. */
export const VarnelSlideRow = ({ children, removeLabel, subject, onRemove, ...rest }: VarnelSlideRowProps) => (
  <div class={styles.slide} data-key={rest['data-key']}>
    <div class={styles.row}>{children}</div>
    <div class={styles.remove}>
      <VarnelButton
        label={removeLabel}
        semanticLabel={`${removeLabel} ${subject}`}
        variant="danger"
        size="small"
        onPressed={onRemove}
      />
    </div>
  </div>
)
