import { isOnRange, lineBoxes } from './line-boxes'
import type { ReaderShownText } from './shown-text'
import type { ReaderSliceMark } from './slice-marks'

/** The marks under a point of the window, or at most so many pixels beside it. */
export const marksAtPoint = ({ text, marks }: ReaderShownText, clientX: number, clientY: number, reach = 0) =>
  marks.filter((mark) => isOnRange(text, mark, clientX, clientY, { across: reach }))

/** The window's rectangle around all that a mark covers. */
export function markRect({ text }: ReaderShownText, { start, end }: ReaderSliceMark): DOMRect {
  const { left, top } = text.element.getBoundingClientRect()
  const boxes = lineBoxes(text, start, end)
  const [x, y] = [Math.min(...boxes.map((box) => box.left)), Math.min(...boxes.map((box) => box.top))]
  const [right, bottom] = [Math.max(...boxes.map((box) => box.right)), Math.max(...boxes.map((box) => box.bottom))]
  return new DOMRect(left + x, top + y, right - x, bottom - y)
}
