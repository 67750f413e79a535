/*
 * Checks how selected pieces of laid-out text become offsets in the chapter and text to copy. Most
 * pieces come from the real paginator with fixed letter widths, so that page breaks are
 * predictable; read then puts both results side by side.
 */
import { beforeAll, expect, it } from 'vitest'
import { ReaderReadingOptions } from '../../look/reading-options'
import { fixedAdvanceLayout } from '../layout/fixed-advance-layout'
import { ReaderPaginator } from '../pagination/reader-paginator'
import { testChapter, testMetrics } from '../pagination/test-chapter'
import { loadReaderHyphenation } from '../typography/hyphenation'
import type { ReaderTextSlice } from '../values/text-page'
import type { SelectedWords } from './selected-piece'
import { readerSelectedText, readerTextSelectionOf } from './selection-spans'
import { ReaderTextSelection } from './text-selection'

const inSpanish = { start_offset: 0, end_offset: 14, kind: 'language', value: 'es' }
const spanish = { body: 'La universidad', inline_styles: [inSpanish] }
// The hyphenation must be loaded before any layout, or the Spanish word would not get its hyphens.
beforeAll(() => loadReaderHyphenation(testChapter([spanish]).paragraphs))

/** The lines of a small chapter, whose pages hold five lines of ten ideographs, selected as a whole. */
function slicesOf(...paragraphs: Parameters<typeof testChapter>[0]): readonly SelectedWords[] {
  const metrics = testMetrics({ readingOptions: { ...ReaderReadingOptions.defaults, firstLineIndent: true } })
  // Each piece is one paragraph's part on one page, with offsets that count in the displayed text,
  // indent included.
  return ReaderPaginator.layout(testChapter(paragraphs), metrics, fixedAdvanceLayout)
    .flatMap((page) => page.paragraphs as readonly ReaderTextSlice[])
    .map((slice) => ({ chapterId: 'c1', slice, content: slice.text, start: 0, end: slice.text.length }))
}

const read = (pieces: readonly SelectedWords[]) => ({
  spans: readerTextSelectionOf(pieces)?.spans.map(({ paragraphIndex, start, end }) => [paragraphIndex, start, end]),
  text: readerSelectedText(pieces),
})

it('counts in the paragraphs as their author wrote them, without indents', () => {
  const [first, second] = slicesOf('江水每年都要换一次颜色。', '  没有人见过。')
  const whole = [first!, second!]
  // The second span includes the paragraph's own two leading blanks, which the copied text drops.
  expect(read(whole)).toEqual({
    spans: [
      [0, 0, 12],
      [1, 0, 8],
    ],
    text: '江水每年都要换一次颜色。\n没有人见过。',
  })
  // The indent takes two places, so 6 on the page is 4 in the source, and 7 is 5.
  const middle = [
    { ...first!, start: 6 },
    { ...second!, end: 7 },
  ]
  expect(read(middle)).toEqual({
    spans: [
      [0, 4, 12],
      [1, 0, 5],
    ],
    text: '都要换一次颜色。\n没有人',
  })
  // Only the indent is selected: both ends map to 0, which gives no span.
  expect(read([{ ...first!, end: 2 }])).toEqual({ spans: undefined, text: '' })
})

it('leaves out the hyphens that the page put in', () => {
  const [line] = slicesOf(spanish)
  // Found in the displayed text, yet the span must begin at 6, the length of "La uni".
  const start = line!.content.indexOf('ver')
  expect(read([{ ...line!, start }])).toEqual({ spans: [[0, 6, 14]], text: 'versidad' })
})

it('joins what a page break cut', () => {
  // A page holds at most 50 of them, so the paragraph is cut.
  const pieces = slicesOf('字'.repeat(60))
  expect(pieces.length).toBeGreaterThan(1)
  expect(read(pieces).text).toBe('字'.repeat(60))
  expect(ReaderTextSelection.singleParagraphIndex(readerTextSelectionOf(pieces)!)).toBe(0)
})

it('keeps to one chapter: the one with more paragraphs, or the first', () => {
  const [one, two, three] = slicesOf('一', '二', '三')
  const next = { chapterId: 'c2' }
  expect(readerTextSelectionOf([one!, { ...two!, ...next }, { ...three!, ...next }])?.chapterId).toBe('c2')
  // With one span each, the stable sort keeps the chapter seen first.
  expect(readerTextSelectionOf([one!, { ...two!, ...next }])?.chapterId).toBe('c1')
})

it('copies headings, and the parts of a block as its source joins them', () => {
  const part = (content: string, blockText?: string) => ({
    chapterId: 'c1',
    content,
    blockText,
    start: 0,
    end: content.length,
  })
  const [line] = slicesOf('江水。')
  const verse = 'Once upon\na time'
  // "upon" ends at 9 in the verse and "a time" begins at 10, so the line break between them is
  // copied. The other parts touch, and nothing is put between.
  const pieces = [part('The River'), line!, ...['O', 'nce ', 'upon', 'a time'].map((text) => part(text, verse))]
  expect(read(pieces)).toEqual({ spans: [[0, 0, 3]], text: 'The River\n江水。\nOnce upon\na time' })
  expect(readerTextSelectionOf([part('The River')])).toBeNull()
})
