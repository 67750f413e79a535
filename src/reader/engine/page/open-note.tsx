import { useLayoutEffect } from 'preact/hooks'
import type { ReaderFootnote } from '../../../api/reader/chapter/footnote'
import type { ReaderInlineAnnotation } from '../../../api/reader/chapter/inline-annotation'
import type { ReaderTermMark } from '../../../api/reader/chapter/term-mark'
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

export const OpenNoteCard = ({ open, page, actions, onDismiss }: OpenNoteCardProps) => (
  <FloatingCard anchor={open.anchor} page={open.seen} direction={page.layoutSpec.textDirection} onDismiss={onDismiss}>
    {open.note.kind === 'mention' && <ReaderAnnotationCard annotation={open.note.annotation} scrollable />}
    {open.note.kind === 'footnote' && <ReaderFootnoteCard footnote={open.note.footnote} />}
    {open.note.kind === 'term' && (
      <OpenTerm mark={open.note.mark} chapterId={page.chapterId} actions={actions} onDismiss={onDismiss} />
    )}
  </FloatingCard>
)

interface OpenTermProps {
  readonly mark: ReaderTermMark
  readonly chapterId: string
  readonly actions: ReaderPageActions
  readonly onDismiss: () => void
}

function OpenTerm({ mark, chapterId, actions, onDismiss }: OpenTermProps) {
  const { onTermFeedback } = actions
  // However the card goes, whoever was told of it hears of its end.
  useLayoutEffect(() => {
    actions.onTermOpen?.(chapterId, mark)
    return () => actions.onTermClose?.()
  }, [])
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

/** What is seen of the page that an element lies on: the nearest box that cuts off what is beyond it. */
export function seenSpan(element: Element): VerticalSpan | null {
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (getComputedStyle(around).overflowY !== 'visible') return around.getBoundingClientRect()
  }
  return null
}
