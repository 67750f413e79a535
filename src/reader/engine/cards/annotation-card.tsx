import type { ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { useText } from '../../../text/use-text'
import { NoteCard, NoteOrigin, NoteText, NoteTitle } from './note-card'

interface ReaderAnnotationCardProps {
  readonly annotation: ReaderInlineAnnotation
  /** Whether it floats over the page; else it stands between paragraphs. */
  readonly scrollable: boolean
}

/** A note on the world behind some words. */
export function ReaderAnnotationCard({ annotation, scrollable }: ReaderAnnotationCardProps) {
  const text = useText(VarnelReaderPageText)
  const source = annotation.sourceCounterpart
  return (
    <NoteCard scrollable={scrollable}>
      <NoteTitle label={text.note} title={annotation.label} />
      {source !== null && <NoteOrigin>{text.noteSource({ text: source })}</NoteOrigin>}
      {annotation.summary !== '' && <NoteText>{annotation.summary}</NoteText>}
    </NoteCard>
  )
}
