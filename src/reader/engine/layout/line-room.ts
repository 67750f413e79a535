import type { TextStyle } from '../../look/text-style'
import { type InlineBox, isInlineBox, type TextParagraph } from './text-paragraph'

/** Room that something takes in its line, from the baseline up and down. */
export interface LineRoom {
  readonly above: number
  readonly below: number
}

/** How far a box's top is above the baseline. The middle of a line's letters is taken as 0.38 em above it. */
export const boxRise = (box: InlineBox, em: number): number =>
  box.align === 'middle' ? box.height / 2 + 0.38 * em : (box.baseline ?? box.height)

const roomProperties = [
  'fontSize',
  'lineHeight',
  'fontFamily',
  'fontWeight',
  'italic',
  'baselineShift',
] satisfies readonly (keyof TextStyle)[]

/** The room of each piece of a paragraph, whose own text takes `own` in every line. */
export const lineRooms = (
  { pieces, style, textScale }: TextParagraph,
  own: LineRoom,
  roomOf: (style: TextStyle) => LineRoom,
): readonly LineRoom[] =>
  pieces.map((piece) => {
    if (isInlineBox(piece)) {
      const above =
        piece.align === 'bottom' ? piece.height - own.below : boxRise(piece, (style.fontSize ?? 16) * textScale)
      return { above, below: piece.height - above }
    }
    if (!piece.style || !roomProperties.some((property) => piece.style![property] !== undefined)) return own
    const { above, below } = roomOf({ ...style, ...piece.style })
    const shift = (piece.style.baselineShift ?? 0) * textScale
    return { above: above + shift, below: below - shift }
  })

/** Firefox tells the same room by some ten-thousandths of a pixel larger or smaller, depending on where it was measured. */
const noise = 0.01

export const fitsIn = (room: LineRoom, line: LineRoom): boolean =>
  room.above <= line.above + noise && room.below <= line.below + noise
