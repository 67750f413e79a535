/*
 * Makes a slice into a paragraph that can be laid out alone. Its text goes to `setReaderText`
 * together with the footnote marks and what stands behind the paragraph. Mentions are held back
 * until the pieces exist; `colored` then splits the pieces at the edges of these ranges and
 * colours the parts inside.
 */
import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { browserTextLayout } from '../layout/browser-text-layout'
import { isInlineBox, pieceLength, type TextParagraph, type TextPiece } from '../layout/text-paragraph'
import { setReaderText } from '../pagination/text-setting'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import type { ReaderTextSlice } from '../values/text-page'
import type { DisplayRange, ReaderSliceMark } from './slice-marks'

interface Behind {
  readonly footnotes: readonly ReaderFootnote[]
  readonly commentCount: number
}

/** The slice as a paragraph of its own, whose lines break where those of the whole paragraph were measured to. */
export function readerSliceParagraph(
  slice: ReaderTextSlice,
  spec: ReaderTextLayoutSpec,
  marks: readonly ReaderSliceMark[],
  behind: Behind,
): TextParagraph {
  const { text, breaks, runs, inlineStyles: styles, stretchesLastLine } = slice
  const markers = marks.filter(({ kind }) => kind === 'footnote')
  const source = { text, breaks, styles, runs, markers }
  const setting = setReaderText({ ...slice, ...behind, source }, spec, browserTextLayout)
  const mentions = marks.filter(({ kind }) => kind === 'mention')
  return { ...setting, pieces: colored(setting.pieces, mentions), stretchesLastLine }
}

/** Gives words with a note behind them the colour of notes; where lines break doesn't depend on it. */
function colored(pieces: readonly TextPiece[], ranges: readonly DisplayRange[]): readonly TextPiece[] {
  if (ranges.length === 0) return pieces
  let end = 0
  return pieces.flatMap((piece) => {
    const start = end
    // Boxes are counted too, before they are passed on whole, or the offsets of all later pieces
    // would be wrong.
    end += pieceLength(piece)
    if (isInlineBox(piece)) return [piece]
    // A piece over 0-10 with a mention on 3-6 is cut at 0, 3, 6 and 10, and only its middle part
    // is coloured. Edges that fall on the piece's own ends add no cut, so no part is empty because
    // of them.
    const inside = ranges.flatMap((range) => [range.start, range.end]).filter((cut) => start < cut && cut < end)
    const cuts = [...new Set([start, ...inside, end])].sort((a, b) => a - b)
    return cuts.slice(1).map((to, index): TextPiece => {
      const from = cuts[index]!
      const text = piece.text.slice(from - start, to - start)
      const isMarked = ranges.some((range) => range.start <= from && to <= range.end)
      // Words that already have a colour keep it.
      const hasColor = piece.style?.color !== undefined
      const style = isMarked && !hasColor ? { ...piece.style, color: 'var(--reader-note-mark)' } : piece.style
      // Only the first part keeps `before` and only the last keeps `after`; otherwise each cut
      // would repeat them and change the widths.
      const before = from === start ? piece.before : 0
      return { ...piece, text, style, before, after: to === end ? piece.after : 0 }
    })
  })
}
