/*
 * Checks the merged order: in the first row A and B both want place 2, then E at 0 moves them to 3
 * and 4, and F goes last.
 */
import { expect, it } from 'vitest'
import { mergeByPosition } from './merge-by-position'

const placed = (places: Readonly<Record<string, number | null>>) =>
  Object.entries(places).map(([item, position]) => ({ item, position }))

it.each([
  [{ A: 2, B: 2 }, { E: 0, F: null }, 'E W0 W1 A B W2 W3 W4 F'],
  [{ A: -3, B: 99 }, {}, 'A W0 W1 W2 W3 W4 B'],
  [{ A: null, B: 1 }, { E: 1 }, 'W0 E B W1 W2 W3 W4 A'],
])('puts booklists %o and essays %o among the works', (booklists, essays, merged) => {
  const works = ['W0', 'W1', 'W2', 'W3', 'W4']
  expect(mergeByPosition(works, placed(booklists), placed(essays)).join(' ')).toBe(merged)
})
