import type { TextDirection } from '../../look/text-style'

export type ReaderTapZone = 'previous' | 'chrome' | 'next'

/** What a tap on a page asks for: the outer thirds turn it, the middle shows or hides what lies around the text. */
export function readerTapZone(x: number, width: number, direction: TextDirection): ReaderTapZone {
  const isAtLeft = x < width / 3
  const isAtRight = x > (2 * width) / 3
  if (width <= 0 || isAtLeft === isAtRight) return 'chrome'
  return isAtLeft === (direction === 'ltr') ? 'previous' : 'next'
}
