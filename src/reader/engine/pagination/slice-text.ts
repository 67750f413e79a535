import { sliceReaderInlineStyles } from '../typography/inline-style-list'
import { readerEm } from '../typography/paragraph-space'
import { ReaderDiscretionaryBreaks } from '../values/discretionary-breaks'
import type { ReaderIndentRun, ReaderTextSlice } from '../values/text-page'
import type { ReaderBrokenText, ReaderDisplayedText } from './text-setting'

/** The paragraph's text from one offset of its display text to another, as a page holds it. */
export function readerTextSlice(
  { paragraph, format, source, hasReadings, prefixLength }: ReaderDisplayedText,
  start: number,
  end: number,
  stretchesLastLine = false,
): ReaderTextSlice {
  const { breaks, text, styles, runs } = source
  const sourceOffset = (offset: number) =>
    Math.min(Math.max(0, ReaderDiscretionaryBreaks.sourceOffset(breaks, offset) - prefixLength), paragraph.body.length)
  return {
    kind: 'text',
    paragraphId: paragraph.paragraphId,
    paragraphIndex: paragraph.paragraphIndex,
    text: text.slice(start, end),
    start: sourceOffset(start),
    end: sourceOffset(end),
    isContinuation: start > 0,
    format,
    inlineStyles: sliceReaderInlineStyles(styles, { start, end, shift: 0 }),
    hasReadings,
    indentLength: start === 0 ? prefixLength : 0,
    stretchesLastLine,
    runs: runsIn(runs, start, end),
    breaks: ReaderDiscretionaryBreaks.slice(breaks, start, end),
    annotations: [],
    sourceLength: paragraph.body.length,
  }
}

const runsIn = (runs: readonly ReaderIndentRun[], start: number, end: number): readonly ReaderIndentRun[] =>
  runs
    .filter((run) => start <= run.start && run.start < end)
    .map((run) => ({ start: run.start - start, end: Math.min(run.end, end) - start, width: run.width }))

/**
 * A page break inside a justified paragraph makes an inner line the last of its slice, which would be left ragged. It is
 * spread like the others unless it is far too short.
 */
export function stretchesReaderLine(broken: ReaderBrokenText, start: number, end: number, lastLine: number): boolean {
  const { source, laidOut, setting } = broken
  const { align, style, textScale } = setting
  // Lines that end with a line feed would be spread as well.
  const isCut = end < source.text.length && !/[\r\n]/.test(source.text.slice(start, end + 1))
  if (align !== 'justify' || !isCut) return false
  return (setting.width ?? 0) - laidOut.lines[lastLine]!.width <= 2 * readerEm(style, textScale)
}
