import { VarnelButton } from '../../../ui/controls/varnel-button'
import styles from './highlight-actions.module.css'

export interface ReaderHighlightActionsProps {
  readonly copyLabel: string
  readonly shareLabel: string
  readonly deleteLabel: string
  readonly onCopy: () => void
  /** Without it nothing is offered to share. */
  readonly onShare?: () => void
  /** Without it the button is disabled. */
  readonly onDelete?: () => void
  readonly isDeleting: boolean
}

export function ReaderHighlightActions(props: ReaderHighlightActionsProps) {
  const { copyLabel, shareLabel, deleteLabel, onCopy, onShare, onDelete, isDeleting } = props
  const quiet = { variant: 'bordered', size: 'large' } as const
  return (
    <div class={styles.row}>
      <VarnelButton {...quiet} label={copyLabel} onPressed={onCopy} data-key="reader-highlight-copy" />
      {onShare && <VarnelButton {...quiet} label={shareLabel} onPressed={onShare} data-key="reader-highlight-share" />}
      <VarnelButton
        variant="danger"
        size="large"
        expand={false}
        label={deleteLabel}
        onPressed={onDelete}
        loading={isDeleting}
        data-key="reader-highlight-delete"
      />
    </div>
  )
}
