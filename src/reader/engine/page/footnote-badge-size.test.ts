import { expect, it } from 'vitest'
import { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { readerFootnoteAnchorChar, readerFootnoteBadgeLabel } from './footnote-badge-size'

it.each([
  ['', '[*]'],
  [' 3 ', '[3]'],
  ['(a)', '(a)'],
  ['【注】', '【注】'],
  ['[1', '[[1]'],
])('labels the marker "%s" as %s', (marker, label) => {
  expect(readerFootnoteBadgeLabel(marker)).toBe(label)
})

it('leads back to a note’s call mark, or to the end of its paragraph', () => {
  const inside = ReaderFootnote({ start_offset: 5, end_offset: 9 })
  const behind = ReaderFootnote({})
  expect([40, 8, null].map((length) => readerFootnoteAnchorChar(inside, length))).toEqual([5, 7, 5])
  expect([40, 0, null].map((length) => readerFootnoteAnchorChar(behind, length))).toEqual([39, 0, 0])
})
