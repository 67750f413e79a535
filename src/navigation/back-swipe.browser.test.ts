import { afterEach, expect, it, vi } from 'vitest'
import { playTouch } from '../platform/play-touch'
import { listenToBackSwipes } from './back-swipe'

const page = document.body.appendChild(document.createElement('main'))
// The test's own browser must not take an unwanted swipe for its own way back.
page.style.cssText = 'position: fixed; inset: 0; touch-action: none'
const end = vi.fn()
listenToBackSwipes(page, { mayStart: () => true, move: () => {}, end })

afterEach(() => {
  end.mockReset()
  page.dir = ''
})

/** In parts of the page's width, evenly within so many milliseconds. */
const swipe = (from: number, to: number, milliseconds: number) =>
  playTouch(
    [0, 0.1, 0.4, 0.7, 1].map((part) => ({
      x: innerWidth * (from + (to - from) * part),
      y: 400,
      after: milliseconds / 4,
    })),
  )

it.each<[string, () => Promise<void>, boolean[][]]>([
  ['a long slow swipe from the edge', () => swipe(0.02, 0.7, 2000), [[true]]],
  ['a short slow one', () => swipe(0.02, 0.3, 2000), [[false]]],
  ['a short flick', () => swipe(0.02, 0.3, 100), [[true]]],
  ['one from the middle', () => swipe(0.3, 0.9, 100), []],
])('answers %s', async (_, act, ends) => {
  await act()
  expect(end.mock.calls).toEqual(ends)
})

it('starts at the other edge where text runs from right to left', async () => {
  page.dir = 'rtl'
  await swipe(0.02, 0.7, 100)
  await swipe(0.98, 0.3, 100)
  expect(end.mock.calls).toEqual([[true]])
})
