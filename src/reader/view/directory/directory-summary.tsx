import { VarnelReaderDirectoryText } from '../../../text/groups/reader/directory-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import styles from './directory-summary.module.css'

interface DirectorySummaryProps {
  /** How many chapters the list holds, or how many a search found. */
  readonly countText: string
  readonly isAscending: boolean
  /** Scrolls the list to the chapter that is being read. */
  readonly onLocate: () => void
  readonly onToggleSort: () => void
}

/** The row above the table of contents. */
export function DirectorySummary({ countText, isAscending, onLocate, onToggleSort }: DirectorySummaryProps) {
  const text = useText(VarnelReaderDirectoryText)
  return (
    <div class={styles.row}>
      <span class={styles.count} role="status" data-key="reader-directory-count">
        {countText}
      </span>
      <VarnelButton
        variant="plain"
        size="small"
        label={text.locate}
        onPressed={onLocate}
        data-key="reader-directory-locate"
      />
      <VarnelButton
        variant="plain"
        size="small"
        label={isAscending ? text.sortAsc : text.sortDesc}
        trailing={<VarnelIcon name="chevronRight" size={14} color="currentColor" quarterTurns={isAscending ? 3 : 1} />}
        onPressed={onToggleSort}
        data-key="reader-directory-sort"
      />
    </div>
  )
}
