import { sliceReaderInlineStyles } from '../typography/inline-style-list'
import { readerEm } from '../typography/paragraph-space'
import { ReaderDiscretionaryBreaks } from '../values/discretionary-breaks'
import type { ReaderIndentRun, ReaderTextSlice } from '../values/text-page'
import { graphemesOf } from './graphemes'
import { afterLineFeed, isLineFeed } from './slice-start'
import type { ReaderBrokenText, ReaderDisplayedText } from './text-setting'

/** The paragraph's text from one offset of its display text to another, as a page holds it. */
export function readerTextSlice(
  { paragraph, format, source, prefixLength }: ReaderDisplayedText,
  start: number,
  end: number,
  tail: ReaderTail = noTail,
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
    indentLength: start === 0 ? prefixLength : 0,
    ...tail,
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

type ReaderTail = Pick<ReaderTextSlice, 'tailStart' | 'tailSpacing'>
const noTail: ReaderTail = { tailStart: null, tailSpacing: 0 }

/**
 * A page break inside a justified paragraph makes an inner line the last of its slice, which would be left ragged. This
 * tells what spreads it to the full width; a line that is far too short stays ragged.
 */
export function readerTail(broken: ReaderBrokenText, start: number, end: number, lastLine: number): ReaderTail {
  const { source, align, width, style, laidOut, toLayOut } = broken
  const { text, runs } = source
  if (align !== 'justify' || end >= text.length || isLineFeed(text[end])) return noTail
  const lineStart = lastLine === 0 ? 0 : Math.max(start, afterLineFeed(text, laidOut.lineEnd(lastLine - 1)))
  const leadEnd = runs.find((run) => run.start === lineStart)?.end ?? lineStart
  const count = graphemesOf(text.slice(leadEnd, end).trimEnd()).length
  const missing = width - laidOut.lines[lastLine]!.width - 0.5
  if (count <= 1 || missing <= 0 || missing > 2 * readerEm(style, toLayOut.textScale)) return noTail
  return { tailStart: leadEnd - start, tailSpacing: missing / count }
}
