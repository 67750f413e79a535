import { lineBoxes } from './line-boxes'
import type { ReaderShownText } from './shown-text'
import type { ReaderSliceMark } from './slice-marks'

/** The marks under a point of the window, or at most so many pixels beside it. */
export function marksAtPoint({ text, marks }: ReaderShownText, clientX: number, clientY: number, reach = 0) {
  if (marks.length === 0) return []
  const { left, top } = text.element.getBoundingClientRect()
  const [x, y] = [clientX - left, clientY - top]
  return marks.filter(({ start, end }) =>
    lineBoxes(text, start, end).some(
      (box) => box.left - reach <= x && x < box.right + reach && box.top <= y && y < box.bottom,
    ),
  )
}

/** The window's rectangle around all that a mark covers. */
export function markRect({ text }: ReaderShownText, { start, end }: ReaderSliceMark): DOMRect {
  const { left, top } = text.element.getBoundingClientRect()
  const boxes = lineBoxes(text, start, end)
  const [x, y] = [Math.min(...boxes.map((box) => box.left)), Math.min(...boxes.map((box) => box.top))]
  const [right, bottom] = [Math.max(...boxes.map((box) => box.right)), Math.max(...boxes.map((box) => box.bottom))]
  return new DOMRect(left + x, top + y, right - x, bottom - y)
}
