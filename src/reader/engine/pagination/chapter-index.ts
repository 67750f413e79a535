import type { ReaderFootnote, ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import { ReaderAnnotationOptions } from '../../look/annotation-options'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderChapterText } from './chapter-text'
import { isReaderBlock, readerPrefixLength } from './paragraph-kind'
import type { ReaderMarkerRange } from './source-text'

/** A chapter's notes by the paragraph (its index) that they belong to. */
export interface ReaderChapterIndex {
  /** Notes that stand as cards between paragraphs. */
  readonly cards: ReadonlyMap<number, readonly ReaderInlineAnnotation[]>
  /** Footnotes shown behind their paragraph. */
  readonly trailingFootnotes: ReadonlyMap<number, readonly ReaderFootnote[]>
  /** Call marks inside the text, in order, none over another. They count in the text with its indent. */
  readonly markers: ReadonlyMap<number, readonly ReaderMarkerRange[]>
}

export const readerIndentLength = ({ readingOptions }: ReaderTextMetrics): number =>
  readingOptions.firstLineIndent ? 2 : 0

export const indexReaderChapter = (chapter: ReaderChapterText, metrics: ReaderTextMetrics): ReaderChapterIndex => ({
  cards: cardsByParagraph(chapter, metrics.annotationOptions),
  trailingFootnotes: trailingFootnotesByParagraph(chapter),
  markers: markersByParagraph(chapter, readerIndentLength(metrics)),
})

function add<T>(map: Map<number, T[]>, key: number, value: T) {
  const list = map.get(key)
  if (list) list.push(value)
  else map.set(key, [value])
}

function cardsByParagraph({ annotations, paragraphs }: ReaderChapterText, options: ReaderAnnotationOptions) {
  const cards = new Map<number, ReaderInlineAnnotation[]>()
  if (annotations.length === 0) return cards
  const lengths = new Map(paragraphs.map(({ paragraphIndex, body }) => [paragraphIndex, body.length]))
  for (const note of annotations) {
    const length = lengths.get(note.paragraphIndex)
    // A note that lost its words belongs to the whole paragraph; any other must still find its place in it.
    const isAnchored = length !== undefined && (note.rangeDetached || note.startOffset < length)
    if (isAnchored && ReaderAnnotationOptions.showsInlineCard(options, note)) add(cards, note.paragraphIndex, note)
  }
  return cards
}

interface InlineRange {
  readonly start: number
  readonly end: number
}

/** The words that a footnote's call mark stands for; null where it has none in a body of this length. */
export function readerFootnoteRange({ startOffset, endOffset }: ReaderFootnote, length: number): InlineRange | null {
  if (startOffset === null || endOffset === null) return null
  return 0 <= startOffset && startOffset < endOffset && endOffset <= length
    ? { start: startOffset, end: endOffset }
    : null
}

function markersByParagraph({ footnotes, paragraphs }: ReaderChapterText, indentLength: number) {
  const markers = new Map<number, ReaderMarkerRange[]>()
  if (footnotes.length === 0) return markers
  const texts = new Map(
    paragraphs
      .filter(({ illustration }) => illustration === null)
      .map(({ paragraphIndex, body, format }) => [
        paragraphIndex,
        { length: body.length, prefix: readerPrefixLength(format, indentLength) },
      ]),
  )
  const ranges = footnotes.flatMap((footnote) => {
    const text = texts.get(footnote.paragraphIndex)
    const range = text && readerFootnoteRange(footnote, text.length)
    return range ? [{ ...range, prefix: text.prefix, paragraphIndex: footnote.paragraphIndex }] : []
  })
  for (const { start, end, prefix, paragraphIndex } of ranges.sort((a, b) => a.start - b.start)) {
    const from = Math.max(start + prefix, markers.get(paragraphIndex)?.at(-1)?.end ?? 0)
    if (from < end + prefix) add(markers, paragraphIndex, { start: from, end: end + prefix })
  }
  return markers
}

function trailingFootnotesByParagraph({ footnotes, paragraphs }: ReaderChapterText) {
  const trailing = new Map<number, ReaderFootnote[]>()
  if (footnotes.length === 0) return trailing
  const texts = new Map<number, { readonly isBlock: boolean; readonly length: number }>()
  for (const paragraph of paragraphs) {
    const { body, illustration, paragraphIndex } = paragraph
    const isBlock = isReaderBlock(paragraph)
    if (illustration === null && (isBlock || body !== '')) texts.set(paragraphIndex, { isBlock, length: body.length })
  }
  for (const footnote of footnotes) {
    const text = texts.get(footnote.paragraphIndex)
    // A call mark inside the text needs no badge behind it.
    if (text && (text.isBlock || !readerFootnoteRange(footnote, text.length)))
      add(trailing, footnote.paragraphIndex, footnote)
  }
  return trailing
}
