import { expect, it } from 'vitest'
import { compareNewestFirst } from './newest-first'

it('sorts the newest first and what has no date last', () => {
  const [older, newer] = [new Date(2024, 0), new Date(2025, 0)]
  expect([null, older, null, newer].sort(compareNewestFirst)).toEqual([newer, older, null, null])
})
