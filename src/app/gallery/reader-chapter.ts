/*
 * Builds test material for the reader out of one chapter: a much longer copy of it, and marks to
 * lay over its text. The marks are computed from the paragraphs they are given, so for the long
 * copy they have to be made from that copy, whose indexes and chapter id differ.
 */
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import type { ReaderExplainRecord } from '../../api/reader/explain-record'
import type { ReaderExplainMark } from '../../reader/engine/values/explain-mark'
import type { ReaderHighlightMark } from '../../reader/engine/values/highlight-mark'
import { readerHighlightColors } from '../../reader/look/highlight-color'

/** A chapter repeated until it has 100,000 characters. */
export function longSample(chapter: ReaderChapterResponse): ReaderChapterResponse {
  // The sum is a divisor below, so the chapter needs some text.
  const length = chapter.paragraphs.reduce((sum, { body }) => sum + body.length, 0)
  // Rounds up: 30,000 characters give 4 rounds and 120,000 characters. Each round moves the
  // indexes by 1000, so paragraph 7 becomes 7, 1007, 2007 and 3007; they stay unique while the
  // chapter's own indexes span less than 1000.
  const paragraphs = Array.from({ length: Math.ceil(100_000 / length) }, (_, round) =>
    chapter.paragraphs.map((paragraph) => ({
      ...paragraph,
      paragraphIndex: paragraph.paragraphIndex + 1000 * round,
      paragraphId: `${paragraph.paragraphId}-${round}`,
    })),
  )
  return { ...chapter, chapterId: `${chapter.chapterId}-long`, paragraphs: paragraphs.flat() }
}

const colors = Object.keys(readerHighlightColors)

/** Marks such as a reader leaves behind, here and there on the longer paragraphs. */
export function sampleMarks({ chapterId, paragraphs }: ReaderChapterResponse) {
  // The positions counted below are those in this filtered list, not paragraph indexes.
  const long = paragraphs.filter(({ body, illustration }) => body.length > 60 && !illustration)
  // Fractions become whole offsets: 0.1 and 0.55 of 100 characters give 10 and 55. With more than
  // 60 characters the ranges used here can't come out empty.
  const range = (body: string, from: number, to: number) => ({
    start: Math.round(body.length * from),
    end: Math.round(body.length * to),
  })
  const highlights = long.flatMap(({ paragraphIndex, body }, index): ReaderHighlightMark[] => {
    if (index % 3 !== 1) return []
    // Positions 1, 4, 7, 10 and so on get a highlight; of these 7, 16, 25 cover the whole
    // paragraph, which is written as 0 to 0 with the flag set.
    const isWhole = index % 9 === 7
    const mark = { id: `h${index}`, paragraphIndex, colorKey: colors[index % 5]!, hasNote: index % 2 === 1 }
    return [{ ...mark, ...(isWhole ? { start: 0, end: 0 } : range(body, 0.1, 0.55)), wholeParagraph: isWhole }]
  })
  const explains = long.flatMap(({ paragraphIndex, body }, index): ReaderExplainMark[] => {
    // Positions 2, 5, 8 and so on, so no paragraph gets both kinds of mark.
    if (index % 3 !== 2) return []
    // Just this one field is filled in; the cast hides that the others are absent.
    const record = { mine: index % 2 === 0 } as ReaderExplainRecord
    return [{ chapterId, record, paragraphIndex, ...range(body, 0.3, 0.6) }]
  })
  return { highlights, explains }
}
