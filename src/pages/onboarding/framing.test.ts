/*
 * Checks where the film comes to rest on windows of several shapes. The film must cover the window
 * and the phone must stay inside it, clear of insets.
 */
import { expect, it } from 'vitest'
import { OnboardingTrack } from '../../common/scene/onboarding-track'
import { coverScale, restingOffset } from './framing'

/**
 * The corners row by row, top before bottom, as a grid of two by two points.
 */
const box = (left: number, top: number, right: number, bottom: number) => [
  left,
  top,
  right,
  top,
  left,
  bottom,
  right,
  bottom,
]
const two = { cols: 2, rows: 2 }
/**
 * A film of 1000 by 1000 with a phone of 200 by 400 on it.
 */
const track = OnboardingTrack.parse(
  JSON.stringify({
    w: 1000,
    h: 1000,
    grids: { screen: two, pageR: two },
    data: { screen: [box(300, 300, 500, 700)], pageR: [box(500, 0, 900, 200)] },
  }),
)
const none = { top: 0, right: 0, bottom: 0, left: 0 }

it.each([
  ['a screen like the film', 500, 500, none],
  ['a narrow screen', 250, 1000, none],
  ['a narrow screen with a notch', 250, 1000, { ...none, left: 20 }],
  ['a wide screen', 1600, 700, none],
  ['a wide screen with a bar', 1600, 700, { ...none, bottom: 30 }],
])('keeps the phone in view on %s, and covers it', (_name, width, height, insets) => {
  const view = { width, height }
  const scale = coverScale(track, view)
  const { x, y } = restingOffset(track, view, insets)
  expect(x).toBeGreaterThanOrEqual(0)
  expect(y).toBeGreaterThanOrEqual(0)
  expect(x).toBeLessThanOrEqual(1000 * scale - width)
  expect(y).toBeLessThanOrEqual(1000 * scale - height)
  // The 24 are the margins of 12 on both sides. At scale 1 a phone 200 wide needs 224, which a
  // window of 250 has. Where room is lacking, the left or top edge may leave the view, but the
  // right and bottom edges are still held.
  const isRoomFor = (size: number, view: number) => size * scale + 24 <= view
  if (isRoomFor(200, width)) expect(300 * scale - x).toBeGreaterThanOrEqual(insets.left + 12)
  expect(500 * scale - x).toBeLessThanOrEqual(width - insets.right - 12)
  if (isRoomFor(400, height)) expect(300 * scale - y).toBeGreaterThanOrEqual(insets.top + 12)
  expect(700 * scale - y).toBeLessThanOrEqual(height - insets.bottom - 12)
})
