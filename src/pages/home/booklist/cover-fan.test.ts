import { expect, it } from 'vitest'
import { placeInFan } from './cover-fan'

const offsets = (count: number, position: number) =>
  Array.from({ length: count }, (_, index) => placeInFan(index, position, count).offset)

it.each([
  [1, 0, [0]],
  [2, 0, [0, 1]],
  [5, 0, [0, 1, 2, -2, -1]],
  [5, 1, [-1, 0, 1, 2, -2]],
  // After many rounds, and after some the other way.
  [5, 101, [-1, 0, 1, 2, -2]],
  [5, -4, [-1, 0, 1, 2, -2]],
])('puts %i covers around the front one at position %i', (count, position, places) => {
  expect(offsets(count, position)).toEqual(places)
})

it('lets a cover fade out before it changes to the other end', () => {
  const edges = [0, 0.25, 0.5, 0.75].map((position) => placeInFan(3, position, 5).edge)
  expect(edges).toEqual([1, 0.5, 0, 0.5])
})
