import { expect, it } from 'vitest'
import { coverWidthWithin } from './varnel-book-cover'

it.each([
  [undefined, undefined, 62],
  [48, undefined, 48],
  [undefined, 72, 51.43],
  [56, 72, 51.43],
  [40, 72, 40],
])('a cover within %s by %s is %d wide', (width, height, expected) =>
  expect(coverWidthWithin(width, height)).toBeCloseTo(expected, 2),
)
