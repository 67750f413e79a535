import { ReaderDiscretionaryBreaks } from '../values/discretionary-breaks'
import { ReaderTextSlice } from '../values/text-page'
import type { SelectedWords } from './selected-piece'
import type { ReaderSelectionSpan, ReaderTextSelection } from './text-selection'

/** The selection in terms of the chapter; null when none of it is a paragraph's running text. */
export function readerTextSelectionOf(pieces: readonly SelectedWords[]): ReaderTextSelection | null {
  const chapters = new Map<string, ReaderSelectionSpan[]>()
  for (const piece of pieces) {
    const span = readerSelectionSpan(piece)
    if (span) chapters.set(piece.chapterId, [...(chapters.get(piece.chapterId) ?? []), span])
  }
  // The end of one chapter and the start of the next may be seen together. What is done is done to one of them.
  const [largest] = [...chapters].sort(([, a], [, b]) => b.length - a.length)
  return largest ? { chapterId: largest[0], spans: largest[1] } : null
}

/** The part of a paragraph's body that is selected; null for mere indentation, and for what isn't running text. */
export function readerSelectionSpan({ slice, start, end }: SelectedWords): ReaderSelectionSpan | null {
  if (!slice) return null
  const from = ReaderTextSlice.sourceOffset(slice, start)
  const to = ReaderTextSlice.sourceOffset(slice, end)
  return from < to ? { paragraphIndex: slice.paragraphIndex, start: from, end: to } : null
}

/** The selected words as the author wrote them, to be pasted anywhere. */
export function readerSelectedText(pieces: readonly SelectedWords[]): string {
  let text = ''
  let previous: SelectedWords | null = null
  for (const piece of pieces) {
    const { slice, content, start, end } = piece
    const words = slice ? wordsOf(slice, readerSelectionSpan(piece)) : seen(content.slice(start, end))
    if (words === '') continue
    if (previous) text += between(previous, piece)
    text += words
    previous = piece
  }
  return text
}

/** Drops indents, soft hyphens, and what holds an empty line open. */
const seen = (text: string) => text.replace(/[\ufffc\u2060\u00ad\u200b]/g, '')

function between(previous: SelectedWords, next: SelectedWords): string {
  // A page may end in the middle of a paragraph.
  const [slice, sliceBefore] = [next.slice, previous.slice]
  if (slice && slice.paragraphIndex === sliceBefore?.paragraphIndex && slice.start === sliceBefore.end) return ''
  // Parts of a block may be lines of their own, or stand beside a picture and below it.
  const { blockText } = next
  const end = blockText && blockText === previous.blockText ? endIn(blockText, previous) : null
  const start = end === null ? -1 : blockText!.indexOf(seen(next.content), end)
  return start < 0 ? '\n' : blockText!.slice(end!, start)
}

function endIn(blockText: string, { content }: SelectedWords): number | null {
  const words = seen(content)
  const start = blockText.indexOf(words)
  return start < 0 ? null : start + words.length
}

function wordsOf(slice: ReaderTextSlice, span: ReaderSelectionSpan | null): string {
  if (!span) return ''
  const { runs, breaks, text } = slice
  const end = ReaderTextSlice.displayOffset(slice, span.end)
  let cursor = ReaderTextSlice.displayOffset(slice, span.start)
  let words = ''
  for (const run of runs) {
    if (run.end <= cursor || run.start >= end) continue
    if (cursor < run.start) words += ReaderDiscretionaryBreaks.sourceText(breaks, text, cursor, run.start)
    cursor = Math.min(run.end, end)
  }
  return words + ReaderDiscretionaryBreaks.sourceText(breaks, text, cursor, end)
}
