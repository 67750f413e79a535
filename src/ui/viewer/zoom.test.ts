import { expect, it } from 'vitest'
import { fitted, Zoom } from './zoom'

const page = { width: 400, height: 800 }
const wide = fitted(page, { width: 1600, height: 800 })

it('keeps the point under the finger where it is', () => {
  const at = { x: 100, y: 300 }
  expect(Zoom.moved(Zoom.none, at, at, 2.5)).toEqual({ scale: 2.5, x: -150, y: -450 })
})

it('stops at four times, and lets the fingers press only a little below one', () => {
  const at = { x: 0, y: 0 }
  expect(Zoom.moved({ scale: 3, x: 0, y: 0 }, at, at, 9).scale).toBe(4)
  expect(Zoom.moved(Zoom.none, at, at, 0.1).scale).toBe(0.8)
})

// The wide picture is 400 by 200 in the middle of its page; at twice the size it is 800 by 400.
it.each([
  ['lets no gap open at a side', { x: 90, y: -400 }, { x: 0, y: -400 }],
  ['lets no gap open at the other', { x: -900, y: -400 }, { x: -400, y: -400 }],
  ['keeps a picture that is lower than the page from leaving it', { x: 0, y: -900 }, { x: 0, y: -600 }],
])('%s', (_what, moved, expected) =>
  expect(Zoom.within({ scale: 2, ...moved }, page, wide)).toEqual({ scale: 2, ...expected }),
)
