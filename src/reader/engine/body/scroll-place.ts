import type { DrawnText } from '../layout/text-audience'
import { readerParagraphKey } from '../page/paragraph-key'
import { selectableTextsIn } from '../selection/selectable-text'
import type { ReaderPageAnchor } from '../values/page-anchor'
import { type ReaderPageParagraph, ReaderTextSlice } from '../values/text-page'

/** A place in a chapter that is being scrolled. Handed back in a jump, it comes to where it stood. */
export interface ReaderScrollPlace extends ReaderPageAnchor {
  /** How much of its line was above the edge, in pixels; less than none when it stood below. */
  readonly cut?: number
}

/** The words that a reader sees first: the start of the uppermost line of running text in view. */
export function readerPlaceInView(text: Element, { top, bottom }: DOMRect): ReaderScrollPlace | null {
  for (const { laidOut, slice } of selectableTextsIn(text)) {
    const box = laidOut.element.getBoundingClientRect()
    if (!slice || box.bottom <= top || box.top >= bottom) continue
    // Just below the edge, where a line begins that was scrolled up to it.
    const line = lineAt(laidOut, Math.max(top + 1 - box.top, 0))
    return {
      paragraphIndex: slice.paragraphIndex,
      charStart: ReaderTextSlice.sourceOffset(slice, startOf(line, laidOut)),
      cut: top - box.top - laidOut.lines[line]!.top,
    }
  }
  return null
}

const lineAt = ({ lines }: DrawnText, y: number) =>
  Math.max(
    0,
    lines.findLastIndex(({ top }) => top <= y),
  )

function lineOf(offset: number, text: DrawnText): number {
  const { top, bottom } = text.caret(offset)
  return lineAt(text, (top + bottom) / 2)
}

/** Asked for in each frame of a scroll, so it takes few looks at the text. */
function startOf(line: number, text: DrawnText): number {
  let low = 0
  let high = line === 0 ? 0 : text.content.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (lineOf(middle, text) < line) low = middle + 1
    else high = middle
  }
  return low
}

/** Where a piece of a paragraph begins on the screen; null while it isn't mounted. */
export function readerTopOfPiece(text: Element, { paragraphIndex, start }: ReaderPageParagraph): number | null {
  return pieceElement(text, paragraphIndex, start)?.getBoundingClientRect().top ?? null
}

/** Where the upper edge belongs for a place to be seen first. */
export function readerEdgeForPlace(text: Element, piece: ReaderPageParagraph, place: ReaderScrollPlace): number | null {
  const { charStart, cut = 0 } = place
  const element = pieceElement(text, piece.paragraphIndex, piece.start)
  const [shown] = element && piece.kind === 'text' ? selectableTextsIn(element) : []
  if (!shown?.slice) return readerTopOfPiece(text, piece)
  const { laidOut, slice } = shown
  const offset = ReaderTextSlice.displayOffset(slice, Math.min(Math.max(charStart, slice.start), slice.end))
  const { top, height } = laidOut.lines[lineOf(offset, laidOut)] ?? { top: 0, height: 1 }
  // Its line may be lower now.
  return laidOut.element.getBoundingClientRect().top + top + Math.min(cut, height - 1)
}

const pieceElement = (text: Element, paragraphIndex: number, start: number) =>
  text.querySelector(`[data-key="${readerParagraphKey(paragraphIndex, start)}"]`)
