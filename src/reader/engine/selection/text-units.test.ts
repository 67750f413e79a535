import { expect, it } from 'vitest'
import { characterBoundary, wordAt } from './text-units'

it.each([
  ['\ufffc\u2060地图上没有它。', 3, '地图'],
  ['\ufffc\u2060地图上没有它。', 0, '地图'],
  ['The boatman said', 6, 'boatman'],
  ['The boatman said', 11, 'boatman'],
  ['un\u00adcharac\u00adter\u00adis\u00adtic words', 8, 'un\u00adcharac\u00adter\u00adis\u00adtic'],
  ['في الحيّ القديم', 5, 'الحيّ'],
  ['done. ', 6, '.'],
  ['  ', 1, undefined],
])('finds the word of %s at %i', (text, at, word) => {
  const range = wordAt(text, at)
  expect(range ? text.slice(range.start, range.end) : undefined).toBe(word)
})

it.each([
  ['a👩‍🚀b', 1, 1],
  ['a👩‍🚀b', 3, 6],
  ['a👩‍🚀b', 6, 6],
  ['\ufffc\u2060灯', 1, 2],
  ['灯', 1, 1],
])('keeps the characters of %s whole', (text, offset, boundary) => {
  expect(characterBoundary(text, offset)).toBe(boundary)
})
