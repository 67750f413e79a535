/*
 * Checks how many books a shelf holds and how wide books are, including the step from 599 to 600,
 * where a fourth column makes them narrower.
 */
import { expect, it } from 'vitest'
import { railBookWidth, shelfBookWidth, shelfColumns } from './shelf-layout'

it.each([
  [390, 3, 122],
  [599, 3, 191],
  [600, 4, 120],
  [1000, 7, 120],
])('a shelf %i wide holds %i books of %i', (width, columns, bookWidth) => {
  expect([shelfColumns(width), shelfBookWidth(width)]).toEqual([columns, bookWidth])
})

it.each([
  [390, 94],
  [800, 120],
])('a rail %i wide shows books of %i', (width, bookWidth) => expect(railBookWidth(width, 20)).toBe(bookWidth))
