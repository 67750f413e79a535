/*
 * Checks where a scroll cuts a paragraph for its cards, and that the result is a single page
 * without an end. Lines hold ten characters at the default width of 100, so offsets in the
 * expectations are multiples of ten.
 */
import { expect, it } from 'vitest'
import { fixedAdvanceLayout } from '../layout/fixed-advance-layout'
import { readerScrollPage } from './scroll-page'
import { linesOfText, testChapter, testMetrics } from './test-chapter'

/**
 * The label repeats the end offset, so an expected slice shows which card it carries.
 */
const note = (end_offset: number) => ({ paragraph_index: 0, start_offset: 0, end_offset, label: `${end_offset}` })
const scroll = (lines: number, notes: readonly number[], width = 100) =>
  readerScrollPage(
    testChapter([linesOfText(lines)], { inline_annotations: notes.map(note) }),
    testMetrics({ width }),
    fixedAdvanceLayout,
  )

it.each([
  ['stays whole without cards', 6, [], [[0, 60]]],
  [
    'is cut behind the lines that cards follow',
    5,
    [15, 33, 45],
    [
      [0, 20, '15'],
      [20, 40, '33'],
      [40, 50, '45'],
    ],
  ],
  ['carries a card of its last line', 2, [12], [[0, 20, '12']]],
])('a paragraph in a scroll %s', (_, lines, notes, slices) => {
  // A note that ends at 15 has its last character in the second line, so the cut is at 20; 33 cuts
  // at 40. The one at 45 ends in the last line and needs no cut.
  const found = scroll(lines, notes).paragraphs.map(({ start, end, annotations }) => [
    start,
    end,
    ...annotations.map(({ label }) => label),
  ])
  expect(found).toEqual(slices)
})

it('is one endless page, and cuts nothing while it has no width', () => {
  const page = scroll(30, [15], 0)
  expect(page).toMatchObject({ isChapterStart: true, isChapterEnd: true, remainingHeight: Number.POSITIVE_INFINITY })
  expect(page.paragraphs).toHaveLength(1)
})
