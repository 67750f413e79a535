import type { TextParagraph } from './text-paragraph'

/** One line, in pixels from the paragraph's top left corner. */
export interface TextLine {
  readonly left: number
  readonly top: number
  /** Of what stands in the line, without the spaces at which it was broken. */
  readonly width: number
  readonly height: number
  readonly baseline: number
  /** From the line's top to its baseline. */
  readonly ascent: number
}

export interface TextBox {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** A paragraph whose lines are known. Ask only while its batch is not released. */
export interface LaidOutText {
  readonly height: number
  /** Width of the longest line. */
  readonly width: number
  readonly lines: readonly TextLine[]
  /** Offset behind the last character of a line: before its line feed, behind the spaces or the hyphen at which it broke. */
  lineEnd(line: number): number
  /** The line in which a character stands. */
  lineOf(offset: number): number
  /** The boxes that a range of the text covers, one or more a line, as high as the letters. */
  boxes(start: number, end: number): readonly TextBox[]
  /** Offset of the place between two characters that is nearest to a point. */
  offsetAt(x: number, y: number): number
  /** The line between two characters where a caret would stand. */
  caret(offset: number): TextBox
}

export interface LaidOutBatch {
  readonly texts: readonly LaidOutText[]
  release(): void
}

/** Finds out how text falls into lines. Many paragraphs at once cost far less than one after the other. */
export interface TextLayout {
  layOut(paragraphs: readonly TextParagraph[]): LaidOutBatch
}

/** Lays paragraphs out, reads what is wanted of them and lets go of them, also when reading fails. */
export function measureTexts<T>(
  layout: TextLayout,
  paragraphs: readonly TextParagraph[],
  read: (texts: readonly LaidOutText[]) => T,
): T {
  const batch = layout.layOut(paragraphs)
  try {
    return read(batch.texts)
  } finally {
    batch.release()
  }
}

export const measureText = <T>(layout: TextLayout, paragraph: TextParagraph, read: (text: LaidOutText) => T): T =>
  measureTexts(layout, [paragraph], ([text]) => read(text!))
