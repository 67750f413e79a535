/*
 * Gathers what the texts of a source-arranged block have in common and makes paragraphs from it.
 * The constructor settles style, em, direction and alignment once from the block and its
 * surroundings, and nothing changes afterwards, so another width or text size needs a new setting.
 * sourcePieces cuts the block's text into styled pieces, paragraph gives them room and alignment,
 * and heightOf measures the result with the layout passed in.
 */
import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderSourceLayout } from '../../../api/reader/chapter/source-layout'
import type { TextAlign, TextDirection, TextStyle } from '../../look/text-style'
import { measureText, type TextLayout } from '../layout/text-layout'
import { isInlineBox, type TextParagraph, type TextPiece } from '../layout/text-paragraph'
import { readerInlineMetricStyleFor } from '../typography/inline-metric-style'
import { readerSpansCovering } from '../typography/inline-style-list'
import { readerEm } from '../typography/paragraph-space'
import {
  hasReaderReadings,
  readerParagraphBaseStyle,
  readerParagraphDirection,
  readerParagraphTextAlign,
} from '../typography/paragraph-style'
import { readerSourceDisplayText } from '../typography/source-display-text'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderBlockSlice } from '../values/text-page'

export type ReaderSourceBlock = Pick<ReaderBlockSlice, 'blockText' | 'inlineStyles' | 'mediaRuns'> & {
  readonly format: ReaderParagraphFormat
}

/** What a block depends on beside itself. */
export type ReaderBlockSurroundings = Pick<ReaderTextMetrics, 'baseStyle' | 'width' | 'textScale' | 'textDirection'>

/** How the texts of a block that keeps its source edition's arrangement are set; measured and drawn from here. */
export class ReaderSourceSetting {
  readonly style: TextStyle
  /** The reader's own style, before the block changed it. */
  readonly baseStyle: TextStyle
  /**
   * Taken from the reader's style and not the block's, so insets and picture limits counted in em
   * don't depend on the block's own style.
   */
  readonly em: number
  readonly direction: TextDirection
  readonly align: TextAlign
  readonly width: number
  readonly textScale: number

  constructor(
    readonly block: ReaderSourceBlock,
    surroundings: ReaderBlockSurroundings,
    readonly layout: TextLayout,
  ) {
    const { format, inlineStyles } = block
    const { baseStyle, width, textScale, textDirection } = surroundings
    // Preformatted text keeps the reader's style except for the font family; the format's own
    // styling is left out.
    this.style =
      format.blockKind === 'preformatted'
        ? { ...baseStyle, fontFamily: 'monospace' }
        : readerParagraphBaseStyle(baseStyle, format, hasReaderReadings(inlineStyles))
    this.baseStyle = baseStyle
    this.em = readerEm(baseStyle, textScale)
    this.direction = readerParagraphDirection(format, textDirection)
    this.align = readerParagraphTextAlign(format, 'start')
    this.width = width
    this.textScale = textScale
  }

  /**
   * Null where the source gave no arrangement, so callers need a fallback for each value they
   * read.
   */
  get sourceLayout(): ReaderSourceLayout | null {
    return this.block.format.sourceLayout
  }

  /**
   * Insets can use up all the room, so the width is held at 1 or more.
   */
  paragraph(pieces: readonly TextPiece[], width: number, style: TextStyle = this.style): TextParagraph {
    const { direction, align, textScale } = this
    return { pieces, style, direction, align, width: Math.max(1, width), textScale }
  }

  /**
   * No pieces, or only empty strings, take no height and aren't measured. An inline box counts as
   * content, and so does a space.
   */
  heightOf(pieces: readonly TextPiece[], width: number, style?: TextStyle): number {
    if (pieces.every((piece) => !isInlineBox(piece) && piece.text === '')) return 0
    return measureText(this.layout, this.paragraph(pieces, width, style), ({ height }) => height)
  }

  /** A part of the block's text with the styles that the source gives it. */
  sourcePieces(start: number, end: number): readonly TextPiece[] {
    const { blockText, inlineStyles } = this.block
    // A span from 3 to 7 cuts the range 0 to 10 into 0–3, 3–7 and 7–10. The set merges boundaries
    // that spans share, so no empty piece arises between them; an empty range gives no pieces at
    // all.
    const cuts = new Set([start, end])
    for (const span of inlineStyles) {
      for (const offset of [span.startOffset, span.endOffset]) if (start < offset && offset < end) cuts.add(offset)
    }
    // Without a comparer, offsets would sort as strings, with 10 before 9.
    const offsets = [...cuts].sort((a, b) => a - b)
    // The first offset is sliced off, so the same index in the full list points at the start of
    // the piece that ends at this one.
    return offsets.slice(1).map((to, index) => this.run(blockText, inlineStyles, offsets[index]!, to))
  }

  /**
   * Expects a stretch that no span boundary divides, as sourcePieces cuts it; only then does one
   * style hold for the whole piece.
   */
  private run(text: string, inlineStyles: readonly ReaderInlineStyleSpan[], start: number, end: number): TextPiece {
    const run = text.slice(start, end)
    const spans = readerSpansCovering(inlineStyles, start, end)
    return { text: readerSourceDisplayText(run, spans), style: readerInlineMetricStyleFor(spans, this.style, run) }
  }
}
