/*
 * Moves the wheel with made-up pixels and seconds, so that no real time passes, and checks where
 * it rests.
 */
import { expect, it } from 'vitest'
import { LanguageWheel } from './language-wheel'

const frame = 1 / 60

function rest(wheel: LanguageWheel): number {
  for (let frames = 0; !wheel.isStill && frames < 1000; frames++) wheel.advance(frame)
  return wheel.position
}

it('gives a little at its ends, and comes back', () => {
  const wheel = new LanguageWheel(5)
  wheel.grab(0, 0)
  wheel.drag(46, 0.5)
  expect(wheel.position).toBeCloseTo(-0.35)
  // The pull adds up: one row more from -0.35 is -1.35, of which 0.35 is seen, so -0.4725.
  wheel.drag(92, 1)
  expect(wheel.position).toBeCloseTo(-0.4725)
  wheel.release(2)
  expect([rest(wheel), wheel.selected.value]).toEqual([0, 0])
})

it('rolls on when it is thrown, never past its end, and stays where it is when a finger taps it', () => {
  const wheel = new LanguageWheel(20)
  wheel.grab(400, 0)
  for (let step = 1; step <= 5; step++) wheel.drag(400 - 15 * step, step * frame)
  const thrownAt = wheel.position
  expect(wheel.release(6 * frame)).toBe(false)
  expect(rest(wheel)).toBeGreaterThan(thrownAt + 1)
  const place = wheel.position
  wheel.grab(100, 10)
  // 3 pixels in 0.2 seconds stay below the limits of a tap, 8 pixels and 0.35 seconds.
  wheel.drag(103, 10.1)
  expect(wheel.release(10.2)).toBe(true)
  expect(rest(wheel)).toBe(place)
  wheel.grab(4000, 20)
  // About 87 rows at once, far past the last row, 19.
  wheel.drag(0, 20.1)
  wheel.release(20.1)
  expect(rest(wheel)).toBe(19)
})
