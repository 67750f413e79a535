import { describe, expect, it } from 'vitest'
import { readerParagraphs } from '../../../api/reader/chapter/chapter-paragraph'
import { ReaderPageAnchor } from './page-anchor'
import { type ReaderPageParagraph, ReaderTextPage, ReaderTextSlice } from './text-page'

const page = (chapterId: string, paragraphIndex: number, start: number) =>
  ({ chapterId, paragraphs: [{ paragraphIndex, start }] as ReaderPageParagraph[] }) as unknown as ReaderTextPage
const blank = (chapterId: string) => ({ chapterId, paragraphs: [] as const, fallbackAnchor: null }) as never
const at = (paragraphIndex: number, charStart = 0) => ({ paragraphIndex, charStart })

describe('the page of a place', () => {
  const pages = [page('a', 1, 0), page('a', 1, 300), blank('a'), page('a', 4, 0)]

  it.each([
    [at(0), 0],
    [at(1, 299), 0],
    [at(1, 300), 1],
    [at(3), 1],
    [at(9), 3],
  ])('%o in a chapter is page %i', (anchor, index) => {
    expect(ReaderTextPage.indexForAnchor(pages, anchor)).toBe(index)
  })
})

it.each([
  [-1, null],
  [0, at(0)],
  [12, at(1, 2)],
  [99, at(1, 5)],
])('character %i of the chapter stands at %o', (offset, anchor) => {
  const json = [0, 10].map((start_offset, paragraph_index) => ({ start_offset, paragraph_index, body: 'Hello' }))
  const paragraphs = readerParagraphs({ paragraphs: json })
  expect(ReaderPageAnchor.forChapterOffset(paragraphs, offset)).toEqual(anchor)
})

it('finds a character of the paragraph in what a page shows of it', () => {
  const slice = { start: 0, indentLength: 2, breaks: [8] } as unknown as ReaderTextSlice
  expect([0, 5, 6].map((offset) => ReaderTextSlice.displayOffset(slice, offset))).toEqual([2, 7, 9])
  const later = { start: 40, indentLength: 0, breaks: [] as const } as unknown as ReaderTextSlice
  expect(ReaderTextSlice.displayOffset(later, 43)).toBe(3)
})
