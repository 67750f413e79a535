import type { ReaderChapterParagraph } from '../../api/reader/chapter/chapter-paragraph'
import type { ReaderScrollPlace } from '../engine/body/scroll-place'
import { ReaderPageAnchor } from '../engine/values/page-anchor'
import type { ReaderText } from '../engine/values/reader-text'

type Chapter = ReaderText

/** A place in a chapter whose text is known. */
export type ReaderKnownSpot = 'start' | 'end' | ReaderScrollPlace

/** Where in a chapter. Some places only the text itself can tell: a share of its length, a bookmark in an older version. */
export type ReaderSpot = ReaderKnownSpot | ((chapter: Chapter) => ReaderKnownSpot)

/** Where a reader wants to be. */
export interface ReaderPlace {
  readonly chapterId: string
  readonly spot: ReaderSpot
  /** The chapter was read to its last word, as a place at its end doesn't say yet. */
  readonly isFinished?: boolean
  /** The reader has turned there page by page, and was not brought. */
  readonly isTurnedTo?: boolean
}

/** Where a reader is: at the first words in view. */
export interface ReaderPosition {
  readonly chapterId: string
  readonly anchor: ReaderPageAnchor
  readonly isFinished: boolean
}

/** The length of the chapter's text, in which offsets count. */
export function readerBodyLength({ paragraphs }: Chapter): number {
  const end = paragraphs.at(-1)?.endOffset ?? 0
  return end > 0 ? end : paragraphs.map(({ body }) => body).join('\n\n').length
}

export const readerParagraphAt = (
  { paragraphs }: Pick<Chapter, 'paragraphs'>,
  index: number,
): ReaderChapterParagraph | undefined => paragraphs.find(({ paragraphIndex }) => paragraphIndex === index)

/** How many characters of the chapter come before a place. */
export function readerOffsetOf(chapter: Chapter, { paragraphIndex, charStart }: ReaderPageAnchor): number {
  const start = readerParagraphAt(chapter, paragraphIndex)?.startOffset ?? 0
  return Math.min(Math.max(start + charStart, 0), readerBodyLength(chapter))
}

/** How much of the chapter lies before a position: from 0 to 1. */
export function readerShareOf(chapter: Chapter, { anchor, isFinished }: ReaderPosition): number {
  const length = readerBodyLength(chapter)
  return isFinished ? 1 : length < 1 ? 0 : readerOffsetOf(chapter, anchor) / length
}

/** An offset in a text, never between the halves of one character. */
export function alignUtf16Offset(text: string, offset: number): number {
  const within = Math.min(Math.max(offset, 0), text.length)
  const isInside = within > 0 && within < text.length && /[\uDC00-\uDFFF]/.test(text.charAt(within))
  return isInside ? within - 1 : within
}

/** The place behind so much of a chapter. */
export const readerSpotAtShare =
  (share: number): ReaderSpot =>
  (chapter) => {
    if (share >= almostAll) return 'end'
    const offset = Math.round(readerBodyLength(chapter) * share)
    const anchor = offset > 0 ? ReaderPageAnchor.forChapterOffset(chapter.paragraphs, offset) : null
    if (!anchor) return 'start'
    const { body = '' } = readerParagraphAt(chapter, anchor.paragraphIndex) ?? {}
    return { ...anchor, charStart: alignUtf16Offset(body, anchor.charStart) }
  }

/** Shares are rounded on their way to the server and back. */
export const almostAll = 0.999999

/** The same paragraph in another text of the chapter, or the nearest before it. */
export const readerSpotAtParagraph =
  (paragraphIndex: number): ReaderSpot =>
  ({ paragraphs }) => {
    const indexes = paragraphs.map((paragraph) => paragraph.paragraphIndex)
    const nearest = indexes.findLast((index) => index <= paragraphIndex) ?? indexes[0]
    return nearest === undefined || nearest === indexes[0] ? 'start' : { paragraphIndex: nearest, charStart: 0 }
  }
