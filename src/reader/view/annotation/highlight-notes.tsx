import type { ReaderHighlight } from '../../../api/reader/highlight'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { LazyList } from '../../../ui/lists/lazy-list'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { ReaderHighlightEntry } from '../../engine/values/highlight-entry'
import type { BookHighlights } from '../../session/book-highlights'
import type { BookReader } from '../../session/book-reader'
import styles from './notes.module.css'
import { WaitingNotes } from './waiting-notes'

interface ReaderHighlightNotesProps {
  readonly reader: BookReader & { readonly highlights: BookHighlights }
}

/** The reader's highlights and notes in the whole book, which lead to their words. */
export function ReaderHighlightNotes({ reader: { bar, highlights, panels } }: ReaderHighlightNotesProps) {
  const text = useText(VarnelReaderHighlightText)
  const entries = highlights.entries.value
  const onOpen = (highlight: ReaderHighlight) => {
    panels.close()
    bar.rememberPlace()
    highlights.jumpTo(highlight)
  }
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
  if (entries && !highlights.isLoading.value) return <VarnelPageState compact drawing="quill" title={text.notesEmpty} />
  if (!highlights.failure.value) return <WaitingNotes />
  const retry = { label: text.retry, onPress: () => void highlights.load() }
  return <VarnelPageState compact title={text.notesLoadFailed} action={retry} />
}

interface EntryProps {
  readonly onOpen: (highlight: ReaderHighlight) => void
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
