import type { ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { useText } from '../../../text/use-text'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import type { TextDirection } from '../../look/text-style'
import styles from './notes.module.css'

interface ReaderCultureNotesProps {
  readonly notes: readonly ReaderInlineAnnotation[]
  readonly direction: TextDirection | undefined
}

/** The chapter's notes on the world behind its words. */
export function ReaderCultureNotes({ notes, direction }: ReaderCultureNotesProps) {
  const text = useText(VarnelReaderAnnotationText)
  if (notes.length === 0) return <VarnelPageState compact drawing="quill" title={text.emptyCulture} />
  return notes.map((note, index) => {
    const source = note.sourceCounterpart
    return (
      <div key={index} class={styles.entry}>
        <p class={styles.title} dir={direction}>
          {note.label}
        </p>
        {source && <p class={styles.small}>{text.termSourceLine({ text: source })}</p>}
        {note.summary && (
          <p class={styles.words} dir={direction}>
            {note.summary}
          </p>
        )}
      </div>
    )
  })
}
