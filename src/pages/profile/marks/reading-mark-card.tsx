import { VarnelNotesHighlightsPageText } from '../../../text/groups/profile/notes-highlights-text'
import { VarnelReadingMarksBookPageText } from '../../../text/groups/profile/reading-marks-book-text'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { useText } from '../../../text/use-text'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelListCard } from '../../../ui/layout/varnel-list-card'
import type { ReadingMark } from './reading-mark'
import styles from './reading-mark-card.module.css'

const icons = { highlight: 'note', note: 'edit', bookmark: 'bookmark' } as const

/** What somebody marked and what they noted on it; a tap opens the book there. */
export function ReadingMarkCard({ mark }: { readonly mark: ReadingMark }) {
  const text = useText(VarnelReadingMarksBookPageText)
  const { unavailable } = useText(VarnelNotesHighlightsPageText)
  const { orphaned } = useText(VarnelReaderHighlightText)
  const { kind, note, available, isLost } = mark
  const quote = mark.quote || text.kind(kind)
  const status = available ? isLost && orphaned : unavailable
  return (
    <VarnelListCard
      semanticLabel={[text.kind(kind), quote, note].filter(Boolean).join(' ')}
      onTap={mark.open}
      data-key={`reading-mark-${mark.id}`}
    >
      <span class={styles.mark}>
        <VarnelIcon name={icons[kind]} state="active" size={20} />
        <span class={styles.words}>
          {note && <span class={styles.note}>{note}</span>}
          <span class={note && styles.box}>
            <span class={styles.quote} dir="auto">
              {quote}
            </span>
          </span>
          {status && <span class={styles.status}>{status}</span>}
        </span>
      </span>
    </VarnelListCard>
  )
}
