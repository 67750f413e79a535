/*
 * Carries a selection over to newly drawn text by way of source offsets, which don't depend on the
 * old elements.
 */
import { ReaderTextSlice } from '../values/text-page'
import { selectableTextsIn } from './selectable-text'
import { type SelectedPiece, selectedPiece } from './selected-piece'
import { readerSelectedText, readerSelectionSpan } from './selection-spans'

/** The selected words on a page whose text was drawn anew, as when its typeface arrives. None when they aren't there. */
export function findAgain(pieces: readonly SelectedPiece[], page: Element): readonly SelectedPiece[] {
  const spans = pieces.flatMap((piece) => readerSelectionSpan(piece) ?? [])
  const found = selectableTextsIn(page).flatMap((text) => {
    const { slice } = text
    const own = spans.filter(({ paragraphIndex }) => paragraphIndex === slice?.paragraphIndex)
    if (!slice || own.length === 0) return []
    // Spans of one paragraph are joined from the least start to the greatest end, then cut to the
    // slice: 80 to 150 in a slice from 100 to 300 gives 100 to 150.
    const start = Math.max(slice.start, Math.min(...own.map((span) => span.start)))
    const end = Math.min(slice.end, Math.max(...own.map((span) => span.end)))
    const inText = (offset: number) => ReaderTextSlice.displayOffset(slice, offset)
    return start < end ? [selectedPiece(text, inText(start), inText(end))] : []
  })
  return readerSelectedText(found) === readerSelectedText(pieces) ? found : []
}
