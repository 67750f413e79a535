import { readerParagraphKey } from '../page/paragraph-key'
import { selectableTextsIn } from '../selection/selectable-text'
import type { ReaderPageAnchor } from '../values/page-anchor'
import { type ReaderPageParagraph, ReaderTextSlice } from '../values/text-page'

/** The words that a reader sees first: the start of the uppermost line of running text in view. */
export function readerPlaceInView(text: Element, { top, bottom }: DOMRect): ReaderPageAnchor | null {
  for (const { laidOut, slice } of selectableTextsIn(text)) {
    const box = laidOut.element.getBoundingClientRect()
    if (!slice || box.bottom <= top || box.top >= bottom) continue
    // Just below the edge, where a line begins that was scrolled up to it.
    const y = Math.max(top + 1 - box.top, 1)
    const x = getComputedStyle(laidOut.element).direction === 'rtl' ? box.width - 1 : 1
    const charStart = ReaderTextSlice.sourceOffset(slice, laidOut.offsetAt(x, y))
    return { paragraphIndex: slice.paragraphIndex, charStart }
  }
  return null
}

/** Where a piece of a paragraph begins on the screen; null while it isn't mounted. */
export function readerTopOfPiece(text: Element, { paragraphIndex, start }: ReaderPageParagraph): number | null {
  return pieceElement(text, paragraphIndex, start)?.getBoundingClientRect().top ?? null
}

/** Where the line of a place begins on the screen. */
export function readerTopOfPlace(text: Element, piece: ReaderPageParagraph, charStart: number): number | null {
  const element = pieceElement(text, piece.paragraphIndex, piece.start)
  const [shown] = element && piece.kind === 'text' ? selectableTextsIn(element) : []
  if (!shown?.slice) return readerTopOfPiece(text, piece)
  const { laidOut, slice } = shown
  const caret = laidOut.caret(
    ReaderTextSlice.displayOffset(slice, Math.min(Math.max(charStart, slice.start), slice.end)),
  )
  const line = laidOut.lines.findLast(({ top }) => top <= (caret.top + caret.bottom) / 2)
  return laidOut.element.getBoundingClientRect().top + (line?.top ?? 0)
}

const pieceElement = (text: Element, paragraphIndex: number, start: number) =>
  text.querySelector(`[data-key="${readerParagraphKey(paragraphIndex, start)}"]`)
