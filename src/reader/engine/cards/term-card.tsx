import type { ComponentChildren } from 'preact'
import type { ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { useText } from '../../../text/use-text'
import { NoteCard, NoteOrigin, NoteText, NoteTitle } from './note-card'
import styles from './term-card.module.css'

interface ReaderTermCardProps {
  readonly mark: ReaderTermMark
  /** Shown in the place of the term's own notes. */
  readonly extra?: ComponentChildren
  /** Without it the reader is not asked what is wrong with the term. */
  readonly onFeedback?: () => void
}

/** A term of the work's glossary, with its wording in the other languages. */
export function ReaderTermCard({ mark, extra, onFeedback }: ReaderTermCardProps) {
  const text = useText(VarnelReaderAnnotationText)
  const { term, noteSource } = useText(VarnelReaderPageText)
  const source = mark.sourceCounterpart
  const target = mark.targetCounterpart
  const notes = mark.notes.join('\n')
  return (
    <NoteCard scrollable data-key="reader-term-card">
      <div class={styles.head}>
        <NoteTitle label={term} title={mark.displayTitle} />
        {onFeedback && (
          <button type="button" class={styles.feedback} onClick={onFeedback} data-key="reader-term-card-feedback">
            {text.termFeedback}
          </button>
        )}
      </div>
      {source !== null && <NoteOrigin>{noteSource({ text: source })}</NoteOrigin>}
      {target !== null && <NoteOrigin>{text.termTargetLine({ text: target })}</NoteOrigin>}
      {extra ?? (notes !== '' && <NoteText>{notes}</NoteText>)}
    </NoteCard>
  )
}
