/*
 * Runs the paginator over 60 made-up chapters whose text, layout and notes come from a seeded
 * number sequence, so a failing seed can be run again by itself. Each chapter is paged once, and
 * those pages are held against its own text, against the same chapter laid out for scrolling, and
 * against the pages that the incremental paginator builds step by step. Chapter and page size draw
 * from one sequence, so an added draw shifts those that follow it.
 */
import { expect, it } from 'vitest'
import { fixedAdvanceLayout } from '../layout/fixed-advance-layout'
import { ReaderTextPage } from '../values/text-page'
import { ReaderIncrementalChapterPaginator } from './incremental-paginator'
import { ReaderPaginator } from './reader-paginator'
import { testChapter, testMetrics } from './test-chapter'

/** Chance that falls the same way at every run. */
function chanceOf(seed: number) {
  let state = seed * 7919
  const below = (limit: number) => {
    // The product stays far below 2^53, so the remainder is exact. Seed 1 starts at 7919 and steps
    // to 382258049; `below(9)` makes 5 of that, hence a chapter of six paragraphs.
    state = (state * 48271) % 2147483647
    return state % limit
  }
  return { below, pick: <T>(choices: readonly T[]): T => choices[below(choices.length)]! }
}

const sha256 = '1'.repeat(64)
const words = [
  '江水',
  '每年都要换一次颜色',
  '。”',
  'the river ',
  'uncharacteristically',
  '\n',
  '\n\n',
  '\r\n',
  '  ',
  '　　',
]
const kinds = [
  'paragraph',
  'subhead',
  'verse',
  'blockquote',
  'list_item',
  'rule',
  'columns',
  'text_drop_cap',
  'external_media_ref',
]

function anyChapter({ below, pick }: ReturnType<typeof chanceOf>) {
  const paragraphs = Array.from({ length: 1 + below(9) }, () => {
    const text = Array.from({ length: 1 + below(40) }, () => pick(words)).join('')
    const source_layout = { space_before: below(3), space_after: below(3), first_indent: pick([null, 0, 3]) }
    // The leading character keeps a text body from being nothing but white space, which the picked
    // words alone could make it.
    return {
      body: below(8) === 0 ? `![](varnel-epub:${sha256})` : `字${text}`,
      comment_count: below(3),
      format: pick([
        null,
        { block_kind: pick(kinds), source_layout, link: { label: 'Film', url: 'https://example.com' } },
      ]),
    }
  })
  const notes = Array.from({ length: 12 }, (_, index) => {
    const paragraph_index = below(paragraphs.length)
    // A body is never empty, so there is an offset to draw, and `end_offset` stays within the
    // text.
    const start_offset = below(paragraphs[paragraph_index]!.body.length)
    return { paragraph_index, start_offset, end_offset: start_offset + 1, label: `${index}` }
  })
  return testChapter(paragraphs, {
    illustrations: [{ sha256, width: 100, height: pick([20, 90, 400]) }],
    inline_annotations: notes.slice(0, below(6)),
    footnotes: notes.slice(6).map((note, index) => ({
      ...note,
      start_offset: pick([note.start_offset, null]),
      footnote_no: index + 1,
      body: 'x',
    })),
  })
}

const cardsOf = (pages: readonly ReaderTextPage[]) =>
  pages.flatMap(({ cards, paragraphs }) => [...cards, ...paragraphs.flatMap(({ annotations }) => annotations)])

// Seeds begin at 1, since a state of 0 would stay 0 and each draw would return 0.
it.each(Array.from({ length: 60 }, (_, seed) => seed + 1))('sets chapter %i whole, once and in order', (seed) => {
  const chance = chanceOf(seed)
  const chapter = anyChapter(chance)
  const pageHeight = chance.pick([15, 60, 100, 400])
  const metrics = testMetrics({
    width: 60 + chance.below(300),
    firstPageHeight: pageHeight,
    pageHeight,
    chapterEndMinHeight: chance.pick([0, 30]),
  })
  const pages = ReaderPaginator.paginate(chapter, metrics, fixedAdvanceLayout, 3000)
  expect(pages.at(-1)!.isChapterEnd).toBe(true)

  const slices = pages.flatMap(({ paragraphs }) => paragraphs)
  for (const { body, paragraphIndex } of chapter.paragraphs) {
    let end = 0
    for (const slice of slices.filter((it) => it.paragraphIndex === paragraphIndex)) {
      expect(slice.start).toBeGreaterThanOrEqual(end)
      // Slices may leave out white space between them but no visible character, and the last one
      // must still reach the end of the body.
      expect(body.slice(end, slice.start).trim()).toBe('')
      end = slice.end
    }
    expect(end).toBe(body.length)
  }

  const scrolling = { ...metrics, readingOptions: { ...metrics.readingOptions, pageTurn: 'scroll' as const } }
  const scroll = ReaderPaginator.layout(chapter, scrolling, fixedAdvanceLayout)
  expect(cardsOf(pages).map(({ label }) => label)).toEqual(cardsOf(scroll).map(({ label }) => label))
  expect(pages.flatMap(({ footnotes }) => footnotes)).toEqual(scroll[0]!.footnotes)
  expect(pages.flatMap(({ commentBadges }) => commentBadges)).toEqual(scroll[0]!.commentBadges)

  for (const page of pages) {
    // Only what doesn't fit on any page may stand out of one.
    if (page.paragraphs.length + page.cards.length > 1) expect(page.remainingHeight).toBeGreaterThan(-0.01)
    // The round trip compares anchors and not page indexes: what counts is that the page found
    // begins at the same place.
    const anchor = ReaderTextPage.anchor(page)!
    expect(ReaderTextPage.anchor(pages[ReaderTextPage.indexForAnchor(pages, anchor)]!)).toEqual(anchor)
  }

  const paginator = new ReaderIncrementalChapterPaginator(chapter, metrics, fixedAdvanceLayout)
  while (!paginator.isComplete) paginator.step(1)
  expect(paginator.pages).toEqual(pages)
})
