/*
 * Checks which counts fall into which plural category, with one row of categories and counts for
 * each language.
 */
import { expect, it } from 'vitest'
import { VarnelPlural } from './plural'

it.each([
  ['zh-Hans', { other: [0, 1, 2] }],
  ['fil', { other: [1] }],
  ['en-US', { one: [1, -1], other: [0, 2, 21] }],
  ['pt-BR', { one: [0, 1], other: [2] }],
  ['ru', { one: [1, 21, 101], few: [2, 4, 22], many: [0, 5, 11, 12, 14, 111, 112] }],
  ['ar', { zero: [0], one: [1], two: [2], few: [3, 10, 103], many: [11, 99, 111], other: [100, 101, 102, 200] }],
])('knows the forms of %s', (tag, forms) => {
  for (const [category, counts] of Object.entries(forms)) {
    // The count stands on both sides of the comparison, so that a failure shows which one was
    // misjudged.
    for (const count of counts) expect([count, VarnelPlural.categoryOf(tag, count)]).toEqual([count, category])
  }
})
