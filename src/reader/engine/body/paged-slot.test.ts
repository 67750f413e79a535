import { expect, it } from 'vitest'
import type { ReaderTextPage } from '../values/text-page'
import { readerPageNumber } from './paged-slot'

it('counts the pages of a chapter among others', () => {
  const pages = ['a', 'b', 'b', 'b', 'c'].map((chapterId, at) => ({ chapterId, index: chapterId === 'b' ? at - 1 : 0 }))
  const pageAt = (index: number) => (pages[index] ?? null) as ReaderTextPage | null
  const numbers = [0, 1, 2, 3, 4, 5].map((index) => readerPageNumber(pageAt, index))
  expect(numbers.map((number) => number && [number.current, number.total])).toEqual([
    [1, 1],
    [1, 3],
    [2, 3],
    [3, 3],
    [1, 1],
    null,
  ])
})
