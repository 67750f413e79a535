import { lineBoxes } from '../page/line-boxes'
import type { SelectedPiece } from './selected-piece'
import { characterBefore } from './text-units'

/** Where a selection begins or ends, in the window's coordinates. */
export interface SelectionEdge {
  readonly x: number
  /** Of the line. */
  readonly top: number
  readonly bottom: number
  /** The selected words are to the right of it. */
  readonly opensRight: boolean
}

export interface SelectionEdges {
  readonly start: SelectionEdge
  readonly end: SelectionEdge
  /** Of the lowest selected words, which columns may have before the last ones. */
  readonly bottom: number
}

export function selectionEdges(pieces: readonly SelectedPiece[]): SelectionEdges | null {
  const [first, last] = [pieces[0], pieces.at(-1)]
  const start = first && edgeAt(first, first.start, 'start')
  const end = last && edgeAt(last, last.end, 'end')
  if (!start || !end) return null
  const besides = pieces.filter(({ blockText }) => blockText !== undefined && blockText === last.blockText)
  return { start, end, bottom: Math.max(end.bottom, ...besides.map(bottomOf)) }
}

function bottomOf({ laidOut, start, end }: SelectedPiece): number {
  const { top } = laidOut.element.getBoundingClientRect()
  return Math.max(...lineBoxes(laidOut, start, end).map((box) => top + box.bottom))
}

/** Characters that aren't seen, such as the space at which a line broke, are passed over towards the selected words. */
function edgeAt({ laidOut, content, start, end }: SelectedPiece, at: number, side: 'start' | 'end') {
  const isStart = side === 'start'
  for (let offset = at; isStart ? offset < end : offset > start; ) {
    const from = isStart ? offset : characterBefore(content, offset)
    const to = isStart ? offset + 1 : offset
    const box = lineBoxes(laidOut, from, to).at(isStart ? 0 : -1)
    if (box) {
      const origin = laidOut.element.getBoundingClientRect()
      // The browser knows which way a character runs.
      const beginsLeft = Math.abs(laidOut.caret(from).left - box.left) <= Math.abs(laidOut.caret(from).left - box.right)
      const opensRight = beginsLeft === isStart
      return {
        x: origin.left + (opensRight ? box.left : box.right),
        top: origin.top + box.top,
        bottom: origin.top + box.bottom,
        opensRight,
      }
    }
    offset = isStart ? offset + 1 : from
  }
  return null
}
