import { useLayoutEffect } from 'preact/hooks'
import type { ReaderFootnote, ReaderInlineAnnotation, ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import { ReaderAnnotationCard } from '../cards/annotation-card'
import { FloatingCard } from '../cards/floating-card'
import type { VerticalSpan } from '../cards/floating-place'
import { ReaderFootnoteCard } from '../cards/footnote-card'
import { ReaderTermCard } from '../cards/term-card'
import type { ReaderTextPage } from '../values/text-page'
import type { ReaderPageActions } from './page-actions'

export type ReaderNote =
  | { readonly kind: 'mention'; readonly annotation: ReaderInlineAnnotation }
  | { readonly kind: 'term'; readonly mark: ReaderTermMark }
  | { readonly kind: 'footnote'; readonly footnote: ReaderFootnote }

/** A note that the reader asked for, and the words it belongs to. */
export interface OpenNote {
  readonly note: ReaderNote
  readonly anchor: VerticalSpan
  readonly seen: VerticalSpan | null
}

interface OpenNoteCardProps {
  readonly open: OpenNote
  readonly page: ReaderTextPage
  readonly actions: ReaderPageActions
  readonly onDismiss: () => void
}

export const OpenNoteCard = ({ open: { note, anchor, seen }, page, actions, onDismiss }: OpenNoteCardProps) => (
  <FloatingCard
    label={titleOf(note)}
    anchor={anchor}
    page={seen}
    direction={page.layoutSpec.textDirection}
    onDismiss={onDismiss}
  >
    {note.kind === 'mention' && <ReaderAnnotationCard annotation={note.annotation} scrollable />}
    {note.kind === 'footnote' && <ReaderFootnoteCard footnote={note.footnote} />}
    {note.kind === 'term' && (
      <OpenTerm mark={note.mark} chapterId={page.chapterId} actions={actions} onDismiss={onDismiss} />
    )}
  </FloatingCard>
)

function titleOf(note: ReaderNote): string {
  if (note.kind === 'mention') return note.annotation.label
  return note.kind === 'term' ? note.mark.displayTitle : note.footnote.displayMarker
}

interface OpenTermProps {
  readonly mark: ReaderTermMark
  readonly chapterId: string
  readonly actions: ReaderPageActions
  readonly onDismiss: () => void
}

function OpenTerm({ mark, chapterId, actions, onDismiss }: OpenTermProps) {
  const { onTermFeedback } = actions
  // The card can close in several ways, and each of them has to be reported.
  useLayoutEffect(() => {
    actions.onTermOpen?.(chapterId, mark)
    return () => actions.onTermClose?.()
  }, [mark])
  const giveFeedback = () => {
    onDismiss()
    onTermFeedback?.(chapterId, mark)
  }
  return (
    <ReaderTermCard
      mark={mark}
      extra={actions.termExplanation?.(chapterId, mark)}
      onFeedback={onTermFeedback && mark.nodeId.trim() !== '' ? giveFeedback : undefined}
    />
  )
}
