import type { ComponentChildren } from 'preact'
import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderLinkPayload } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderFootnote, ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import type { ReaderExplainMark } from '../values/explain-mark'
import type { ReaderHighlightMark } from '../values/highlight-mark'

/** What a page does when parts of it are touched. A touch on a part without an action goes to the page behind. */
export interface ReaderPageActions {
  readonly onParagraphComments?: (badge: ReaderParagraphCommentBadge) => void
  readonly onHighlightTap?: (mark: ReaderHighlightMark, anchor: DOMRect) => void
  readonly onExplainMark?: (mark: ReaderExplainMark) => void
  readonly onTermOpen?: (chapterId: string, mark: ReaderTermMark) => void
  readonly onTermClose?: () => void
  /** Shown in a term's card in the place of its notes. */
  readonly termExplanation?: (chapterId: string, mark: ReaderTermMark) => ComponentChildren
  readonly onTermFeedback?: (chapterId: string, mark: ReaderTermMark) => void
  readonly onSourceLink?: (link: ReaderLinkPayload, chapterId: string, paragraphIndex: number) => void
  /** Without it an endnote opens as a card like any other note. */
  readonly onEndnote?: (chapterId: string, footnote: ReaderFootnote) => void
}
