import type { DrawnText } from '../layout/text-audience'

/** What a range of text takes of one line. */
export interface LineBox {
  readonly left: number
  readonly right: number
  /** Of the line. */
  readonly top: number
  readonly bottom: number
  /** Of the letters. */
  readonly letterTop: number
  readonly letterBottom: number
}

export function lineBoxes(text: Pick<DrawnText, 'boxes' | 'lines'>, start: number, end: number): readonly LineBox[] {
  const boxes = new Map<number, LineBox>()
  for (const { left, right, top, bottom } of text.boxes(start, end)) {
    const middle = (top + bottom) / 2
    const line = text.lines.find((candidate) => middle < candidate.top + candidate.height)
    if (!line) continue
    const known = boxes.get(line.top)
    boxes.set(line.top, {
      left: Math.min(left, known?.left ?? left),
      right: Math.max(right, known?.right ?? right),
      top: line.top,
      bottom: line.top + line.height,
      letterTop: Math.min(top, known?.letterTop ?? top),
      letterBottom: Math.max(bottom, known?.letterBottom ?? bottom),
    })
  }
  return [...boxes.values()]
}

/** Whether a point of the window lies on a range of text, or at most so many pixels beside it, above it or below. */
export function isOnRange(
  text: DrawnText,
  { start, end }: { readonly start: number; readonly end: number },
  clientX: number,
  clientY: number,
  { across = 0, down = 0 } = {},
): boolean {
  const origin = text.element.getBoundingClientRect()
  const [x, y] = [clientX - origin.left, clientY - origin.top]
  return lineBoxes(text, start, end).some(
    ({ left, right, top, bottom }) => left - across <= x && x < right + across && top - down <= y && y < bottom + down,
  )
}
