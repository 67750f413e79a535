import type { ReaderFootnote } from '../../../api/reader/chapter/footnote'
import { browserTextLayout } from '../layout/browser-text-layout'
import { isInlineBox, pieceLength, type TextParagraph, type TextPiece } from '../layout/text-paragraph'
import { measureReaderCommentBubble } from '../pagination/comment-bubble'
import { measureReaderFootnoteBadges, readerFootnoteMarkerStyle } from '../pagination/footnote-badge'
import { readerTextPieces } from '../pagination/text-pieces'
import { readerClampedSourceInset, readerParagraphStartInset } from '../typography/paragraph-space'
import {
  readerParagraphBaseStyle,
  readerParagraphDirection,
  readerParagraphTextAlign,
  withReaderReadings,
} from '../typography/paragraph-style'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import type { ReaderTextSlice } from '../values/text-page'
import type { DisplayRange, ReaderSliceMark } from './slice-marks'

/** How far the slice's lines stand in from the column's start. */
export const readerSliceInset = ({ format }: ReaderTextSlice, { style, textScale, width }: ReaderTextLayoutSpec) =>
  readerClampedSourceInset(readerParagraphStartInset(format, style, textScale, browserTextLayout), width)

interface Behind {
  readonly footnotes: readonly ReaderFootnote[]
  /** 0 without a bubble. */
  readonly commentCount: number
}

/** The slice as a paragraph of its own, whose lines break where those of the whole paragraph were measured to. */
export function readerSliceParagraph(
  slice: ReaderTextSlice,
  spec: ReaderTextLayoutSpec,
  marks: readonly ReaderSliceMark[],
  { footnotes, commentCount }: Behind,
): TextParagraph {
  const { text, breaks, format, inlineStyles, runs, stretchesLastLine, hasReadings } = slice
  const { textScale, textDirection } = spec
  const layout = browserTextLayout
  const width = Math.max(1, spec.width - readerSliceInset(slice, spec))
  const ownStyle = readerParagraphBaseStyle(spec.style, format, inlineStyles)
  // The readings themselves may all be on another page.
  const style = hasReadings ? withReaderReadings(ownStyle) : ownStyle
  const direction = readerParagraphDirection(format, textDirection)
  const markerStyle = readerFootnoteMarkerStyle(spec.style, 'var(--reader-note-mark)', textScale)
  const markers = marks.filter(({ kind }) => kind === 'footnote')
  const pieces = readerTextPieces(
    { text, breaks, styles: inlineStyles, runs, markers },
    { paragraphStyle: style, markerStyle, direction, textScale, width, layout },
  )
  const trailing = [
    ...measureReaderFootnoteBadges(footnotes, spec.style, textDirection, textScale, layout),
    ...(commentCount > 0 ? [measureReaderCommentBubble(commentCount, textDirection, textScale, layout)] : []),
  ]
  const mentions = marks.filter(({ kind }) => kind === 'mention')
  return {
    pieces: [...colored(pieces, mentions), ...trailing],
    style,
    direction,
    align: readerParagraphTextAlign(format, spec.textAlign),
    width,
    textScale,
    stretchesLastLine,
  }
}

/** Gives words with a note behind them the colour of notes; where lines break doesn't depend on it. */
function colored(pieces: readonly TextPiece[], ranges: readonly DisplayRange[]): readonly TextPiece[] {
  if (ranges.length === 0) return pieces
  let end = 0
  return pieces.flatMap((piece) => {
    const start = end
    end += pieceLength(piece)
    if (isInlineBox(piece)) return [piece]
    const inside = ranges.flatMap((range) => [range.start, range.end]).filter((cut) => start < cut && cut < end)
    const cuts = [...new Set([start, ...inside, end])].sort((a, b) => a - b)
    return cuts.slice(1).map((to, index): TextPiece => {
      const from = cuts[index]!
      const text = piece.text.slice(from - start, to - start)
      const isMarked = ranges.some((range) => range.start <= from && to <= range.end)
      const hasColor = piece.style?.color !== undefined
      const style = isMarked && !hasColor ? { ...piece.style, color: 'var(--reader-note-mark)' } : piece.style
      return { ...piece, text, style }
    })
  })
}
