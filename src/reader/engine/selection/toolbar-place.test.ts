import { expect, it } from 'vitest'
import { readerToolbarPlace } from './toolbar-place'

const phone = { width: 390, height: 844 }
const insets = { top: 47, right: 0, bottom: 34, left: 0 }
const place = (x: number, top: number, bottom: number | null, count = 5) =>
  readerToolbarPlace({ above: { x, y: top }, below: bottom === null ? null : { x, y: bottom } }, count, phone, insets)

it.each([
  [1, 90, 74],
  [2, 148, 66],
  [3, 374, 88],
  [9, 374, 58],
])('gives %i entries a bubble of %i and cells of at least %i', (count, width, cellMinWidth) => {
  expect(place(195, 300, 330, count)).toMatchObject({ width, cellMinWidth })
})

it('stands under the words where it fits, and never over them while there is room on either side', () => {
  expect(place(195, 300, 330)).toMatchObject({ pointsUp: true, top: 335 })
  expect(place(195, 300, 728.5)).toMatchObject({ pointsUp: true, top: 733.5 })
  expect(place(195, 700, 729)).toMatchObject({ pointsUp: false, top: 700 - 5 - 68.5 })
  expect(place(195, 300, null)).toMatchObject({ pointsUp: false, top: 226.5 })
})

it('stays on the screen and still points at the words, as far as its corners allow', () => {
  expect(place(60, 300, 330, 2)).toMatchObject({ left: 8, tip: 52 })
  expect(place(12, 300, 330, 2)).toMatchObject({ left: 8, tip: 22.5 })
  expect(place(385, 300, 330, 2)).toMatchObject({ left: 234, tip: 148 - 22.5 })
  expect(place(195, 60, null)).toMatchObject({ top: 55 })
})
