/*
 * Checks how a chapter is divided into pages: where text is cut, what moves on together and how
 * much height is left. Chapters are laid out with a fixed advance, and `contentOf` reduces each
 * page to a short list such as [2, 'card'], so an expectation reads like the page itself. The
 * numbers rest on the default test metrics: a line holds ten wide characters and is 20 high, a
 * page is 100 high, and paragraphs stand 20 apart. Five lines therefore fill a page, and so do two
 * paragraphs of two lines. Two tests drive the incremental paginator by hand; the others go
 * through `paginate`.
 */
import { expect, it } from 'vitest'
import { fixedAdvanceLayout } from '../layout/fixed-advance-layout'
import type { TextLayout } from '../layout/text-layout'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderPageParagraph, ReaderTextPage } from '../values/text-page'
import type { ReaderChapterText } from './chapter-text'
import { ReaderIncrementalChapterPaginator } from './incremental-paginator'
import { ReaderPaginator } from './reader-paginator'
import { linesOfText, testChapter, testMetrics } from './test-chapter'

const paginate = (chapter: ReaderChapterText, changes: Partial<ReaderTextMetrics> = {}, maxPages?: number) =>
  ReaderPaginator.paginate(chapter, testMetrics(changes), fixedAdvanceLayout, maxPages)

/** What stands on a page: the lines of a text, the height of anything else, and cards as "card". */
const contentOf = (paragraph: ReaderPageParagraph) => {
  const cards = paragraph.annotations.map(() => 'card')
  // Lines are counted from source offsets, so lines that hold nothing but badges don't show up
  // here. A remainder counts as a line: 21 characters give 3.
  if (paragraph.kind === 'text') return [Math.ceil((paragraph.end - paragraph.start) / 10), ...cards]
  return [paragraph.kind === 'block' ? 'block' : `picture ${paragraph.illustrationHeight}`, ...cards]
}
const contents = (pages: readonly ReaderTextPage[]) =>
  pages.map(({ cards, paragraphs }) => [...cards.map(() => 'carried card'), ...paragraphs.flatMap(contentOf)])

const picture = (height: number, format?: object) => ({
  body: `![](varnel-epub:${String(height).padStart(64, '0')})`,
  format,
})
/**
 * The hash is the height padded to 64 digits, as in the body that `picture` writes. A height
 * passed to `picture` needs its entry here for the two to match.
 */
const illustrations = [30, 60, 80, 500].map((height) => ({
  sha256: String(height).padStart(64, '0'),
  width: 100,
  height,
}))

it('fills pages line by line and numbers what it cuts', () => {
  const pages = paginate(testChapter([linesOfText(2), linesOfText(12)]))
  // The first page holds 40 + 20 + 40 = 100. The ten lines that remain make two full pages, which
  // is why no height is left on any of them.
  expect(contents(pages)).toEqual([[2, 2], [5], [5]])
  expect(pages.map(({ paragraphs }) => paragraphs.at(-1))).toMatchObject([
    { start: 0, end: 20, isContinuation: false },
    { start: 20, end: 70, isContinuation: true },
    { start: 70, end: 120, isContinuation: true },
  ])
  expect(pages.map(({ isChapterStart, isChapterEnd }) => [isChapterStart, isChapterEnd])).toEqual([
    [true, false],
    [false, false],
    [false, true],
  ])
  expect(pages.map(({ remainingHeight }) => remainingHeight)).toEqual([0, 0, 0])
})

it('has no pages where there is no room or no text, and no more than were asked for', () => {
  const chapter = testChapter([linesOfText(23)])
  expect(paginate(testChapter([]))).toEqual([])
  expect(paginate(chapter, { width: 0 })).toEqual([])
  expect(paginate(chapter, { pageHeight: -1 })).toEqual([])
  expect(paginate(chapter, {}, 0)).toEqual([])
  // 23 lines need more than two pages, so neither of the two that were asked for may claim to end
  // the chapter.
  expect(paginate(chapter, {}, 2).map(({ isChapterEnd }) => isChapterEnd)).toEqual([false, false])
  // A line that is taller than the page still has to be read.
  expect(contents(paginate(testChapter([linesOfText(2)]), { firstPageHeight: 5, pageHeight: 5 }))).toEqual([[1], [1]])
})

it('goes on where it stopped, a whole paragraph at a time', () => {
  const chapter = testChapter([12, 1, 6, 6].map(linesOfText))
  const paginator = new ReaderIncrementalChapterPaginator(chapter, testMetrics(), fixedAdvanceLayout)
  // A step stops only behind a whole paragraph, so asking for one page gives two: twelve lines
  // fill two pages, and their last two lines wait on a third that is still open.
  expect([paginator.step(1), paginator.isComplete]).toEqual([2, false])
  // The open page is counted once the chapter is complete; after that a step adds nothing and
  // returns 0.
  expect([paginator.step(2), paginator.step(9), paginator.isComplete, paginator.step(9)]).toEqual([2, 2, true, 0])
  expect(paginator.pages).toEqual(paginate(chapter))
})

it('lays the paragraphs of a first page out together', () => {
  const sizes: number[] = []
  const layout: TextLayout = {
    layOut(paragraphs) {
      sizes.push(paragraphs.length)
      return fixedAdvanceLayout.layOut(paragraphs)
    },
  }
  const chapter = testChapter(Array.from({ length: 9 }, () => linesOfText(1)))
  new ReaderIncrementalChapterPaginator(chapter, testMetrics(), layout).step(1)
  // One call with all nine paragraphs, not nine calls with one each.
  expect(sizes).toEqual([9])
})

const heading = (lines: number) => ({ body: linesOfText(lines), format: { block_kind: 'subhead' } })
const bold = (lines: number) => {
  const body = linesOfText(lines)
  return { body, inline_styles: [{ start_offset: 0, end_offset: body.length, kind: 'bold' }] }
}
/**
 * Without offsets a footnote has no call mark in the text, so it becomes a badge behind the
 * paragraph's end. Eight of them take two lines.
 */
const footnotes = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ footnote_no: index + 1, paragraph_index: 0, body: 'x' }))

// Each row gives a chapter, changes to the metrics and the expected pages. Badges count towards
// the height but not as words to keep together: five lines and a line of badges are 120 high, and
// two lines with words must go along, so the cut falls after the third. With a bar of 30, two
// lines of words and two of badges need 110; too few words are left for two lines on either side,
// so one stands on each page.
it.each<[string, Parameters<typeof testChapter>, Partial<ReaderTextMetrics>, readonly unknown[]]>([
  [
    'the last words with badges that were pushed into a line of their own',
    [[linesOfText(5)], { footnotes: footnotes(1) }],
    {},
    [[3], [2]],
  ],
  [
    'the last words with a badge behind a line feed',
    [[`${linesOfText(5)}\n`], { footnotes: footnotes(1) }],
    {},
    [[3], [3]],
  ],
  ['the last words with two lines of badges', [[linesOfText(4)], { footnotes: footnotes(8) }], {}, [[2], [2]]],
  [
    'the last words with two lines of badges above the bar of a chapter’s end',
    [[linesOfText(2)], { footnotes: footnotes(8) }],
    { chapterEndMinHeight: 30 },
    [[1], [1]],
  ],
  ['a heading with the text below it', [[linesOfText(2), heading(1), linesOfText(2)]], {}, [[2], [1, 2]]],
  [
    'the name of a speaker with the words',
    [[linesOfText(2), { body: '字', format: { block_kind: 'speaker' } }, linesOfText(2)]],
    {},
    [[2], [1, 2]],
  ],
  ['a diary’s date with its day', [[linesOfText(2), bold(1), linesOfText(2)]], {}, [[2], [1, 2]]],
  [
    'no more than one of many bold lines',
    [[linesOfText(1), bold(1), bold(1), linesOfText(2)]],
    {},
    [
      [1, 1],
      [1, 2],
    ],
  ],
  ['all lines of a heading', [[linesOfText(3), heading(2)]], {}, [[3], [2]]],
  ['the lines of a long heading, which then ends its page', [[heading(4), linesOfText(2)]], {}, [[4], [2]]],
  ['room for the bar below a chapter', [[linesOfText(4)]], { chapterEndMinHeight: 30 }, [[2], [2]]],
  [
    'the space below a paragraph of the source',
    [[{ body: linesOfText(5), format: { block_kind: 'paragraph', source_layout: { space_after: 1 } } }]],
    {},
    [[3], [2]],
  ],
  [
    'the last words of a chapter with lines enough to be seen',
    [[linesOfText(25), '字', '字']],
    { firstPageHeight: 560, pageHeight: 600 },
    [[20], [5, 1, 1]],
  ],
  ['two lines at the end of a page', [[linesOfText(3), linesOfText(6)]], {}, [[3], [4], [2]]],
  ['two lines at the start of a page', [[linesOfText(1), linesOfText(4)]], {}, [[1, 2], [2]]],
  ['a paragraph of three lines', [[linesOfText(2), linesOfText(3)]], {}, [[2], [3]]],
  [
    'a word that a hyphen would divide at the end of a page',
    [[`${linesOfText(4)}${'字'.repeat(5)}uncha\u00adracteristically ${linesOfText(3)}`]],
    {},
    [[4], [6]],
  ],
])('keeps together: %s', (_, chapter, metrics, pages) => {
  // For the chapter's last words the least number of lines grows with the page: 600 / 6 = 100 is
  // five lines of 20, hence 25 lines are cut into 20 and 5. The soft hyphen would end the fifth
  // line, so that page stops after four.
  expect(contents(paginate(testChapter(...chapter), metrics))).toEqual(pages)
})

it.each<[string, ReturnType<typeof picture>, readonly unknown[]]>([
  ['is made smaller to fit', picture(60), [[2, 'picture 40']]],
  ['moves on where it would become too small', picture(80), [[2], ['picture 80']]],
  [
    'is never made smaller when it stands for a letter',
    picture(500, { block_kind: 'inline_glyph' }),
    [[2], ['picture 56']],
  ],
  ['is never taller than a page', picture(500), [[2], ['picture 100']]],
])('a picture %s', (_, body, pages) => {
  // Two lines and the gap leave 40. A picture of 60 shrinks to that, as 40 is more than 0.6 × 60 =
  // 36; one of 80 would need at least 48 and moves on. The glyph of 56 would pass that test with
  // 33.6, but it must keep its size and moves on as well.
  expect(contents(paginate(testChapter([linesOfText(2), body], { illustrations })))).toEqual(pages)
})

it('keeps captions on the page of their picture, which becomes smaller for them', () => {
  const caption = { body: linesOfText(1), format: { block_kind: 'caption' } }
  const pages = (...paragraphs: Parameters<typeof testChapter>[0]) =>
    contents(paginate(testChapter([...paragraphs], { illustrations })))
  // Above each caption there is a gap as high as its line.
  expect(pages(picture(80), caption)).toEqual([['picture 60', 1]])
  // Below the line and its gap 60 are free, and the caption claims 40 of them. The 20 left are
  // less than 36, so the picture moves on with its caption instead of shrinking.
  expect(pages(linesOfText(1), picture(60), caption)).toEqual([[1], ['picture 60', 1]])
})

const note = (start: number, end: number) => ({
  paragraph_index: 0,
  start_offset: start,
  end_offset: end,
  label: 'note',
})
const withNotes = (lines: number, ...notes: readonly ReturnType<typeof note>[]) =>
  testChapter([linesOfText(lines)], { inline_annotations: notes })

it('puts a note’s card behind the line with its last word, else behind the paragraph', () => {
  // A card without text is as high as its title and insets: 32.
  const tall = { firstPageHeight: 1000, pageHeight: 1000 }
  // The notes are given out of order, and the place of each depends on its last character: offset
  // 11 is in the second line, 3 in the first. The third note ends in the last line, so its card
  // follows the paragraph.
  expect(contents(paginate(withNotes(6, note(5, 12), note(3, 4), note(55, 60)), tall))).toEqual([
    [1, 'card', 1, 'card', 4, 'card'],
  ])
  // The last two lines don't both fit below the card, and a cut between them would leave one
  // alone, so they go on together.
  expect(contents(paginate(withNotes(3, note(5, 8))))).toEqual([[1, 'card'], [2]])
})

it('carries cards that no longer fit over to the next page', () => {
  const pages = paginate(withNotes(4, note(35, 36), note(36, 37), note(37, 38)))
  // Four lines take 80, and a card needs 8 + 32 = 40 more. The next page has room for two cards,
  // but a third would bring it above 100.
  expect(contents(pages)).toEqual([[4], ['carried card', 'carried card'], ['carried card']])
  // A page with nothing but carried cards has no paragraph to tell its place in the chapter, so it
  // points to the last character of the text before it.
  expect(pages[1]!.fallbackAnchor).toEqual({ paragraphIndex: 0, charStart: 39 })
})

it('moves a block to the next page whole, with the badges below it', () => {
  const jump = { body: '[1]', format: { block_kind: 'internal_jump', link: { label: 'Go', target_chapter_id: 'c2' } } }
  const footnotes = [{ footnote_no: 1, paragraph_index: 1, body: 'x' }]
  // The pill is 34 high, the row of badges 21.6.
  expect(contents(paginate(testChapter([linesOfText(2), jump])))).toEqual([[2, 'block']])
  // The heading would fit below the first line, but it goes along with the block. Even on a new
  // page the 60 of the heading, the gap and the 34 of the pill are too much, so the block moves
  // once more and leaves the heading behind.
  expect(contents(paginate(testChapter([linesOfText(1), heading(3), jump])))).toEqual([[1], [3], ['block']])
  const pages = paginate(testChapter([linesOfText(2), jump], { footnotes }))
  // Without badges 40 + 20 + 34 = 94 fits; the row of 21.6 is what pushes the block on.
  expect(contents(pages)).toEqual([[2], ['block']])
  expect(pages[1]).toMatchObject({ footnotes: [{ footnoteNo: 1 }], remainingHeight: expect.closeTo(100 - 34 - 21.6) })
})

it('spreads the line at which a page cuts a justified paragraph, unless it is far too short', () => {
  const spread = (body: string) =>
    paginate(testChapter([body]), { textAlign: 'justify' }).map(
      ({ paragraphs: [slice] }) => slice!.kind === 'text' && slice!.stretchesLastLine,
    )
  expect(spread(linesOfText(6))).toEqual([true, false])
  // The fifth line, where the page ends, is only half full because the long word behind it doesn't
  // fit. Spreading five characters over the whole width would tear them apart.
  expect(spread(`${linesOfText(4)}${'字'.repeat(5)} ${'w'.repeat(20)} ${'w'.repeat(20)}`)).toEqual([false, false])
  // Here the page ends at a line feed, so the line is the end of its own passage and stays ragged.
  expect(spread(`${linesOfText(5)}\n${linesOfText(2)}`)).toEqual([false, false])
})
