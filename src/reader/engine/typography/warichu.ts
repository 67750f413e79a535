import { graphemesOf } from '../../../core/graphemes'
import type { TextDirection, TextStyle } from '../../look/text-style'
import { measureText, type TextLayout } from '../layout/text-layout'
import type { InlineBox, TextParagraph } from '../layout/text-paragraph'

/** A note set in two small lines inside a line of text. */
export interface ReaderWarichuBox extends InlineBox {
  /** What is drawn in the box, in its final size. */
  readonly warichu: TextParagraph
}

export interface ReaderWarichuSurroundings {
  readonly paragraphStyle: TextStyle
  readonly runStyle: TextStyle | null
  readonly direction: TextDirection
  readonly textScale: number
  /** Room in a line; a wider note is made smaller. */
  readonly width: number
  readonly layout: TextLayout
}

/** The note's two lines: split where the edition says, else in half with the longer half first. */
export function readerWarichuText(note: string): string {
  const split = /[／\n]/.exec(note)
  if (split) return `${note.slice(0, split.index)}\n${note.slice(split.index + 1).replaceAll('\n', ' ')}`
  const characters = graphemesOf(note)
  const half = Math.ceil(characters.length / 2)
  return `${characters.slice(0, half).join('')}\n${characters.slice(half).join('')}`
}

export function readerWarichuBox(note: string, surroundings: ReaderWarichuSurroundings): ReaderWarichuBox {
  const { paragraphStyle, runStyle, direction, textScale, width, layout } = surroundings
  const paragraph = (factor: number): TextParagraph => ({
    pieces: [{ text: readerWarichuText(note) }],
    style: { ...paragraphStyle, ...runStyle, fontSize: factor * (paragraphStyle.fontSize ?? 16), lineHeight: 1 },
    direction,
    align: 'start',
    width: null,
    textScale,
  })
  const size = measureText(layout, paragraph(0.48), (text) => ({ width: text.width, height: text.height }))
  const fit = Math.min(1, width / size.width)
  return {
    width: size.width * fit,
    height: size.height * fit,
    align: 'middle',
    warichu: paragraph(0.48 * fit),
  }
}
