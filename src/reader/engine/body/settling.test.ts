import { expect, it } from 'vitest'
import { settling } from './settling'

it.each([
  ['a tap', 0, 1, 0],
  ['a slow finger', 0.6, 1, 0.5],
  ['a violent flick', 0.2, 1, 40],
  ['a finger that changed its mind', 0.4, 0, 3],
])('brings pages to rest after %s', (_, from, to, speed) => {
  const way = settling(from, to, speed)
  const places = Array.from({ length: 60 }, (_, frame) => way.placeAt(frame / 60))
  expect(places[0]).toBeCloseTo(from)
  expect(places.at(-1)).toBe(to)
  expect(way.seconds).toBeLessThan(0.5)
  // Nothing of the page beyond is ever seen.
  expect(Math.max(...places)).toBeLessThanOrEqual(1)
  expect(Math.min(...places)).toBeGreaterThanOrEqual(0)
})
