import { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import { readerSourceLineHeight } from '../typography/paragraph-space'
import type { ReaderTextMetrics } from '../values/text-metrics'
import { readerCardPlaces } from './card-lines'
import type { ReaderMeasuredCard } from './measured-paragraphs'
import type { ReaderPageBreaks, ReaderPageBuilder } from './page-builder'
import { placeReaderCards } from './place-cards'
import { nextSliceStart } from './slice-start'
import { readerTextSlice, stretchesReaderLine } from './slice-text'
import type { ReaderBrokenText } from './text-setting'

/** The gap between a paragraph and its cards. */
const cardGap = 8

/** Lines of a paragraph up to one that cards follow, or up to its end. */
interface LineGroup {
  readonly lineEnd: number
  readonly isParagraphEnd: boolean
  readonly cards: readonly ReaderMeasuredCard[]
}

interface Surroundings {
  readonly cards: readonly ReaderMeasuredCard[]
  /** What must stay free below the paragraph's end. */
  readonly endReserve: number
  readonly metrics: ReaderTextMetrics
}

/** Puts a paragraph's lines on the page, and on as many more as they need, with its cards between them. */
export function* placeReaderText(
  page: ReaderPageBuilder,
  text: ReaderBrokenText,
  { cards, endReserve, metrics }: Surroundings,
): ReaderPageBreaks {
  const { paragraph, format, source, footnotes, laidOut } = text
  const { paragraphId, paragraphIndex, commentCount } = paragraph
  const hasTrailing = footnotes.length > 0 || commentCount > 0
  const { lines } = laidOut
  const { length } = source.text
  const sourceLine = readerSourceLineHeight(metrics.baseStyle, metrics.textScale)
  const spaceBefore = sourceLine * (format?.sourceLayout?.spaceBefore ?? 0)
  const spaceAfter = sourceLine * (format?.sourceLayout?.spaceAfter ?? 0)
  const heightOf = (from: number, to: number) => lines.slice(from, to).reduce((sum, { height }) => sum + height, 0)
  // White space alone is nothing to go on with.
  const textEnd = (line: number) => {
    const end = laidOut.lineEnd(line)
    return nextSliceStart(source.text, end) < length ? end : length
  }
  const endsText = (line: number) => textEnd(line) === length

  /** How many lines from `line` on stand on this page. */
  function countFor(line: number, room: number, group: LineGroup): number {
    let count = 0
    for (let height = 0; line + count < group.lineEnd; count++) {
      height += lines[line + count]!.height
      if (height > room) break
    }
    if (!group.isParagraphEnd) return count
    const isWhole = line + count === lines.length
    if (isWhole && spaceAfter > 0 && heightOf(line, lines.length) + spaceAfter > room && (count > 1 || !page.isEmpty)) {
      count--
    }
    // The last words stay with the badges that were pushed into lines of their own.
    if (hasTrailing && line + count < lines.length) {
      while (count > 0 && endsText(line + count - 1)) count--
    }
    if (endReserve === 0 || line + count < lines.length) return count
    const cardsHeight = group.cards.reduce((sum, { height }) => sum + cardGap + height, 0)
    if (heightOf(line, line + count) + cardsHeight + endReserve <= room) return count
    let back = 1
    while (hasTrailing && back < lines.length && endsText(lines.length - back - 1)) back++
    if (count > back) return count - back
    return page.isEmpty ? count : 0
  }

  let line = 0
  let start = 0
  for (const group of groupsOf(text, cards)) {
    while (line < group.lineEnd) {
      const before = start === 0 ? spaceBefore : 0
      const count = countFor(line, page.roomFor(paragraphIndex, format) - before, group)
      const isCutHeading = line + count < group.lineEnd && ReaderParagraphFormat.isSubhead(format)
      if ((count === 0 || isCutHeading) && !page.isEmpty) {
        page.commit()
        yield 'page'
        continue
      }
      // At the top of a page a line is placed even when it doesn't fit.
      const next = line + Math.max(count, 1)
      const isLastLine = group.isParagraphEnd && next >= lines.length
      const end = isLastLine ? length : Math.min(Math.max(textEnd(next - 1), start + 1), length)
      // Badges are never parted from the text: the lines behind its end come along.
      const height = before + (end === length ? heightOf(line, lines.length) + spaceAfter : heightOf(line, next))
      page.add(readerTextSlice(text, start, end, stretchesReaderLine(text, start, end, next - 1)), height)
      line = next
      start = nextSliceStart(source.text, end)
      if (end === length) {
        page.addFootnotes(footnotes)
        if (commentCount > 0) page.addCommentBadge({ paragraphId, paragraphIndex, commentCount })
        break
      }
      if (line < group.lineEnd) {
        page.commit()
        yield 'page'
      }
    }
    yield* placeReaderCards(page, paragraphIndex, group.cards)
  }
}

function groupsOf(text: ReaderBrokenText, cards: readonly ReaderMeasuredCard[]): readonly LineGroup[] {
  const { byLine, rest } = readerCardPlaces(cards, ({ note }) => note, text)
  return [
    ...Array.from(byLine, ([line, after]) => ({ lineEnd: line + 1, isParagraphEnd: false, cards: after })),
    { lineEnd: text.laidOut.lines.length, isParagraphEnd: true, cards: rest },
  ]
}
