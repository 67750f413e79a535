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
