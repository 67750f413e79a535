/*
 * Checks that a term list keeps texts untrimmed, drops blank or non-text surfaces, and is empty
 * when `terms` is no array.
 */
import { expect, it } from 'vitest'
import { ReaderTermListResponse } from './reader-term-api'

it('takes texts only, and keeps them as they are', () => {
  const terms = [{ label: 7, surfaces: [' ', ' Ka', 5], target_text: 'K' }, 'term']
  expect(ReaderTermListResponse({ terms }).terms).toEqual([
    { label: '', surfaces: [' Ka'], targetText: 'K', notes: [] },
  ])
  expect(ReaderTermListResponse({ terms: {} }).terms).toEqual([])
})
