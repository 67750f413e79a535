import type { ReaderChapterParagraph } from '../../api/reader/chapter/chapter-paragraph'
import type { ReaderHighlight, ReaderHighlightAnchorStatus } from '../../api/reader/highlight'

// Where the words of a highlight stand in the present text of their paragraph. Offsets count UTF-16 units, snippets of
// what stands around the words count characters.

type Paragraph = Pick<ReaderChapterParagraph, 'paragraphId' | 'paragraphIndex' | 'body' | 'contentHash'>

export interface ReaderHighlightPlacement {
  readonly status: Exclude<ReaderHighlightAnchorStatus, 'pending'>
  readonly start: number
  readonly end: number
}

const orphaned: ReaderHighlightPlacement = { status: 'orphaned', start: 0, end: 0 }
const snippetLength = 32
/** How much of a snippet tells one place from another where both were changed a little. */
const nearLength = 8

/** The last characters before an offset. */
export const readerHighlightPrefix = (text: string, offset: number): string =>
  tailOf(text.slice(0, Math.max(offset, 0)))

/** The first characters from an offset on. */
export const readerHighlightSuffix = (text: string, offset: number): string => headOf(text.slice(Math.max(offset, 0)))

// A character takes one or two units: there is no need to take a long text apart.
const headOf = (text: string, length = snippetLength) => [...text.slice(0, length * 2)].slice(0, length).join('')
const tailOf = (text: string, length = snippetLength) => {
  const characters = [...text.slice(-length * 2 - 1)]
  return characters.slice(-length).join('')
}

export function placeReaderHighlight(
  highlight: ReaderHighlight,
  paragraph: Paragraph | null,
): ReaderHighlightPlacement {
  if (!paragraph) return orphaned
  const { body } = paragraph
  const { selectedText: quote, selectionStartOffset: start, selectionEndOffset: end } = highlight
  const stored = storedPlace(highlight, body)
  if (stored && (isUnchanged(highlight, paragraph) || quote === '' || body.slice(start, end) === quote)) return stored
  const found = occurrences(body, quote)
  const offset = found.length > 1 ? onlyOne(found.filter((at) => fitsWhollyAt(at, highlight, body))) : found[0]
  return offset === undefined ? orphaned : { status: 'relocated', start: offset, end: offset + quote.length }
}

/** For a highlight whose text the server has just changed: more of what stood around it may have changed, too. */
export function placePendingReaderHighlight(
  highlight: ReaderHighlight,
  paragraph: Paragraph | null,
): ReaderHighlightPlacement {
  if (!paragraph) return orphaned
  const { body } = paragraph
  const { selectedText: quote, textPrefix, textSuffix } = highlight
  const stored = storedPlace(highlight, body)
  if (stored && isUnchanged(highlight, paragraph)) return stored
  const found = occurrences(body, quote)
  const around = { tail: tailOf(textPrefix, nearLength), head: headOf(textSuffix, nearLength) }
  const near = found.filter((at) => fitsNearlyAt(at, quote, around, body))
  const offset =
    near.length > 0
      ? near.length === 1
        ? near[0]
        : onlyOne(near.filter((at) => fitsWhollyAt(at, highlight, body)))
      : isTelling(quote, around)
        ? onlyOne(found)
        : undefined
  if (offset === undefined) return orphaned
  const end = offset + quote.length
  const isThere = offset === highlight.selectionStartOffset && end === highlight.selectionEndOffset
  return { status: isThere ? 'active' : 'relocated', start: offset, end }
}

function storedPlace(highlight: ReaderHighlight, body: string): ReaderHighlightPlacement | null {
  const { selectionStartOffset: start, selectionEndOffset: end } = highlight
  return start >= 0 && start < end && end <= body.length ? { status: 'active', start, end } : null
}

const isUnchanged = ({ paragraphContentHash }: ReaderHighlight, { contentHash }: Paragraph) =>
  paragraphContentHash !== null && paragraphContentHash === contentHash

function occurrences(body: string, quote: string): readonly number[] {
  const found: number[] = []
  if (quote === '') return found
  for (let at = body.indexOf(quote); at >= 0; at = body.indexOf(quote, at + 1)) found.push(at)
  return found
}

const onlyOne = (found: readonly number[]) => (found.length === 1 ? found[0] : undefined)

const fitsWhollyAt = (at: number, { selectedText, textPrefix, textSuffix }: ReaderHighlight, body: string) =>
  body.slice(0, at).endsWith(textPrefix) && body.startsWith(textSuffix, at + selectedText.length)

interface Around {
  readonly tail: string
  readonly head: string
}

function fitsNearlyAt(at: number, quote: string, { tail, head }: Around, body: string): boolean {
  const before = body.slice(0, at).endsWith(tail) ? [...tail].length : 0
  const behind = body.startsWith(head, at + quote.length) ? [...head].length : 0
  return before + behind >= 4
}

/** A few letters say nothing by themselves, where it is known what stood around them. */
const isTelling = (quote: string, { tail, head }: Around) => [...quote].length > 3 || tail + head === ''

interface Span {
  readonly paragraphIndex: number
  readonly start: number
  readonly end: number
}

/** The part of a selection that lies in one paragraph, with what finds it again in a changed text. */
export interface ReaderHighlightSegment {
  readonly paragraphId: string
  readonly paragraphIndex: number
  readonly start: number
  readonly end: number
  readonly text: string
  readonly textPrefix: string
  readonly textSuffix: string
  readonly paragraphContentHash: string | null
}

const blank = /[ \t\n\r\u00a0\u3000]/

/** One for each paragraph of a selection, in reading order, without the blanks at its ends. */
export function readerHighlightSegments(
  paragraphs: readonly Paragraph[],
  spans: readonly Span[],
): readonly ReaderHighlightSegment[] {
  return paragraphs.flatMap((paragraph) => {
    const { paragraphId, paragraphIndex, body, contentHash } = paragraph
    const own = spans.filter((span) => span.paragraphIndex === paragraphIndex && span.start < span.end)
    if (own.length === 0) return []
    let start = Math.max(0, Math.min(...own.map((span) => span.start)))
    let end = Math.min(body.length, Math.max(...own.map((span) => span.end)))
    while (start < end && blank.test(body.charAt(start))) start++
    while (start < end && blank.test(body.charAt(end - 1))) end--
    if (start >= end) return []
    return [
      {
        paragraphId,
        paragraphIndex,
        start,
        end,
        text: body.slice(start, end),
        textPrefix: readerHighlightPrefix(body, start),
        textSuffix: readerHighlightSuffix(body, end),
        paragraphContentHash: contentHash,
      },
    ]
  })
}
