import type { Chance } from './chance.ts'

/** The height of a line of hills at each place from left to right. */
export type Ridge = (x: number) => number

/** Soft hills: a few waves of falling size, laid over each other. */
export function hills(chance: Chance, top: number, height: number, stretch = 1): Ridge {
  const waves = [1, 0.45, 0.2].map((share, index) => ({
    size: (height * share) / 1.65,
    pace: (chance.between(0.7, 1.3) * (index * 1.6 + 1)) / (130 * stretch),
    shift: chance.between(0, 7),
  }))
  return (x) =>
    waves.reduce((y, { size, pace, shift }) => y - size * (Math.sin(x * pace + shift) + 0.4), top + height / 2)
}

/** Mountains: a broken line between random summits and saddles. */
export function peaks(chance: Chance, top: number, height: number, width: number): Ridge {
  const corners: [number, number][] = []
  for (let x = -60, isSummit = chance.is(0.5); x < width + 120; x += chance.between(38, 92), isSummit = !isSummit)
    corners.push([x, isSummit ? top + chance.between(0, height * 0.45) : top + chance.between(height * 0.6, height)])
  return (x) => {
    const next = corners.findIndex(([cornerX]) => cornerX > x)
    const [x1, y1] = corners[next] ?? [x + 1, top + height]
    const [x0, y0] = corners[next - 1] ?? [x, y1]
    return y0 + ((y1 - y0) * (x - x0)) / (x1 - x0)
  }
}

export const number = (value: number) => `${Math.round(value * 10) / 10}`

export function line(ridge: Ridge, from: number, to: number, step = 6): string {
  let path = ''
  for (let x = from; x <= to; x += step) path += `${path ? 'L' : 'M'}${number(x)} ${number(ridge(x))}`
  return path
}

/** All that lies under the ridge, down to the floor. */
export const ground = (ridge: Ridge, width: number, floor: number) =>
  `${line(ridge, -6, width + 6)}L${width + 6} ${floor}L-6 ${floor}z`
