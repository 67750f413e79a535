import type { LaidOutText } from '../layout/text-layout'
import type { ReaderTextSlice } from '../values/text-page'
import { lineBoxes } from './line-boxes'

/** In ems. */
const radius = 0.065

const undotted = /[\n \u3000\ufffc]/

/** A path of points, one above each character that the source edition stresses so. */
export function emphasisDots({ inlineStyles, text }: ReaderTextSlice, laidOut: LaidOutText, em: number): string {
  let path = ''
  for (const { kind, startOffset, endOffset } of inlineStyles) {
    if (kind !== 'bouten') continue
    let start = startOffset
    for (const character of text.slice(startOffset, endOffset)) {
      const end = start + character.length
      const [box] = undotted.test(character) ? [] : lineBoxes(laidOut, start, end)
      if (box) {
        const top = Math.max(box.top + radius * em, box.letterTop - 0.13 * em)
        path += `M${(box.left + box.right) / 2} ${top}h0`
      }
      start = end
    }
  }
  return path
}
