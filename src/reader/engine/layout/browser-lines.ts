import { type FontRoom, fontRoom } from './font-room'
import { fitsIn, type LineRoom, lineRooms } from './line-room'
import { nodeRects } from './node-rects'
import type { ParagraphMarkup } from './paragraph-markup'
import type { TextLine } from './text-layout'
import { isInlineBox, type TextParagraph } from './text-paragraph'

/** A line while what stands in it is found, by the window's coordinates. */
interface Line {
  left: number
  right: number
  above: number
  below: number
  baseline: number
}

/** Reads the lines of a paragraph that the browser has laid out. */
export function readLines(paragraph: TextParagraph, markup: ParagraphMarkup): readonly TextLine[] {
  const own = fontRoom(paragraph.style, paragraph.textScale)
  const rooms = lineRooms(paragraph, own, (style) => fontRoom(style, paragraph.textScale))
  const box = markup.element.getBoundingClientRect()
  const isEven = rooms.every((room) => fitsIn(room, own))
  const lines = isEven ? evenLines(markup, own, box) : unevenLines(paragraph, markup, own, rooms)
  let top = 0
  return lines.slice(0, paragraph.maxLines).map(({ left, right, above, below }) => {
    const height = above + below
    // Kept spaces hang over the end of a line.
    const width = Math.max(0, Math.min(right, box.right) - left)
    const line = { left: width > 0 ? left - box.left : 0, top, width, height, baseline: top + above, ascent: above }
    top += height
    return line
  })
}

const emptyLine = ({ above, below }: LineRoom, baseline: number): Line => ({
  left: Number.POSITIVE_INFINITY,
  right: Number.NEGATIVE_INFINITY,
  above,
  below,
  baseline,
})

function widen(line: Line, rect: DOMRect) {
  line.left = Math.min(line.left, rect.left)
  line.right = Math.max(line.right, rect.right)
}

/** Where nothing stands out all lines are equally high, and one question to the browser answers them all. */
function evenLines({ element }: ParagraphMarkup, own: FontRoom, box: DOMRect): readonly Line[] {
  const lineHeight = own.above + own.below
  const lines = Array.from({ length: Math.round(box.height / lineHeight) }, (_, index) =>
    emptyLine(own, box.top + index * lineHeight + own.above),
  )
  for (const rect of nodeRects(element)) {
    const line = lines[Math.floor((rect.top + rect.height / 2 - box.top) / lineHeight)]
    if (line) widen(line, rect)
  }
  return lines
}

/** Lines are told apart by their baselines; each is as high as what stands out most on either side. */
function unevenLines(
  { pieces, style, textScale }: TextParagraph,
  { nodes }: ParagraphMarkup,
  own: FontRoom,
  rooms: readonly LineRoom[],
): readonly Line[] {
  const lines: Line[] = []
  pieces.forEach((piece, index) => {
    const room = rooms[index]!
    const node = nodes[index]!
    const isBox = isInlineBox(piece)
    const rise = isBox
      ? piece.height === 0
        ? own.ascent
        : room.above
      : fontRoom({ ...style, ...piece.style }, textScale).ascent + (piece.style?.baselineShift ?? 0) * textScale
    for (const rect of isBox ? (node as HTMLElement).getClientRects() : nodeRects(node)) {
      const baseline = rect.top + rise
      let line = lines.at(-1)
      if (!line || baseline > line.baseline + 1) {
        line = emptyLine(own, baseline)
        lines.push(line)
      }
      widen(line, rect)
      line.above = Math.max(line.above, room.above)
      line.below = Math.max(line.below, room.below)
    }
  })
  return lines
}
