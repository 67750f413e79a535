import { type ReaderChapterResponse, readerRetranslationAt } from '../../../api/reader/chapter/chapter-response'
import type { ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import type { ReaderExplainRecord } from '../../../api/reader/explain-record'
import type { ReaderExplainRequest } from '../../../api/reader/explain-request'
import { readerHighlightSegments } from '../../../common/marks/place-highlight'
import type { ReaderSelectionSpan } from '../../engine/selection/text-selection'
import type { ReaderExplainMark } from '../../engine/values/explain-mark'
import { isReaderPicture } from '../retranslation/retranslated-chapter'

type Chapter = ReaderChapterResponse

/** What the page draws for explanations: a part for each paragraph that one reaches over. */
export function readerExplainMarksOf(
  chapter: Chapter,
  records: readonly ReaderExplainRecord[],
): readonly ReaderExplainMark[] {
  return records.flatMap((record) =>
    chapter.paragraphs.flatMap((paragraph) => {
      const { paragraphIndex, body } = paragraph
      const isTouched = paragraphIndex >= record.paragraphStart && paragraphIndex <= record.paragraphEnd
      if (!isTouched || isReaderPicture(paragraph) || readerRetranslationAt(chapter, paragraphIndex)) return []
      const start = paragraphIndex === record.paragraphStart ? record.startOffset : 0
      const end = paragraphIndex === record.paragraphEnd ? record.endOffset : body.length
      if (start >= end || end > body.length) return []
      return [{ chapterId: chapter.chapterId, record, paragraphIndex, start, end }]
    }),
  )
}

/** The newest explanation of exactly a term's words. */
export const readerTermExplainRecordOf = (
  marks: readonly ReaderExplainMark[],
  { paragraphIndex, startOffset, endOffset }: ReaderTermMark,
): ReaderExplainRecord | null =>
  marks.findLast(
    (mark) =>
      mark.paragraphIndex === paragraphIndex &&
      mark.start === startOffset &&
      mark.end === endOffset &&
      mark.record.paragraphStart === mark.record.paragraphEnd,
  )?.record ?? null

type ExplainPlace = Pick<ReaderExplainRequest, 'mode' | 'isHomePreview'> & { readonly workId: string }

/** What to ask the server about selected words; null where nothing can be said of them. */
export function readerExplainRequestOf(
  chapter: Chapter,
  spans: readonly ReaderSelectionSpan[],
  { workId, ...place }: ExplainPlace,
): ReaderExplainRequest | null {
  const segments = readerHighlightSegments(chapter.paragraphs, spans)
  const [first, last] = [segments[0], segments.at(-1)]
  const selectedText = segments.map(({ text }) => text).join('\n')
  const touched = new Set(segments.map(({ paragraphIndex }) => paragraphIndex))
  const hasUnfit = chapter.paragraphs.some(
    (paragraph) =>
      touched.has(paragraph.paragraphIndex) &&
      (isReaderPicture(paragraph) || readerRetranslationAt(chapter, paragraph.paragraphIndex)),
  )
  if (!chapter.locale || !first || !last || hasUnfit || /^[\p{P}\s]*$/u.test(selectedText)) return null
  return {
    workId: chapter.workId || workId,
    chapterId: chapter.chapterId,
    locale: chapter.locale,
    ...place,
    paragraphs: segments.map(({ paragraphIndex, paragraphContentHash }) => ({
      paragraphIndex,
      contentHash: paragraphContentHash ?? '',
    })),
    startOffset: first.start,
    endOffset: last.end,
    selectedText,
  }
}
