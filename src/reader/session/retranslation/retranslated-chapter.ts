import { type ReaderChapterParagraph, rewrittenParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import {
  overlaidChapter,
  type ReaderChapterResponse,
  readerRetranslationAt,
  serverChapterOf,
} from '../../../api/reader/chapter/chapter-response'
import type {
  ReaderRetranslationChapterVariants,
  ReaderRetranslationRange,
  ReaderRetranslationSelection,
} from '../../../api/reader/reader-retranslation-api'
import { readerHighlightSegments } from '../../../common/marks/place-highlight'
import { sha256Hex } from '../../../core/digest'
import type { ReaderSelectionSpan } from '../../engine/selection/text-selection'

type Chapter = ReaderChapterResponse

/** Whether what is shown was translated by the server, so that it can be translated again. */
export const readerShowsTranslation = ({ mode, projectionId, sourceVersion }: Chapter): boolean =>
  mode !== 'source' && projectionId !== null && sourceVersion !== null

export const isReaderPicture = ({ illustration, role }: ReaderChapterParagraph): boolean =>
  illustration !== null || role === 'illustration'

/** The paragraphs that a selection touches, as far as they can be translated at once. */
export function readerRetranslationRangeOf(
  chapter: Chapter,
  spans: readonly ReaderSelectionSpan[],
  mostParagraphs: number,
): ReaderRetranslationRange | null {
  const { chapterId, locale, sourceVersion } = chapter
  const segments = readerHighlightSegments(chapter.paragraphs, spans)
  const [first, last] = [segments[0]?.paragraphIndex, segments.at(-1)?.paragraphIndex]
  if (!readerShowsTranslation(chapter) || sourceVersion === null || first === undefined || last === undefined)
    return null
  const paragraphEnd = Math.min(last, first + mostParagraphs - 1)
  const isText = (paragraph: ReaderChapterParagraph) =>
    paragraph.paragraphIndex >= first && paragraph.paragraphIndex <= paragraphEnd && !isReaderPicture(paragraph)
  if (!chapter.paragraphs.some(isText)) return null
  const isCut = paragraphEnd < last
  return { chapterId, locale: locale ?? '', sourceVersion, paragraphStart: first, paragraphEnd, isCut }
}

/** Lays the translations that the reader chose over a chapter, in the place of any that lay there. */
export function applyReaderRetranslations(
  chapter: Chapter,
  variants: ReaderRetranslationChapterVariants | null,
): Chapter {
  const base = serverChapterOf(chapter)
  const isOfThis = variants !== null && variants.sourceVersion !== null && variants.sourceVersion === base.sourceVersion
  if (!isOfThis || !readerShowsTranslation(base)) return base
  const bodies = new Map<number, string>()
  const selections = variants.selections.filter((selection) => accept(selection, base, bodies))
  if (selections.length === 0) return base

  let shift = 0
  const paragraphs = base.paragraphs.map((paragraph) => {
    const body = bodies.get(paragraph.paragraphIndex)
    const startOffset = paragraph.startOffset + shift
    if (body === undefined || body === paragraph.body || paragraph.illustration) {
      if (shift === 0) return paragraph
      return { ...paragraph, startOffset, endOffset: startOffset + paragraph.body.length }
    }
    shift += body.length - paragraph.body.length
    return rewrittenParagraph(paragraph, {
      body,
      startOffset,
      endOffset: startOffset + body.length,
      contentHash: sha256Hex(body),
      inlineStyles: [],
    })
  })
  const retranslations = { base, selections }
  const inlineAnnotations = base.inlineAnnotations.map((note) =>
    readerRetranslationAt({ retranslations }, note.paragraphIndex) ? { ...note, rangeDetached: true } : note,
  )
  return overlaidChapter(base, { paragraphs, inlineAnnotations, retranslations })
}

/** Takes a selection's texts, unless it doesn't fit the chapter or meets one that was taken before. */
function accept(
  { paragraphStart, paragraphEnd, paragraphs }: ReaderRetranslationSelection,
  chapter: Chapter,
  bodies: Map<number, string>,
): boolean {
  const known = new Set(chapter.paragraphs.map(({ paragraphIndex }) => paragraphIndex))
  const indexes = paragraphs.map((_, position) => paragraphStart + position)
  const isWhole = paragraphs.length > 0 && paragraphs.length === paragraphEnd - paragraphStart + 1
  if (!isWhole || indexes.some((index) => !known.has(index) || bodies.has(index))) return false
  for (const [position, index] of indexes.entries()) bodies.set(index, paragraphs[position] ?? '')
  return true
}
