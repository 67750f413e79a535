import { expect, it } from 'vitest'
import { floatingPlace } from './floating-place'

const screen = { windowHeight: 844, insets: { top: 47, right: 0, bottom: 34, left: 0 }, page: { top: 71, bottom: 786 } }

it.each([
  ['below its words', { top: 100, bottom: 124 }, 200, 132],
  ['above them where the page ends', { top: 700, bottom: 724 }, 200, 492],
  ['at the page’s foot when neither side has room', { top: 300, bottom: 500 }, 400, 386],
  ['at its top when it is taller than the page', { top: 300, bottom: 500 }, 719, 71],
])('stands %s', (_, anchor, height, top) => {
  const place = floatingPlace({ ...screen, anchor })
  expect(place.topFor(height)).toBe(top)
  expect(place.maxHeight).toBe(844 - 34 - 20 - 71)
})
