/*
 * Checks the text that is actually laid out, which differs from a paragraph's source: indents
 * become boxes, soft hyphens are inserted, and footnotes get call marks or badges. Each of these
 * shifts offsets, so the tests compare positions in the displayed text with those in the source.
 * `displayed` takes a paragraph through the chapter index to that text; some tests go on to slices
 * or to the pieces of a setting.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { ReaderReadingOptions } from '../../look/reading-options'
import { fixedAdvanceLayout } from '../layout/fixed-advance-layout'
import { pieceLength } from '../layout/text-paragraph'
import { loadReaderHyphenation } from '../typography/hyphenation'
import { ReaderTextMetrics } from '../values/text-metrics'
import { indexReaderChapter } from './chapter-index'
import { readerSourceBlockFormat } from './paragraph-kind'
import { readerTextSlice } from './slice-text'
import { testChapter, testMetrics } from './test-chapter'
import { readerDisplayedText, setReaderText } from './text-setting'

const indented = testMetrics({ readingOptions: { ...ReaderReadingOptions.defaults, firstLineIndent: true } })

/**
 * The paragraph goes through a whole chapter because the index is what provides its call marks;
 * `rest` adds footnotes and the like to that chapter.
 */
function displayed(paragraph: Parameters<typeof testChapter>[0][number], metrics = indented, rest = {}) {
  const chapter = testChapter([paragraph], rest)
  const [first] = chapter.paragraphs
  return readerDisplayedText(first!, readerSourceBlockFormat(first!), indexReaderChapter(chapter, metrics), metrics)
}

const verse = { block_kind: 'verse' }
const withIndent = (first_indent: number) => ({ block_kind: 'paragraph', source_layout: { first_indent } })

it.each([
  ['adds the reader’s own', '  Hello', undefined, indented, '\ufffc\u2060\u2060\u2060Hello', [[0, 4, 20]]],
  ['leaves none where the reader wants none', '  Hello', undefined, testMetrics(), '\ufffc\u2060Hello', [[0, 2, 0]]],
  ['takes that of the source', 'Hello', withIndent(1.5), indented, '\ufffcHello', [[0, 1, 15]]],
  ['lets it take half a line at most', 'Hello', withIndent(12), indented, '\ufffcHello', [[0, 1, 50]]],
  [
    'sets one for each verse that begins with spaces',
    'a\n   b',
    verse,
    indented,
    'a\n\ufffc\u2060\u2060b',
    [[2, 5, 20]],
  ],
])('makes a single box of the space that begins a line: %s', (_, body, format, metrics, text, runs) => {
  // U+FFFC stands for the box, and word joiners fill it up to the number of characters it
  // replaces, so no line can break inside. In the first row the reader's indent of two characters
  // and the two spaces of the source make one run of four, 20 wide. An indent of 12 would be 120
  // wide and is held to 50, half of the line.
  const { source } = displayed({ body, format }, metrics)
  expect(source.text).toBe(text)
  expect(source.runs.map(({ start, end, width }) => [start, end, width])).toEqual(runs)
})

describe('with hyphens', () => {
  const spanish = { start_offset: 0, end_offset: 14, kind: 'language', value: 'es' }
  const body = 'La universidad'
  // `displayed` returns its text at once and can't wait for hyphenation to load, so this has to
  // come first.
  beforeAll(() => loadReaderHyphenation(testChapter([{ body, inline_styles: [spanish] }]).paragraphs))

  it('moves styles and call marks along, and finds back to the source', () => {
    const bold = { start_offset: 3, end_offset: 14, kind: 'bold' }
    const footnotes = [{ footnote_no: 1, paragraph_index: 0, body: 'x', start_offset: 12, end_offset: 14 }]
    const text = displayed({ body, inline_styles: [spanish, bold] }, indented, { footnotes })
    expect(text.source.text).toBe('\ufffc\u2060La uni\u00adver\u00adsi\u00addad')
    // The indent adds two characters and the soft hyphens three: the source's 3 becomes 5, before
    // any hyphen, and its 14 becomes 19.
    expect(text.source.styles[1]).toMatchObject({ startOffset: 5, endOffset: 19 })
    expect(text.source.markers).toEqual([{ start: 17, end: 19 }])
    // Backwards, 9 loses the indent's two and one hyphen and gives 6; 13 loses two and two and
    // gives 9. The break is counted from the start of the slice.
    expect(readerTextSlice(text, 9, 13)).toMatchObject({ text: 'ver\u00ad', start: 6, end: 9, breaks: [3] })
  })

  it('keeps words whole where lines are set by the source', () => {
    expect(displayed({ body, inline_styles: [spanish], format: verse }).source.breaks).toEqual([])
  })
})

it('keeps a note of two lines whole where it stands for the beginning of a line', () => {
  const note = { start_offset: 2, end_offset: 9, kind: 'warichu', value: 'note' }
  const chapter = testChapter([{ body: 'a\n  text of the line', inline_styles: [note] }])
  const [paragraph] = chapter.paragraphs
  const index = indexReaderChapter(chapter, indented)
  const text = readerDisplayedText(paragraph!, null, index, indented)
  const { pieces } = setReaderText(text, ReaderTextMetrics.layoutSpec(indented), fixedAdvanceLayout)
  // The note covers the two spaces that the indent's box replaces. If they were counted twice or
  // dropped, the pieces would no longer add up to the text, and offsets found in the layout would
  // point to the wrong characters.
  expect(pieces.reduce((sum, piece) => sum + pieceLength(piece), 0)).toBe(text.source.text.length)
})

it('shows a footnote either by its call mark or by a badge, and call marks never over each other', () => {
  const footnote = (footnote_no: number, start_offset?: number, end_offset?: number) => ({
    footnote_no,
    paragraph_index: 0,
    body: 'x',
    start_offset,
    end_offset,
  })
  const footnotes = [
    footnote(1, 3, 5),
    footnote(2, 4, 8),
    footnote(3, 4, 6),
    footnote(4),
    footnote(5, 7, 7),
    footnote(6, 9, 99),
  ]
  const index = indexReaderChapter(testChapter(['Hello reader'], { footnotes }), indented)
  // Offsets include the indent's two characters. The second footnote, 4 to 8, loses what the first
  // one covers and keeps 5 to 8, shown as 7 to 10. The third lies wholly under the others, so it
  // has neither a mark of its own nor a badge.
  expect(index.markers.get(0)).toEqual([
    { start: 5, end: 7 },
    { start: 7, end: 10 },
  ])
  // The fourth has no offsets, the fifth covers nothing, and the sixth ends beyond the twelve
  // characters of the body, so they become badges.
  expect(index.trailingFootnotes.get(0)!.map(({ footnoteNo }) => footnoteNo)).toEqual([4, 5, 6])
})

it.each([
  [
    'a drop cap over the whole first letter',
    { body: '👍🏽 well', inline_styles: [{ start_offset: 0, end_offset: 4, kind: 'drop_cap' }] },
    'text_drop_cap',
  ],
  [
    'none over half of it',
    { body: '👍🏽 well', inline_styles: [{ start_offset: 0, end_offset: 2, kind: 'drop_cap' }] },
    undefined,
  ],
])('sets a paragraph as a block of its own for %s', (_, paragraph, kind) => {
  // The thumb and its skin tone are one letter to a reader but four UTF-16 units. A drop cap over
  // the first two would split them, so the paragraph gets no such block.
  expect(readerSourceBlockFormat(testChapter([paragraph]).paragraphs[0]!)?.blockKind).toBe(kind)
})
