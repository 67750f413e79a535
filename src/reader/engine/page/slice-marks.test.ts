import { expect, it } from 'vitest'
import { ReaderFootnote, ReaderInlineAnnotation, ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import type { ReaderExplainMark } from '../values/explain-mark'
import type { ReaderTextSlice } from '../values/text-page'
import { ByParagraph, type ReaderChapterMarks, readerSliceMarks } from './slice-marks'

/** The second page's part of a paragraph: characters 20 to 40 of 60, a soft hyphen before its fifth. */
const slice = {
  paragraphIndex: 7,
  start: 20,
  end: 40,
  sourceLength: 60,
  indentLength: 0,
  breaks: [4],
  inlineStyles: [{ startOffset: 8, endOffset: 10, kind: 'abbreviation', value: 'nota bene', rubyText: null }],
} as unknown as ReaderTextSlice

const range = (start: number, end: number, paragraph_index = 7) => ({
  paragraph_index,
  start_offset: start,
  end_offset: end,
})
const terms = [range(10, 22), range(24, 26), range(38, 50), range(40, 44), range(24, 26, 8)].map(ReaderTermMark)
const footnotes = [range(30, 31), range(35, 36), range(39, 61)].map(ReaderFootnote)
const detached = { ...ReaderInlineAnnotation(range(24, 30)), rangeDetached: true }
const explains = [range(24, 26), range(24, 27)].map(
  ({ start_offset: start, end_offset: end }) => ({ paragraphIndex: 7, start, end }) as ReaderExplainMark,
)
const chapter: ReaderChapterMarks = {
  terms: new ByParagraph(terms),
  footnotes: new ByParagraph(footnotes),
  explains: new ByParagraph(explains),
  annotations: new ByParagraph([detached]),
  highlights: new ByParagraph<never>([]),
}

it('cuts the marks of a chapter to a slice, and counts in its text as drawn', () => {
  const marks = readerSliceMarks(slice, chapter, [footnotes[0]!])
  expect(marks.map(({ kind, start, end }) => [kind, start, end])).toEqual([
    // The other explanation lies on exactly the words of a term.
    ['explain', 5, 8],
    // Of the others one shows behind the paragraph, one reaches beyond its end.
    ['footnote', 16, 17],
    ['term', 0, 2],
    ['term', 5, 7],
    ['term', 19, 21],
    ['meaning', 8, 10],
  ])
})
