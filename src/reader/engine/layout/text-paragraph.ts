import type { TextAlign, TextDirection, TextStyle } from '../../look/text-style'

/** A piece of text in one style; what the style leaves out it takes from the paragraph's. */
export interface TextRun {
  readonly text: string
  readonly style?: TextStyle | null
  /** No line begins with it, whatever comes before. */
  readonly isTied?: boolean
  /** Pixels kept free before and behind it in its line. */
  readonly before?: number
  readonly after?: number
}

/** Room in a line for something that is not text. It counts as one character. */
export interface InlineBox {
  readonly width: number
  readonly height: number
  readonly align: 'bottom' | 'middle' | 'baseline'
  /** Distance from the box's top to the baseline it stands on; only for `baseline`. */
  readonly baseline?: number
}

export type TextPiece = TextRun | InlineBox

/**
 * What is laid out, and later drawn, as one paragraph. Offsets count its UTF-16 units in the order of the pieces.
 * Line feeds break lines, spaces are kept. A soft hyphen shows where a line, or the whole paragraph, ends with it.
 */
export interface TextParagraph {
  readonly pieces: readonly TextPiece[]
  readonly style: TextStyle
  readonly direction: TextDirection
  readonly align: TextAlign
  /** Room for its lines; null: lines end only at line feeds. */
  readonly width: number | null
  /** The device's text scale; applies to the text, not to the boxes. */
  readonly textScale: number
  /** Lines beyond this many do not count. */
  readonly maxLines?: number
  /** The text goes on elsewhere, so a justified last line is spread like the others. */
  readonly stretchesLastLine?: boolean
}

export const isInlineBox = (piece: TextPiece): piece is InlineBox => !('text' in piece)
export const pieceLength = (piece: TextPiece) => (isInlineBox(piece) ? 1 : piece.text.length)
