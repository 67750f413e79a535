import type { TextDirection, TextStyle } from '../../look/text-style'
import type { TextLayout } from '../layout/text-layout'
import type { TextPiece } from '../layout/text-paragraph'
import { readerInlineMetricStyleFor } from '../typography/inline-metric-style'
import { keepReaderWarichuTogether, readerSpansCovering } from '../typography/inline-style-list'
import { readerReadingRoom } from '../typography/readings'
import { readerRunPieces } from '../typography/run-pieces'
import type { ReaderSourceText } from './source-text'

interface Surroundings {
  readonly paragraphStyle: TextStyle
  /** Of the call marks of footnotes. */
  readonly markerStyle: TextStyle
  readonly direction: TextDirection
  readonly textScale: number
  readonly width: number
  readonly layout: TextLayout
}

/** Signs of Lao, Thai and Khmer that repeat the word before them, which browsers part from it. */
const repetition = / ?[ໆๆៗ]/g

/** What stands in a paragraph's lines. Only what moves a line counts here; marks are painted over it later. */
export function readerTextPieces(source: ReaderSourceText, surroundings: Surroundings): readonly TextPiece[] {
  const { text, styles, markers, runs } = source
  const { paragraphStyle } = surroundings
  const cuts = new Set([0, text.length])
  for (const { start } of runs) cuts.add(start).add(start + 1)
  for (const { start, end } of markers) cuts.add(start).add(end)
  for (const { startOffset, endOffset } of styles) cuts.add(startOffset).add(endOffset)
  for (const { 0: sign, index } of text.matchAll(repetition)) cuts.add(index).add(index + sign.length)
  keepReaderWarichuTogether(cuts, styles)

  const room = readerReadingRoom(text, styles, surroundings)
  const indents = new Map(runs.map(({ start, width }) => [start, width]))
  const offsets = [...cuts].sort((a, b) => a - b)
  return offsets.slice(1).flatMap((end, index): readonly TextPiece[] => {
    const start = offsets[index]!
    const indent = indents.get(start)
    // A note of two lines may cover the beginning of a line: then it stands there instead.
    if (indent !== undefined && end === start + 1) return [{ width: indent, height: 0, align: 'bottom' }]
    const run = text.slice(start, end)
    const spans = readerSpansCovering(styles, start, end)
    const isMarker = markers.some((marker) => marker.start <= start && marker.end >= end)
    const isTied = isMarker || run.search(repetition) === 0
    if (spans.length === 0 && !isMarker) return [isTied ? { text: run, isTied } : { text: run }]
    const style = withoutUsualLocale(readerInlineMetricStyleFor(spans, paragraphStyle, run), paragraphStyle)
    const runStyle = isMarker ? { ...surroundings.markerStyle, ...style } : style
    const pieces = readerRunPieces(run, spans, { ...surroundings, runStyle })
    const before = room?.before.get(start)
    const after = room?.after.get(end)
    if (!isTied && before === undefined && after === undefined) return pieces
    return pieces.map((piece) => ({ ...piece, isTied, before, after }))
  })
}

/** Most chapters name their own language over every paragraph, which needs no element of its own. */
function withoutUsualLocale(style: TextStyle | null, paragraphStyle: TextStyle): TextStyle | null {
  if (!style || style.locale !== paragraphStyle.locale) return style
  const { locale: _, ...rest } = style
  return Object.keys(rest).length > 0 ? rest : null
}
