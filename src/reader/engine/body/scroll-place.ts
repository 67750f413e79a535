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

/** The piece of a paragraph that holds a place of it, or comes nearest. */
export function readerPieceAt(
  paragraphs: readonly ReaderPageParagraph[],
  { paragraphIndex, charStart }: ReaderPageAnchor,
): ReaderPageParagraph | null {
  const pieces = paragraphs.filter((paragraph) => paragraph.paragraphIndex === paragraphIndex)
  return pieces.findLast(({ start }) => start <= charStart) ?? pieces[0] ?? null
}

export const readerPieceElement = (text: Element, { paragraphIndex, start }: ReaderPageParagraph) =>
  text.querySelector(`[data-key="${readerParagraphKey(paragraphIndex, start)}"]`)

/** Where the line of a place stands on the screen; null while it isn't mounted. */
export function readerTopOfPlace(text: Element, piece: ReaderPageParagraph, charStart: number): number | null {
  const element = readerPieceElement(text, piece)
  if (!element) return null
  const [shown] = piece.kind === 'text' ? selectableTextsIn(element) : []
  if (!shown?.slice) return element.getBoundingClientRect().top
  const { laidOut, slice } = shown
  const offset = ReaderTextSlice.displayOffset(slice, Math.min(Math.max(charStart, slice.start), slice.end))
  const caret = laidOut.caret(offset)
  const line = laidOut.lines.findLast(({ top }) => top <= (caret.top + caret.bottom) / 2)
  return laidOut.element.getBoundingClientRect().top + (line?.top ?? 0)
}
