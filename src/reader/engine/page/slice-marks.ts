/*
 * Gathers what a chapter has on one paragraph and turns it into marks on a slice, with offsets
 * that count in the text as drawn and not in the source. `ByParagraph` groups the chapter's lists
 * once, so that each slice looks up only its own paragraph. `readerSliceMarks` leaves out what is
 * shown elsewhere or has no place, and sends the rest through `cutToSlice`, which clips and
 * converts. Links and meanings come from the slice itself and skip that step, as their offsets
 * already count in the drawn text.
 */
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderFootnote, ReaderInlineAnnotation, ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import type { ReaderExplainMark } from '../values/explain-mark'
import type { ReaderHighlightMark } from '../values/highlight-mark'
import { ReaderTextSlice } from '../values/text-page'

/** Offsets in the text of a slice as it is drawn. */
export interface DisplayRange {
  readonly start: number
  readonly end: number
}

/** What stands on words of a slice. */
export type ReaderSliceMark = DisplayRange &
  (
    | { readonly kind: 'highlight'; readonly mark: ReaderHighlightMark }
    | { readonly kind: 'explain'; readonly mark: ReaderExplainMark }
    | { readonly kind: 'footnote'; readonly footnote: ReaderFootnote }
    | { readonly kind: 'mention'; readonly annotation: ReaderInlineAnnotation }
    | { readonly kind: 'term'; readonly mark: ReaderTermMark }
    /** Words that lead somewhere else. */
    | { readonly kind: 'link' }
    /** An abbreviation or a rare character with its meaning. */
    | { readonly kind: 'meaning'; readonly value: string }
  )

/** Everything of one kind that a chapter has on its words, found by paragraph. */
export class ByParagraph<T extends { readonly paragraphIndex: number }> {
  private readonly lists = new Map<number, T[]>()

  /**
   * Keeps the order of the given list within each paragraph, which later decides between
   * overlapping marks of one kind.
   */
  constructor(all: readonly T[]) {
    for (const one of all) {
      const list = this.lists.get(one.paragraphIndex)
      if (list) list.push(one)
      else this.lists.set(one.paragraphIndex, [one])
    }
  }

  of(paragraphIndex: number): readonly T[] {
    return this.lists.get(paragraphIndex) ?? none
  }
}

/**
 * Shared by all lookups that find nothing. It can stand below the class because `of` reads it only
 * when called.
 */
const none: readonly never[] = []

export interface ReaderChapterMarks {
  readonly highlights: ByParagraph<ReaderHighlightMark>
  readonly explains: ByParagraph<ReaderExplainMark>
  readonly footnotes: ByParagraph<ReaderFootnote>
  readonly annotations: ByParagraph<ReaderInlineAnnotation>
  readonly terms: ByParagraph<ReaderTermMark>
}

/** The marks of a chapter that lie on a slice, cut to it. `badges` are footnotes that stand behind the paragraph. */
export function readerSliceMarks(
  slice: ReaderTextSlice,
  chapter: ReaderChapterMarks,
  badges: readonly ReaderFootnote[],
): readonly ReaderSliceMark[] {
  const { paragraphIndex, sourceLength, inlineStyles } = slice
  const marks: ReaderSliceMark[] = []
  // Adds nothing when an offset is null or no part of the range lies on the slice. The checks
  // compare with null, so a start of 0 counts as a place.
  const add = (start: number | null, end: number | null, markOn: (range: DisplayRange) => ReaderSliceMark) => {
    const range = start !== null && end !== null && cutToSlice(slice, start, end)
    if (range) marks.push(markOn(range))
  }

  const terms = chapter.terms.of(paragraphIndex)
  // Where two highlights overlap, painting and tapping both take the last one in the list. Those
  // on a whole paragraph get no range here.
  for (const mark of chapter.highlights.of(paragraphIndex)) {
    if (!mark.wholeParagraph) add(mark.start, mark.end, (range) => ({ ...range, kind: 'highlight', mark }))
  }
  for (const mark of chapter.explains.of(paragraphIndex)) {
    // Only an exact match counts: with a term on 24-26, an explanation on 24-26 is dropped and one
    // on 24-27 stays.
    const isTerm = terms.some(({ startOffset, endOffset }) => startOffset === mark.start && endOffset === mark.end)
    if (!isTerm) add(mark.start, mark.end, (range) => ({ ...range, kind: 'explain', mark }))
  }
  for (const footnote of chapter.footnotes.of(paragraphIndex)) {
    const { startOffset, endOffset } = footnote
    // Badges are compared by identity, so they must be the very objects that the chapter holds. A
    // footnote that reaches beyond the source is left out whole, not cut: one ending at 61 of 60
    // is skipped. A null end passes here and is dropped by `add`.
    if (badges.includes(footnote) || (endOffset ?? 0) > sourceLength) continue
    add(startOffset, endOffset, (range) => ({ ...range, kind: 'footnote', footnote }))
  }
  for (const annotation of chapter.annotations.of(paragraphIndex)) {
    const { startOffset, endOffset, rangeDetached } = annotation
    if (!rangeDetached) add(startOffset, endOffset, (range) => ({ ...range, kind: 'mention', annotation }))
  }
  for (const mark of terms) add(mark.startOffset, mark.endOffset, (range) => ({ ...range, kind: 'term', mark }))
  // The whole slice becomes the link, whatever words the citation has.
  if (readerRelatedParagraph(slice.format) !== null) marks.push({ start: 0, end: slice.text.length, kind: 'link' })
  for (const { kind, value, startOffset: start, endOffset: end } of inlineStyles) {
    if (kind === 'source_link') marks.push({ start, end, kind: 'link' })
    if ((kind === 'abbreviation' || kind === 'gaiji_note') && value) marks.push({ start, end, kind: 'meaning', value })
  }
  return marks
}

/** The paragraph that a citation names as its source. */
export const readerRelatedParagraph = (format: ReaderParagraphFormat | null): number | null =>
  format?.blockKind === 'citation' ? (format.sourceLayout?.relatedParagraph ?? null) : null

function cutToSlice(slice: ReaderTextSlice, start: number, end: number): DisplayRange | null {
  // For a slice of 20 to 40, a range of 10-22 is clipped to 20-22, which is drawn at 0-2.
  const from = Math.max(start, slice.start)
  const to = Math.min(end, slice.end)
  // Ends are exclusive, so a range of 40-44 leaves nothing on a slice that ends at 40. A negative
  // start rejects the range instead of being clipped.
  if (start < 0 || from >= to) return null
  // Drawn text can hold more characters than the source: with a soft hyphen before the fifth
  // character, 24-26 becomes 5-7 and not 4-6.
  return { start: ReaderTextSlice.displayOffset(slice, from), end: ReaderTextSlice.displayOffset(slice, to) }
}
