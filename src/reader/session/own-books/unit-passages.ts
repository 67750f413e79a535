import type { ReaderExplainRecord } from '../../../api/reader/explain-record'
import type { PersonalLibraryExplainRequest } from '../../../api/reader/explain-request'
import { readerHighlightSegments } from '../../../common/marks/place-highlight'
import type { ReaderSelectionSpan } from '../../engine/selection/text-selection'
import { alignUtf16Offset } from '../reader-place'
import type { PersonalUiParagraphSlice, PersonalUnitParagraphMap } from './personal-unit-paragraph-map'
import type { ShownRange } from './unit-highlights'

interface Unit {
  readonly bookId: string
  readonly unitId: string
}

/** What to ask the server about selected words; null where nothing can be said of them, or a picture lies among them. */
export function explainRequestOf(
  map: PersonalUnitParagraphMap,
  spans: readonly ReaderSelectionSpan[],
  { bookId, unitId }: Unit,
): PersonalLibraryExplainRequest | null {
  const segments = readerHighlightSegments(map.uiParagraphs, spans)
  const [first, last] = [segments[0], segments.at(-1)]
  if (!first || !last) return null
  const touched = map.uiSlices.slice(first.paragraphIndex, last.paragraphIndex + 1)
  const selectedText = segments.map(({ text }) => text).join('\n')
  const hasPicture = touched.some(({ paragraph }) => paragraph.illustration)
  if (touched.length === 0 || hasPicture || /^[\p{P}\p{S}\s]+$/u.test(selectedText)) return null
  const slices = segments.map(({ paragraphIndex }) => map.uiSlices[paragraphIndex]!)
  const paragraphs = new Set(slices.map(({ protocol }) => protocol))
  return {
    bookId,
    unitId,
    paragraphs: [...paragraphs].map(({ index, contentHash }) => ({ paragraphIndex: index, contentHash })),
    startOffset: slices[0]!.protocolOffset + first.start,
    endOffset: slices.at(-1)!.protocolOffset + last.end,
    selectedText,
  }
}

/** The shown words of explained passages: a range for each paragraph that one reaches over. */
export const explainRangesOf = (
  map: PersonalUnitParagraphMap,
  records: readonly ReaderExplainRecord[],
): readonly (ShownRange & { readonly record: ReaderExplainRecord })[] =>
  records.flatMap((record) => {
    const { paragraphStart, paragraphEnd, startOffset, endOffset } = record
    return map.protocolParagraphs.slice(paragraphStart, paragraphEnd + 1).flatMap((paragraph) => {
      const { index, text, isIllustration } = paragraph
      const from = index === paragraphStart ? startOffset : 0
      const to = index === paragraphEnd ? endOffset : text.length
      if (isIllustration || to > text.length) return []
      return map.textSlicesOf(index).flatMap((slice) => {
        const start = Math.max(from, slice.protocolOffset) - slice.protocolOffset
        const end = Math.min(to, slice.protocolEnd) - slice.protocolOffset
        return start < end ? { record, paragraphIndex: slice.paragraph.paragraphIndex, start, end } : []
      })
    })
  })

/** What a comment is tied to, as the server stores it. */
export interface PersonalCommentAnchor {
  readonly paragraphIndex: number
  readonly paragraphContentHash: string
  readonly anchorStartOffset: number
  readonly anchorEndOffset: number
}

export function paragraphCommentAnchorOf(
  map: PersonalUnitParagraphMap,
  { paragraphIndex, start, end }: ShownRange,
): PersonalCommentAnchor | null {
  const slice = map.textSliceAt(paragraphIndex)
  if (!slice) return null
  const { protocol } = slice
  const from = storedOffset(slice, start)
  return {
    paragraphIndex: protocol.index,
    paragraphContentHash: protocol.contentHash,
    anchorStartOffset: from,
    anchorEndOffset: Math.max(from, storedOffset(slice, end)),
  }
}

function storedOffset({ protocol, protocolOffset, text }: PersonalUiParagraphSlice, offset: number): number {
  return alignUtf16Offset(protocol.text, protocolOffset + Math.min(Math.max(offset, 0), text.length))
}
