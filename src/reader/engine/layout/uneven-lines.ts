import { type FontRoom, fontRoom } from './font-room'
import type { LineRoom } from './line-room'
import { nodeRects } from './node-rects'
import type { ParagraphMarkup } from './paragraph-markup'
import type { TextLine } from './text-layout'
import { isInlineBox, type TextParagraph } from './text-paragraph'

/**
 * The lines of a paragraph in which something stands out: larger or raised words, tall boxes. They are told apart by
 * their baselines; each is as high as what stands out most on either side. `own` is the room of the paragraph's plain
 * text, `rooms` that of its pieces.
 */
export function unevenLines(
  { pieces, style, textScale }: TextParagraph,
  { element, nodes }: ParagraphMarkup,
  own: FontRoom,
  rooms: readonly LineRoom[],
): readonly TextLine[] {
  const box = element.getBoundingClientRect()
  const lines: { left: number; right: number; above: number; below: number; baseline: number }[] = []
  pieces.forEach((piece, index) => {
    const node = nodes[index]!
    const { above, below } = rooms[index]!
    const rects = node instanceof HTMLElement ? node.getClientRects() : runRects(node, element)
    const rise = isInlineBox(piece)
      ? piece.height === 0
        ? own.ascent
        : above
      : fontRoom({ ...style, ...piece.style }, textScale).ascent + (piece.style?.baselineShift ?? 0) * textScale
    for (const [place, { top, left, right, height }] of [...rects].entries()) {
      // Firefox gives a character that can't be seen a box without height, on the baseline.
      if (height === 0 && node instanceof Text) continue
      const baseline = top + rise
      let line = lines.at(-1)
      if (!line || baseline > line.baseline + 1) {
        // The space at which a line broke is not seen, but its element makes that line taller as well.
        if (line && place === 0 && node instanceof Text && node.data.startsWith(' ')) {
          line.above = Math.max(line.above, above)
          line.below = Math.max(line.below, below)
        }
        line = { left, right, above: own.above, below: own.below, baseline }
        lines.push(line)
      }
      line.left = Math.min(line.left, left)
      line.right = Math.max(line.right, right)
      line.above = Math.max(line.above, above)
      line.below = Math.max(line.below, below)
    }
  })
  let top = 0
  return lines.map(({ left, right, above, below }) => {
    const width = Math.min(right, box.right) - left
    const line = { left: left - box.left, top, width, height: above + below, baseline: top + above, ascent: above }
    top += line.height
    return line
  })
}

/** The boxes of a run's text. Spaces at a line's end have none, but their element still makes the line taller. */
function runRects(text: Text, paragraph: HTMLElement): DOMRectList {
  const rects = nodeRects(text)
  const isUnseen = rects.length === 0 && text.length > 0 && text.parentElement !== paragraph
  return isUnseen ? text.parentElement!.getClientRects() : rects
}
