import type { SelectableText } from './selectable-text'
import type { TextPlace } from './selected-piece'
import { characterBoundary } from './text-units'

/** The place between two characters nearest to a point of the window. Beyond the first and last line all is reached. */
export function placeAt(texts: readonly SelectableText[], x: number, y: number): TextPlace | null {
  const [first, last] = [texts[0], texts.at(-1)]
  if (!first || !last) return null
  if (y < boxOf(first).top) return { text: first, offset: characterBoundary(first.content, 0) }
  if (y > boxOf(last).bottom) return { text: last, offset: last.content.length }
  const text = nearestText(texts, x, y)
  const { left, top } = boxOf(text)
  const offset = Math.min(text.laidOut.offsetAt(x - left, y - top), text.content.length)
  return { text, offset: characterBoundary(text.content, offset) }
}

const boxOf = ({ laidOut }: SelectableText) => laidOut.element.getBoundingClientRect()

/** They follow each other downwards, so few are looked at; only columns stand side by side. */
function nearestText(texts: readonly SelectableText[], x: number, y: number): SelectableText {
  let low = 0
  let high = texts.length - 1
  while (low < high) {
    const middle = (low + high) >> 1
    if (boxOf(texts[middle]!).bottom <= y) low = middle + 1
    else high = middle
  }
  const distance = (text: SelectableText) => {
    const { left, right, top, bottom } = boxOf(text)
    return 1e4 * Math.max(top - y, y - bottom, 0) + Math.max(left - x, x - right, 0)
  }
  let nearest = texts[low]!
  for (let at = Math.max(0, low - 1); at < texts.length && boxOf(texts[at]!).top <= y; at++) {
    if (distance(texts[at]!) < distance(nearest)) nearest = texts[at]!
  }
  return nearest
}
