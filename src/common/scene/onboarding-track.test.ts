import { expect, it } from 'vitest'
import { OnboardingTrack, quadMatrix } from './onboarding-track'

const track = (changes: object) =>
  JSON.stringify({
    w: 100,
    h: 200,
    fps: 24,
    frames: 1,
    grids: { screen: { cols: 2, rows: 2 } },
    data: { screen: [[0, 0, 10, 0, 0, 20, 10, 20]] },
    ...changes,
  })

it('reads where things lie in the film', () => {
  const found = OnboardingTrack.parse(track({ grids: { screen: { cols: 2, rows: 2 }, pageL: { cols: 2, rows: 2 } } }))
  expect([found.width, found.bounds('screen'), found.bounds('pageL')]).toEqual([
    100,
    { left: 0, top: 0, right: 10, bottom: 20 },
    null,
  ])
})

it.each([
  ['not a track', '{}'],
  ['no size', track({ w: null })],
  ['a point that is no number', track({ data: { screen: [[0, 0, 10, 0, 0, 20, 10, null]] } })],
  ['no JSON', 'x'],
])('refuses %s', (_name, text) => {
  expect(() => OnboardingTrack.parse(text)).toThrow(Error)
})

it.each([
  [
    'the box itself',
    [
      [0, 0],
      [100, 0],
      [0, 50],
      [100, 50],
    ],
  ],
  [
    'a face seen from the side',
    [
      [10, 20],
      [80, 5],
      [15, 90],
      [95, 120],
    ],
  ],
])('lays a box onto %s', (_name, corners) => {
  const numbers = quadMatrix(100, 50, corners as never)!
    .match(/-?[\d.]+(e-?\d+)?/g)!
    .slice(1)
    .map(Number)
  const at = (x: number, y: number) => {
    const row = (place: number) => numbers[place]! * x + numbers[place + 4]! * y + numbers[place + 12]!
    return [row(0) / row(3), row(1) / row(3)]
  }
  // Its outermost part lies just outside.
  for (const [place, [x, y]] of [
    [0.2, 0.1],
    [99.8, 0.1],
    [0.2, 49.9],
    [99.8, 49.9],
  ].entries()) {
    expect(at(x!, y!)[0]).toBeCloseTo(corners[place]![0]!)
    expect(at(x!, y!)[1]).toBeCloseTo(corners[place]![1]!)
  }
})
