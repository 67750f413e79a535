import type { ReaderHighlight } from '../../../api/reader/highlight'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { LazyList } from '../../../ui/lists/lazy-list'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { ReaderHighlightEntry } from '../../engine/values/highlight-entry'
import styles from './notes.module.css'
import { WaitingNotes } from './waiting-notes'

interface ReaderHighlightNotesProps {
  /** Null before they are known. */
  readonly entries: readonly ReaderHighlightEntry[] | null
  readonly isLoading: boolean
  readonly hasFailed: boolean
  readonly onRetry: () => void
  readonly onOpen: (highlight: ReaderHighlight) => void
}

/** The reader's highlights and notes in the whole work. */
export function ReaderHighlightNotes({ entries, isLoading, hasFailed, onRetry, onOpen }: ReaderHighlightNotesProps) {
  const text = useText(VarnelReaderHighlightText)
  if (entries && entries.length > 0) {
    return (
      <div data-key="reader-highlight-notes">
        <LazyList
          count={entries.length}
          row={(index) => {
            const entry = entries[index]!
            return <Entry key={entry.highlight.highlightId} entry={entry} onOpen={onOpen} />
          }}
        />
      </div>
    )
  }
  if (entries && !isLoading) return <VarnelPageState compact drawing="quill" title={text.notesEmpty} />
  if (!hasFailed) return <WaitingNotes />
  return <VarnelPageState compact title={text.notesLoadFailed} action={{ label: text.retry, onPress: onRetry }} />
}

interface EntryProps extends Pick<ReaderHighlightNotesProps, 'onOpen'> {
  readonly entry: ReaderHighlightEntry
}

function Entry({ entry, onOpen }: EntryProps) {
  const { highlight, text: quote, note, chapterLabel } = entry
  const { orphaned } = useText(VarnelReaderHighlightText)
  return (
    <VarnelPressable
      class={styles.entry}
      pressedScale={1}
      onTap={highlight.isLocal ? undefined : () => onOpen(highlight)}
      data-key={`reader-highlight-note-${highlight.highlightId}`}
    >
      {chapterLabel && <span class={styles.small}>{chapterLabel}</span>}
      <span class={styles.quote} dir="auto">
        {quote}
      </span>
      {note.trim() && (
        <span class={styles.note} dir="auto">
          {note}
        </span>
      )}
      {ReaderHighlightEntry.isOrphaned(entry) && <span class={styles.small}>{orphaned}</span>}
    </VarnelPressable>
  )
}
