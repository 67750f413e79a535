import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderIllustration, ReaderMediaRun } from '../../../api/reader/chapter/illustration'
import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderFootnote, ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import type { ReaderChapterHeading } from './chapter-heading'
import { ReaderDiscretionaryBreaks } from './discretionary-breaks'
import { ReaderPageAnchor } from './page-anchor'
import type { ReaderTextLayoutSpec } from './text-metrics'

/** White space at the start of a line, replaced by a box of this width. Offsets count in the display text. */
export interface ReaderIndentRun {
  readonly start: number
  readonly end: number
  readonly width: number
}

interface PlacedParagraph {
  readonly paragraphId: string
  readonly paragraphIndex: number
  /** The piece of the paragraph's body that stands here: [start, end). */
  readonly start: number
  readonly end: number
  readonly format: ReaderParagraphFormat | null
  /** Note cards that follow right behind. */
  readonly annotations: readonly ReaderInlineAnnotation[]
}

/** Lines of a paragraph. Offsets in `inlineStyles`, `runs` and `breaks` count in `text`. */
export interface ReaderTextSlice extends PlacedParagraph {
  readonly kind: 'text'
  /** Display text: with indents replaced and soft hyphens put in. */
  readonly text: string
  /** An earlier slice of the same paragraph comes before it, on this page or another. */
  readonly isContinuation: boolean
  readonly inlineStyles: readonly ReaderInlineStyleSpan[]
  /** Somewhere in the paragraph readings stand above characters: all its lines keep room for them. */
  readonly hasReadings: boolean
  /** Characters of first-line indent that the body doesn't have. */
  readonly indentLength: number
  /** A page break cut the slice out of a justified paragraph: its last line is spread like the others. */
  readonly stretchesLastLine: boolean
  readonly runs: readonly ReaderIndentRun[]
  readonly breaks: ReaderDiscretionaryBreaks
  /** Length of the paragraph's whole body. */
  readonly sourceLength: number
}

/** A table, a frame or another arrangement that is measured and drawn as one piece. */
export interface ReaderBlockSlice extends PlacedParagraph {
  readonly kind: 'block'
  readonly blockText: string
  readonly inlineStyles: readonly ReaderInlineStyleSpan[]
  readonly mediaRuns: readonly ReaderMediaRun[]
  /** None in scroll mode, where the block takes the height it needs. */
  readonly blockHeight: number | null
}

export interface ReaderIllustrationSlice extends PlacedParagraph {
  readonly kind: 'illustration'
  readonly illustration: ReaderIllustration
  readonly illustrationHeight: number
}

export type ReaderPageParagraph = ReaderTextSlice | ReaderBlockSlice | ReaderIllustrationSlice

export const ReaderTextSlice = {
  /** Where in the slice's text a character of its paragraph's body stands. */
  displayOffset: (slice: ReaderTextSlice, sourceOffset: number): number =>
    ReaderDiscretionaryBreaks.displayOffset(slice.breaks, sourceOffset + slice.indentLength - slice.start),

  /** Which character of its paragraph's body stands at a place of the slice's text; the first one for its indent. */
  sourceOffset(slice: ReaderTextSlice, displayOffset: number): number {
    const offset = ReaderDiscretionaryBreaks.sourceOffset(slice.breaks, displayOffset) - slice.indentLength
    return Math.min(slice.start + Math.max(offset, 0), slice.end)
  },

  endsParagraph: (slice: ReaderTextSlice): boolean => slice.end === slice.sourceLength,
}

export interface ReaderTextPage {
  /** Position in its chapter. */
  readonly index: number
  readonly paragraphs: readonly ReaderPageParagraph[]
  /** Place of a page that holds no paragraph. */
  readonly fallbackAnchor: ReaderPageAnchor | null
  readonly chapterId: string
  /** Only on a chapter's first page. */
  readonly heading: ReaderChapterHeading | null
  readonly isChapterStart: boolean
  readonly isChapterEnd: boolean
  /** Free height below the content; infinite in scroll mode. */
  readonly remainingHeight: number
  readonly layoutSpec: ReaderTextLayoutSpec
  /** Note cards carried over from the page before, away from their paragraph. */
  readonly cards: readonly ReaderInlineAnnotation[]
  /** One for each commented paragraph whose text ends here. */
  readonly commentBadges: readonly ReaderParagraphCommentBadge[]
  /** Shown behind paragraphs that end here. */
  readonly footnotes: readonly ReaderFootnote[]
}

export const ReaderTextPage = {
  anchor(page: ReaderTextPage): ReaderPageAnchor | null {
    const [first] = page.paragraphs
    return first ? { paragraphIndex: first.paragraphIndex, charStart: first.start } : page.fallbackAnchor
  },

  /** The page on which a place stands; the first one for a place before all pages. */
  indexForAnchor(pages: readonly ReaderTextPage[], target: ReaderPageAnchor): number {
    let found = 0
    for (const [index, page] of pages.entries()) {
      // Pages without a place are passed over.
      const anchor = ReaderTextPage.anchor(page)
      if (!anchor) continue
      if (ReaderPageAnchor.isAfter(anchor, target)) break
      found = index
    }
    return found
  },
}
