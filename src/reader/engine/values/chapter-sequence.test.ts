import { expect, it } from 'vitest'
import { ReaderChapterSequence as Sequence } from './chapter-sequence'
import type { ReaderTextPage } from './text-page'

const pages = (count: number) => Array.from({ length: count }, (_, index) => ({ index }) as ReaderTextPage)
const slice = (chapterId: string, count: number) => ({ chapterId, item: null, pages: pages(count) })
const book = [slice('a', 5), slice('b', 0), slice('c', 3)]

it('numbers the pages of its chapters through, with one place for a chapter without pages', () => {
  expect(Sequence.length(book)).toBe(9)
  expect([0, 2, 10].map((position) => Sequence.startOf(book, position))).toEqual([0, 6, 9])
  expect([4, 5, 6, 9, -1].map((index) => Sequence.locate(book, index)?.slice.chapterId)).toEqual([
    'a',
    'b',
    'c',
    undefined,
    undefined,
  ])
  expect([4, 5, 6].map((index) => Sequence.pageAt(book, index)?.index)).toEqual([4, undefined, 0])
})

it('tells where a chapter begins', () => {
  expect(['a', 'b', 'c', 'x'].map((id) => Sequence.startOfChapter(book, id))).toEqual([0, 5, 6, -1])
})
