import type { Chance } from './chance.ts'
import { number, type Ridge } from './land.ts'
import type { Motif } from './motifs/motif.ts'

let named = 0
/** A name that no other drawing on the page has. */
export const fresh = (kind: string) => `${kind}${named++}`

/** A fill that goes from one colour at the top to others below: its definition, and how it is asked for. */
export function wash(colors: readonly string[], to = 1): [definition: string, fill: string] {
  const id = fresh('wash')
  const stops = colors.map(
    (color, i) => `<stop offset="${(to * i) / (colors.length - 1)}" style="stop-color:${color}"/>`,
  )
  return [`<linearGradient id="${id}" x2="0" y2="1">${stops.join('')}</linearGradient>`, `url(#${id})`]
}

/** The shine around a light, fading outwards. */
export function halo(color: string): [definition: string, fill: string] {
  const id = fresh('halo')
  const stops = [
    [0, 0.6],
    [0.35, 0.25],
    [1, 0],
  ].map(([offset, opacity]) => `<stop offset="${offset}" style="stop-color:${color};stop-opacity:${opacity}"/>`)
  return [`<radialGradient id="${id}">${stops.join('')}</radialGradient>`, `url(#${id})`]
}

export function washed(path: string, colors: readonly string[]): string {
  const [definition, fill] = wash(colors)
  return `${definition}<path d="${path}" fill="${fill}"/>`
}

/** The colours of a motif's roles; `g`, the halo around its lights, may be left out. */
export interface Inks {
  readonly a: string
  readonly b: string
  readonly c: string
  readonly g?: string
}

/** Puts a motif so that it stands with its foot at the place. */
export function stand(
  { drawing }: Motif,
  x: number,
  foot: number,
  size: number,
  { a, b, c, g = 'none' }: Inks,
): string {
  const place = `translate(${number(x - size / 2)} ${number(foot - size * 0.96)}) scale(${size / 100})`
  return `<g transform="${place}" style="--a:${a};--b:${b};--c:${c};--g:${g}">${drawing}</g>`
}

export function stars(chance: Chance, width: number, floor: number, color: string): string {
  let all = ''
  for (let i = 0; i < (width * floor) / 3200; i++) {
    const [x, y] = [chance.between(0, width), chance.next() ** 1.4 * floor]
    all += `<circle cx="${number(x)}" cy="${number(y)}" r="${number(chance.between(0.6, 1.9))}" opacity="${number(chance.between(0.4, 1))}"/>`
  }
  return `<g style="fill:${color}">${all}</g>`
}

/** Firs along a ridge; the sparser, the higher the last number. */
export function trees(chance: Chance, ridge: Ridge, width: number, size: number, color: string, apart: number): string {
  let all = ''
  for (let x = chance.between(-10, 10); x < width + 10; x += size * chance.between(0.28, 0.75) * apart) {
    const tall = size * chance.between(0.6, 1.15)
    const half = tall * 0.2
    const branch = `l${number(half * 0.6)} ${number(tall * 0.58)}`
    all += `M${number(x)} ${number(ridge(x) + 4 - tall)}l${number(half * 0.7)} ${number(tall * 0.42)}h${number(-half * 0.25)}${branch}`
    all += `h${number(-half * 2.1)}l${number(half * 0.6)} ${number(-tall * 0.58)}h${number(-half * 0.25)}z`
  }
  return `<path d="${all}" style="fill:${color}"/>`
}

/** A row of houses, some of their windows lit. */
export function roofs(
  chance: Chance,
  { top, floor, width, unit }: { top: number; floor: number; width: number; unit: number },
  color: string,
  lit: string,
): string {
  let walls = ''
  let windows = ''
  const pane = unit * 0.13
  for (let x = chance.between(-unit, 0); x < width; ) {
    const wide = unit * chance.between(0.7, 1.5)
    const y = top + unit * chance.between(0, 1.1)
    const rise = wide * 0.34
    const [third, half] = [number(wide * 0.3), number(wide / 2)]
    const roof = chance.pick([
      `h${number(wide)}`,
      `l${half} ${number(-rise)}l${half} ${number(rise)}`,
      `l${half} ${number(-rise)}l${half} ${number(rise)}`,
      `h${third}v${number(-rise)}h${number(wide * 0.4)}v${number(rise)}h${third}`,
    ])
    walls += `M${number(x)} ${number(y)}${roof}V${floor}H${number(x)}z`
    if (chance.is(0.5))
      walls += `M${number(x + wide * 0.68)} ${number(y - rise * 1.3)}h${number(unit * 0.12)}V${number(y + 4)}h${number(-unit * 0.12)}z`
    for (let wy = y + pane * 1.2; wy < floor - pane; wy += pane * 2.5)
      for (let wx = x + pane; wx < x + wide - pane * 1.5; wx += pane * 2.1)
        if (chance.is(0.3))
          windows += `M${number(wx)} ${number(wy)}h${number(pane)}v${number(pane * 1.35)}h${number(-pane)}z`
    x += wide + (chance.is(0.15) ? unit * 0.2 : 0)
  }
  return `<path d="${walls}" style="fill:${color}"/><path d="${windows}" style="fill:${lit}"/>`
}

/** Light that lies in strips on water, widest near the eye. */
export function glints(chance: Chance, x: number, top: number, floor: number, spread: number, color: string): string {
  let all = ''
  for (let y = top + 5; y < floor; y += 5 + (y - top) * 0.05) {
    const wide = spread * (0.5 + (y - top) / (floor - top)) * chance.between(0.25, 1)
    all += `M${number(x + chance.between(-0.35, 0.35) * spread - wide / 2)} ${number(y)}h${number(wide)}`
  }
  return `<path d="${all}" style="fill:none;stroke:${color};stroke-width:2.2;stroke-linecap:round;opacity:.85"/>`
}
