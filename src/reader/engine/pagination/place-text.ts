import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import { readerSourceLineHeight } from '../typography/paragraph-space'
import { isReaderTextBold, readerAnnouncesNext } from '../typography/paragraph-style'
import type { ReaderTextMetrics } from '../values/text-metrics'
import { readerCardPlaces } from './card-lines'
import type { ReaderMeasuredCard } from './measured-paragraphs'
import type { ReaderPageBreaks, ReaderPageBuilder } from './page-builder'
import { placeReaderCards } from './place-cards'
import { nextSliceStart } from './slice-start'
import { readerTextSlice, stretchesReaderLine } from './slice-text'
import type { ReaderBrokenText } from './text-setting'

/** Lines of a paragraph that a page holds at least: one alone is easily overlooked. */
const leastLines = 2

/** What takes no more of a chapter's last page looks lost there, and under the bars it can't be seen. */
export const readerLostHeight = ({ pageHeight }: ReaderTextMetrics): number => pageHeight / 6

/** The gap between a paragraph and its cards. */
const cardGap = 8

/** Lines of a paragraph up to one that cards follow, or up to its end. */
interface LineGroup {
  readonly lineEnd: number
  readonly isParagraphEnd: boolean
  readonly cards: readonly ReaderMeasuredCard[]
}

interface Surroundings {
  readonly following: ReaderChapterParagraph | undefined
  readonly cards: readonly ReaderMeasuredCard[]
  /** What must stay free below the paragraph's end, where the chapter ends with it or soon after. */
  readonly endReserve: number
  readonly metrics: ReaderTextMetrics
}

/** Puts a paragraph's lines on the page, and on as many more as they need, with its cards between them. */
export function* placeReaderText(
  page: ReaderPageBuilder,
  text: ReaderBrokenText,
  { following, cards, endReserve, metrics }: Surroundings,
): ReaderPageBreaks {
  const { paragraph, format, source, footnotes, laidOut } = text
  const { paragraphId, paragraphIndex, commentCount } = paragraph
  const hasTrailing = footnotes.length > 0 || commentCount > 0
  const { lines } = laidOut
  const { length } = source.text
  // A single line in bold, such as a diary's date; where more follow, the text itself is bold.
  const isBoldLine = lines.length === 1 && isReaderTextBold(paragraph) && !(following && isReaderTextBold(following))
  const isHeading = isBoldLine || readerAnnouncesNext(format)
  const sourceLine = readerSourceLineHeight(metrics.baseStyle, metrics.textScale)
  const spaceBefore = sourceLine * (format?.sourceLayout?.spaceBefore ?? 0)
  const spaceAfter = sourceLine * (format?.sourceLayout?.spaceAfter ?? 0)
  const heightOf = (from: number, to: number) => lines.slice(from, to).reduce((sum, { height }) => sum + height, 0)
  // White space alone is nothing to go on with.
  const textEnd = (line: number) => {
    const end = laidOut.lineEnd(line)
    return nextSliceStart(source.text, end) < length ? end : length
  }
  /** How many lines have words: badges behind the last ones may have been pushed into lines of their own. */
  const countTextLines = () => {
    let count = lines.length
    while (hasTrailing && count > 1 && textEnd(count - 2) === length) count--
    return count
  }
  const leastBehind =
    endReserve > 0 ? Math.max(leastLines, Math.floor(readerLostHeight(metrics) / sourceLine)) : leastLines
  const endsWithHyphen = (line: number) => source.text[laidOut.lineEnd(line) - 1] === '\u00ad'

  /**
   * How many lines from `line` on a page ends with that has room for so many: some of a paragraph at least stand on either
   * side, and rather one less than a hyphen at the end. 0: all of them go to the next page.
   */
  function linesBeforeCut(line: number, most: number): number {
    const count = Math.min(most, countTextLines() - leastBehind - line)
    const least = line === 0 ? leastLines : 1
    if (count < least) return 0
    return count > least && endsWithHyphen(line + count - 1) && !endsWithHyphen(line + count - 2) ? count - 1 : count
  }

  /** How many lines from `line` on stand on this page. */
  function countFor(line: number, room: number, group: LineGroup): number {
    let count = 0
    for (let height = 0; line + count < group.lineEnd; count++) {
      height += lines[line + count]!.height
      if (height > room) break
    }
    const cardsHeight = group.cards.reduce((sum, { height }) => sum + cardGap + height, 0)
    const below = spaceAfter + (endReserve > 0 ? cardsHeight + endReserve : 0)
    const isWhole = line + count === group.lineEnd
    if (isWhole && (!group.isParagraphEnd || heightOf(line, lines.length) + below <= room)) return count
    const wanted = linesBeforeCut(line, count)
    if (wanted > 0 || page.hasContent) return wanted
    // With nothing above it, the paragraph begins here in any case.
    return Math.min(count, countTextLines() - 1 - line) || (page.isEmpty ? count : 0)
  }

  let line = 0
  let start = 0
  for (const group of groupsOf(text, cards)) {
    while (line < group.lineEnd) {
      const before = start === 0 ? spaceBefore : 0
      const count = countFor(line, page.roomFor(paragraphIndex, format) - before, group)
      const isCutHeading = line + count < group.lineEnd && isHeading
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
      page.add(readerTextSlice(text, start, end, stretchesReaderLine(text, start, end, next - 1)), height, isHeading)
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
