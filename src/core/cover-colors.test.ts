import { expect, it } from 'vitest'
import { averageColor, dominantColor } from './cover-colors'

const picture = (...pixels: number[][]) =>
  Uint8ClampedArray.from(pixels.flatMap(([r, g, b, a = 255]) => [r!, g!, b!, a]))
const red = [255, 0, 0]
const blue = [0, 0, 255]
const grey = [90, 90, 90]

it.each([
  ['one colour everywhere', [red, red], red],
  ['the vivid half of a grey picture', [grey, blue, grey, blue], blue],
  ['the smaller hue of two that are equally present', [blue, red], red],
  ['the average within the winning hue, rounded down', [[255, 0, 0], [254, 0, 0], blue], [254, 0, 0]],
  ['nothing of a grey picture', [grey, [120, 120, 120]], null],
  ['nothing of what is hardly visible', [[255, 0, 0, 100]], null],
])('finds %s', (_what, pixels, color) => expect(dominantColor(picture(...pixels))).toEqual(color))

it('averages what has no hue, and finds nothing in a transparent picture', () => {
  expect(averageColor(picture([10, 10, 10], [21, 21, 21]))).toEqual([15, 15, 15])
  expect(averageColor(picture([255, 0, 0, 0]))).toBeNull()
})
