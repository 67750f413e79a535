import type { Chance } from './chance.ts'
import { ground, hills, line, number, peaks, type Ridge } from './land.ts'
import type { Motif } from './motifs/motif.ts'
import { type Mood, mix, type Palette } from './palettes.ts'

export type Land = 'hills' | 'peaks' | 'sea' | 'river' | 'city' | 'forest' | 'dunes' | 'plain' | 'space'

const lands: readonly [Land, RegExp][] = [
  ['space', /\b(space|planet|orbit|star(ship)?|galaxy|moon base|asteroid|satellite|mars)\b/],
  ['sea', /\b(sea|ocean|coast|shore|island|lighthouse|harbou?r|ship|sail|whale|wave|tide|port|bay)s?\b/],
  ['river', /\b(river|ferry|boat|lake|canal|pond|stream|bridge|delta|flood)s?\b/],
  ['city', /\b(city|street|town|roof|tram|alley|apartment|window|neon|market|metro|hotel|café|building)s?\b/],
  ['dunes', /\b(desert|dune|sand|oasis|caravan|camel)s?\b/],
  ['peaks', /\b(mountain|peak|summit|alps|glacier|pass|cliff)s?\b/],
  ['forest', /\b(forest|wood|pine|taiga|wolf|fox|deer|owl)s?\b/],
  ['plain', /\b(field|plain|steppe|train|railway|road|wheat|farm|orchard|village|horse)s?\b/],
]

export const landOf = (idea: string): Land => lands.find(([, words]) => words.test(idea.toLowerCase()))?.[0] ?? 'hills'

export interface Scene {
  readonly land: Land
  readonly mood: Mood
  readonly palette: Palette
  readonly chance: Chance
  readonly width: number
  readonly height: number
  /** Where sky and land meet, from the top. */
  readonly horizon: number
  /** The motif that stands in it, with its place and size; the sun or moon likewise. */
  readonly hero?: { readonly motif: Motif; readonly x: number; readonly size: number; readonly y?: number }
  readonly disc?: { readonly x: number; readonly y: number; readonly size: number } | null
}

interface Light {
  readonly sky: readonly [string, string, string]
  readonly far: string
  readonly near: string
  readonly disc: string
  readonly glow: string
}

export const isDarkMood = (mood: Mood) => mood === 'night' || mood === 'dusk'

export function lightOf(mood: Mood, { paper, light, mid, deep, ink, accent }: Palette): Light {
  switch (mood) {
    case 'night':
      return {
        sky: [ink, deep, mix(mid, light, 0.35)],
        far: mix(mid, deep, 0.35),
        near: ink,
        disc: paper,
        glow: accent,
      }
    case 'dusk':
      return { sky: [deep, mid, light], far: mix(mid, deep, 0.45), near: ink, disc: accent, glow: accent }
    case 'dawn':
      return {
        sky: [mix(paper, light, 0.25), mix(paper, light, 0.5), light],
        far: mix(light, mid, 0.6),
        near: deep,
        disc: accent,
        glow: paper,
      }
    case 'winter':
      return {
        sky: [mix(light, paper, 0.3), light, paper],
        far: mix(light, mid, 0.45),
        near: paper,
        disc: accent,
        glow: accent,
      }
    case 'summer':
      return {
        sky: [light, mix(light, paper, 0.45), paper],
        far: mix(light, mid, 0.75),
        near: deep,
        disc: accent,
        glow: paper,
      }
    default:
      return {
        sky: [mix(paper, light, 0.45), mix(paper, light, 0.2), paper],
        far: mix(light, mid, 0.55),
        near: deep,
        disc: accent,
        glow: paper,
      }
  }
}

let named = 0
/** A name that no other drawing on the page has. */
export const fresh = (kind: string) => `${kind}${named++}`

/** A fill that goes from one colour at the top to others below. */
function wash(colors: readonly string[], from = 0, to = 1): [string, string] {
  const id = fresh('wash')
  const stops = colors.map(
    (color, i) => `<stop offset="${from + ((to - from) * i) / (colors.length - 1)}" style="stop-color:${color}"/>`,
  )
  return [`<linearGradient id="${id}" x2="0" y2="1">${stops.join('')}</linearGradient>`, `url(#${id})`]
}

export function halo(color: string): [string, string] {
  const id = fresh('halo')
  return [
    `<radialGradient id="${id}"><stop style="stop-color:${color};stop-opacity:.6"/><stop offset=".35" style="stop-color:${color};stop-opacity:.25"/><stop offset="1" style="stop-color:${color};stop-opacity:0"/></radialGradient>`,
    `url(#${id})`,
  ]
}

/** Puts a motif so that it stands with its foot at the place. */
export function stand(
  motif: Motif,
  x: number,
  foot: number,
  size: number,
  colors: { a: string; b: string; c: string; g?: string },
  more = '',
) {
  const { a, b, c, g = 'none' } = colors
  const scale = size / 100
  return `<g transform="translate(${number(x - size / 2)} ${number(foot - size * 0.96)}) scale(${scale})" style="--a:${a};--b:${b};--c:${c};--g:${g}" ${more}>${motif.drawing}</g>`
}

function stars(chance: Chance, width: number, floor: number, color: string) {
  let all = ''
  for (let i = 0; i < (width * floor) / 3200; i++) {
    const y = chance.next() ** 1.4 * floor
    all += `<circle cx="${number(chance.between(0, width))}" cy="${number(y)}" r="${number(chance.between(0.6, 1.9))}" opacity="${number(chance.between(0.4, 1))}"/>`
  }
  return `<g style="fill:${color}">${all}</g>`
}

function trees(chance: Chance, ridge: Ridge, width: number, size: number, color: string, density: number) {
  let all = ''
  for (let x = chance.between(-10, 10); x < width + 10; x += size * chance.between(0.28, 0.75) * density) {
    const tall = size * chance.between(0.6, 1.15)
    const foot = ridge(x) + 4
    const half = tall * 0.2
    all += `M${number(x)} ${number(foot - tall)}l${number(half * 0.7)} ${number(tall * 0.42)}h${number(-half * 0.25)}l${number(half * 0.6)} ${number(tall * 0.58)}h${number(-half * 2.1)}l${number(half * 0.6)} ${number(-tall * 0.58)}h${number(-half * 0.25)}z`
  }
  return `<path d="${all}" style="fill:${color}"/>`
}

function roofs(chance: Chance, top: number, floor: number, width: number, unit: number, color: string, lit: string) {
  let walls = ''
  let windows = ''
  for (let x = chance.between(-unit, 0); x < width; ) {
    const wide = unit * chance.between(0.7, 1.5)
    const y = top + unit * chance.between(0, 1.1)
    const roof = chance.pick(['flat', 'gable', 'gable', 'step'])
    const rise = wide * 0.34
    if (roof === 'gable')
      walls += `M${number(x)} ${number(y)}l${number(wide / 2)} ${number(-rise)}l${number(wide / 2)} ${number(rise)}V${floor}H${number(x)}z`
    else if (roof === 'step')
      walls += `M${number(x)} ${number(y)}h${number(wide * 0.3)}v${number(-rise)}h${number(wide * 0.4)}v${number(rise)}h${number(wide * 0.3)}V${floor}H${number(x)}z`
    else walls += `M${number(x)} ${number(y)}h${number(wide)}V${floor}H${number(x)}z`
    if (chance.is(0.5))
      walls += `M${number(x + wide * 0.68)} ${number(y - rise * 1.3)}h${number(unit * 0.12)}V${number(y + 4)}h${number(-unit * 0.12)}z`
    const pane = unit * 0.13
    for (let wy = y + pane * 1.2; wy < floor - pane; wy += pane * 2.5)
      for (let wx = x + pane; wx < x + wide - pane * 1.5; wx += pane * 2.1)
        if (chance.is(0.3))
          windows += `M${number(wx)} ${number(wy)}h${number(pane)}v${number(pane * 1.35)}h${number(-pane)}z`
    x += wide + (chance.is(0.15) ? unit * 0.2 : 0)
  }
  return `<path d="${walls}" style="fill:${color}"/><path d="${windows}" style="fill:${lit}"/>`
}

/** Light that lies in strips on water, widest near the eye. */
function glints(chance: Chance, x: number, top: number, floor: number, spread: number, color: string) {
  let all = ''
  for (let y = top + 5; y < floor; y += 5 + (y - top) * 0.05) {
    const wide = spread * (0.5 + (y - top) / (floor - top)) * chance.between(0.25, 1)
    all += `M${number(x + chance.between(-0.35, 0.35) * spread - wide / 2)} ${number(y)}h${number(wide)}`
  }
  return `<path d="${all}" style="fill:none;stroke:${color};stroke-width:2.2;stroke-linecap:round;opacity:.85"/>`
}

/** A country under a sky, for a whole page or for a window in it. */
export function scene({ land, mood, palette, chance, width, height, horizon, hero, disc }: Scene): string {
  const { sky, far, near, disc: discColor, glow } = lightOf(mood, palette)
  const isDark = isDarkMood(mood)
  const isSnowy = mood === 'winter'
  const { paper, light, mid, deep, ink, accent } = palette
  const parts: string[] = []
  const fill = (path: string, colors: readonly string[]) => {
    const [definition, url] = wash(colors)
    parts.push(`${definition}<path d="${path}" fill="${url}"/>`)
  }
  const at = (depth: number) => (isSnowy ? mix(far, near, depth) : mix(far, near, depth ** 0.9))
  const hazy = (depth: number) => [at(depth), mix(at(depth), sky[2], isSnowy ? 0.1 : 0.32 * (1 - depth))]

  const [skyWash, skyFill] = wash(sky, 0, Math.min(1, horizon / height + 0.08))
  parts.push(`${skyWash}<path d="M0 0h${width}v${height}H0z" fill="${skyFill}"/>`)
  if (mood === 'night' || land === 'space') parts.push(stars(chance, width, horizon, paper))
  if (disc) {
    const [haloWash, haloFill] = halo(discColor)
    parts.push(
      `${haloWash}<circle cx="${disc.x}" cy="${disc.y}" r="${disc.size * 2.1}" fill="${haloFill}"/><circle cx="${disc.x}" cy="${disc.y}" r="${disc.size}" style="fill:${discColor}"/>`,
    )
  }

  const deepness = height - horizon
  const soft = (top: number, tall: number, stretch?: number) => hills(chance, top, tall, stretch)
  let stage: Ridge = () => height - 40
  const isWater = land === 'sea' || land === 'river'
  const water = (top: number) => {
    const [definition, url] = wash([mix(sky[2], at(0.2), 0.35), mix(sky[1], at(0.7), isDark ? 0.55 : 0.4)])
    parts.push(`${definition}<path d="M0 ${top}h${width}v${height - top}H0z" fill="${url}"/>`)
    parts.push(
      glints(chance, disc?.x ?? width * 0.6, top, height, disc ? disc.size * 1.5 : 60, disc ? discColor : paper),
    )
    for (let i = 0; i < 9; i++) {
      const y = top + (deepness * (i + 1)) / 9
      parts.push(glints(chance, chance.between(0, width), y, y + 6, 40 + i * 12, mix(sky[2], paper, 0.4)))
    }
  }

  if (land === 'peaks') {
    for (const [depth, top, tall] of [
      [0.05, 0.62, 0.5],
      [0.3, 0.9, 0.5],
    ] as const) {
      const ridge = peaks(chance, horizon - deepness * (1 - top), deepness * tall, width)
      fill(ground(ridge, width, height), hazy(depth))
      // Snow lies where the line is high.
      const snowline = horizon - deepness * (1 - top) + deepness * tall * 0.42
      const clip = fresh('snow')
      parts.push(
        `<clipPath id="${clip}"><path d="${ground(ridge, width, height)}"/></clipPath><path clip-path="url(#${clip})" d="${line((x) => snowline + 14 * Math.abs(((x / 17) % 2) - 1) - 8, -6, width + 6, 8.5)}V-9H-6z" style="fill:${mix(paper, sky[2], isDark ? 0.35 : 0)};opacity:.9"/>`,
      )
    }
  }
  if (land === 'city') {
    parts.push(roofs(chance, horizon - 20, height, width, 46, at(0.1), mix(glow, at(0.1), 0.35)))
    parts.push(roofs(chance, horizon + deepness * 0.24, height, width, 74, at(0.5), glow))
    stage = () => horizon + deepness * 0.66
    parts.push(roofs(chance, horizon + deepness * 0.66, height, width, 120, at(1), glow))
  } else if (land === 'dunes') {
    for (const [i, depth] of [0.1, 0.4, 0.7, 1].entries()) {
      const ridge = soft(horizon + (deepness * i) / 4.4, deepness * 0.24, 1.7)
      const shade = soft(horizon + (deepness * i) / 4.4 + deepness * 0.13, deepness * 0.2, 0.9)
      const lit = mix(at(depth), light, isDark ? 0.1 : 0.42)
      fill(ground(ridge, width, height), [lit, mix(lit, at(depth), 0.5)])
      fill(
        ground((x) => Math.max(ridge(x), shade(x)), width, height),
        [at(depth), mix(at(depth), light, 0.12)],
      )
      stage = ridge
    }
  } else if (isWater) {
    const shore = soft(horizon - deepness * 0.16, deepness * 0.18, 1.4)
    fill(ground(shore, width, horizon + 2), hazy(0.12))
    if (land === 'river') {
      const nearer = soft(horizon - deepness * 0.06, deepness * 0.12)
      fill(ground(nearer, width, horizon + 2), hazy(0.4))
      parts.push(trees(chance, nearer, width, 26, at(0.45), 1.3))
    }
    water(horizon)
    stage = () => horizon + deepness * (hero?.y ?? 0.55)
  } else if (land === 'plain') {
    const rows = [0.05, 0.2, 0.45, 0.75, 1]
    for (const [i, depth] of rows.entries()) {
      const ridge = soft(horizon + deepness * (i / rows.length) ** 1.5, deepness * 0.07 * (i + 1), 2.2)
      fill(ground(ridge, width, height), i % 2 ? hazy(depth) : [mix(at(depth), accent, isDark ? 0.12 : 0.3), at(depth)])
      if (i === 1) parts.push(trees(chance, ridge, width, 22, at(0.6), 3))
      stage = ridge
    }
  } else if (land === 'space') {
    const curve: Ridge = (x) => horizon + deepness * 0.3 + ((x - width * 0.35) / width) ** 2 * deepness * 0.9
    fill(ground(curve, width, height), [mix(mid, light, 0.4), deep, ink])
    for (let i = 0; i < 9; i++) {
      const x = chance.between(0, width)
      const y = curve(x) + chance.between(30, deepness * 0.6)
      const size = chance.between(8, 34)
      parts.push(
        `<ellipse cx="${number(x)}" cy="${number(y)}" rx="${number(size)}" ry="${number(size * 0.3)}" style="fill:${ink};opacity:.28"/>`,
      )
    }
    stage = curve
  } else {
    const layers = land === 'forest' ? 5 : 4
    for (let i = 0; i < layers; i++) {
      const depth = (i + 0.3) / (layers - 0.7)
      const ridge = soft(horizon + deepness * 0.92 * (i / layers), deepness * (0.3 - i * 0.03), 1 + i * 0.25)
      const treeColor = isSnowy ? mix(mid, deep, depth) : at(Math.min(1, depth + 0.08))
      if (land === 'forest') parts.push(trees(chance, ridge, width, 34 + i * 24, treeColor, 1))
      else if (i > 0 && i < 3 && chance.is(0.75))
        parts.push(trees(chance, ridge, width, 18 + i * 12, treeColor, chance.between(1.6, 4)))
      fill(ground(ridge, width, height), hazy(depth))
      stage = ridge
    }
  }

  if (hero) {
    const foot = stage(hero.x)
    const [haloWash, haloFill] = halo(glow)
    const body = isSnowy || land === 'city' || land === 'space' || isWater ? (isDark ? ink : deep) : near
    const colors = {
      a: land === 'space' ? paper : body,
      b: isDark ? mix(mid, accent, 0.35) : accent,
      c: isDark ? accent : paper,
      g: haloFill,
    }
    if (isWater) {
      parts.push(
        `<g transform="translate(0 ${number(foot * 2 - 4)}) scale(1 -1)" opacity=".22">${stand(hero.motif, hero.x, foot, hero.size, { ...colors, g: 'none' })}</g>`,
      )
      parts.push(haloWash, stand(hero.motif, hero.x, foot + 2, hero.size, colors))
      parts.push(glints(chance, hero.x, foot - 1, foot + hero.size * 0.45, hero.size * 0.8, glow))
    } else parts.push(haloWash, stand(hero.motif, hero.x, foot + 3, hero.size, colors))
  }
  return parts.join('')
}
