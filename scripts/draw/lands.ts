/*
 * Paints the land of a scene in several kinds and finds the kind that suits an idea. A painter
 * takes a field and returns its drawing together with a ridge on which something can stand. Layers
 * are added from far to near, so the nearer ones hide the feet of those behind, and their colours
 * come from the light by depth. Heights are counted downwards from the top, so a larger number is
 * lower on the page. All painters draw on the chance of the field, directly or through their
 * helpers.
 */
import type { Chance } from './chance.ts'
import { ground, hills, line, peaks, type Ridge } from './land.ts'
import type { Light } from './light.ts'
import { mix, type Palette } from './palettes.ts'
import { fresh, glints, roofs, trees, washed } from './scenery.ts'

export interface Field {
  readonly chance: Chance
  readonly width: number
  readonly height: number
  /** Where sky and land meet, from the top. */
  readonly horizon: number
  readonly light: Light
  readonly palette: Palette
  /** Where sun or moon stand, for their light on the water. */
  readonly disc: { readonly x: number; readonly size: number }
}

/** What it paints, and the ridge on which something can stand. */
type Painted = readonly [drawing: string, stage: Ridge]

/**
 * Both from and tall are shares of the land below the horizon. With the horizon at 300 and the
 * height at 700, from 0.5 starts the hills at 500 and tall 0.1 makes them 40 high; a negative from
 * starts above the horizon.
 */
const soft = ({ chance, horizon, height }: Field, from: number, tall: number, stretch?: number) =>
  hills(chance, horizon + (height - horizon) * from, (height - horizon) * tall, stretch)

const rolling =
  (count: number, isForest: boolean) =>
  (field: Field): Painted => {
    const { chance, width, height, light } = field
    let all = ''
    let stage: Ridge = () => height
    for (let i = 0; i < count; i++) {
      // Runs from just above 0 to exactly 1 at the last ridge: for four ridges 0.3 / 3.3 is 0.09
      // and 3.3 / 3.3 is 1.
      const depth = (i + 0.3) / (count - 0.7)
      const ridge = soft(field, (0.92 * i) / count, 0.3 - i * 0.03, 1 + i * 0.25)
      // Trees go in before their own ridge, so the ground washed over them afterwards hides their
      // feet.
      if (isForest) all += trees(chance, ridge, width, 34 + i * 24, light.leaves(depth), 1)
      else if (i > 0 && i < 3 && chance.is(0.75))
        all += trees(chance, ridge, width, 18 + i * 12, light.leaves(depth), chance.between(1.6, 4))
      all += washed(ground(ridge, width, height), light.haze(depth))
      // After the loop this is the nearest ridge, the one no other layer covers.
      stage = ridge
    }
    return [all, stage]
  }

function mountains(field: Field): Painted {
  const { chance, width, height, horizon, light, palette } = field
  const deepness = height - horizon
  let all = ''
  // The far range starts higher and fainter than the near one. With 400 units of land their tops
  // lie 152 and 40 above the horizon.
  for (const [depth, from] of [
    [0.05, 0.38],
    [0.3, 0.1],
  ] as const) {
    const top = horizon - deepness * from
    const rock = ground(peaks(chance, top, deepness * 0.5, width), width, height)
    // Each range needs a clip id of its own, or one range's snow would be cut to the other's
    // outline.
    const clip = fresh('snow')
    // Snow lies where the line is high, with a ragged edge.
    const snow = line((x) => top + deepness * 0.21 + 14 * Math.abs(((x / 17) % 2) - 1) - 8, -6, width + 6, 8.5)
    // With 400 units of land the snow line runs about 76 to 90 below the top. Summits lie 0 to 90
    // below it and saddles 120 to 200, so the saddles stay bare.
    all += `${washed(rock, light.haze(depth))}<clipPath id="${clip}"><path d="${rock}"/></clipPath>`
    // The snow shape is closed above the picture and so includes the sky; the clip leaves just the
    // part that lies on rock.
    all += `<path clip-path="url(#${clip})" d="${snow}V-9H-6z" style="fill:${mix(palette.paper, light.sky[2], light.isDark ? 0.35 : 0)};opacity:.9"/>`
  }
  // Low hills go in front of the mountains, and they supply the stage, not the summits.
  const [before, stage] = rolling(4, false)(field)
  return [all + before, stage]
}

const shore =
  (isRiver: boolean) =>
  (field: Field): Painted => {
    const { chance, width, height, horizon, light, palette, disc } = field
    const deepness = height - horizon
    // The far bank reaches 2 units below the horizon, and the water painted later overlaps it, so
    // no gap shows between them.
    let all = washed(ground(soft(field, -0.16, 0.18, 1.4), width, horizon + 2), light.haze(0.12))
    if (isRiver) {
      const nearer = soft(field, -0.06, 0.12)
      all +=
        washed(ground(nearer, width, horizon + 2), light.haze(0.4)) +
        trees(chance, nearer, width, 26, light.at(0.45), 1.3)
    }
    // Water mirrors the sky: the horizon colour lies at the far edge and the middle sky colour
    // towards the foot.
    const water = [mix(light.sky[2], light.at(0.2), 0.35), mix(light.sky[1], light.at(0.7), light.isDark ? 0.55 : 0.4)]
    all += washed(`M0 ${horizon}h${width}v${deepness}H0z`, water)
    all += glints(chance, disc.x, horizon, height, disc.size * 1.5, light.disc)
    // Loose glints in nine steps down the water; the width passed grows from 42 to 138, as nearer
    // ones look larger.
    for (let i = 1; i < 10; i++) {
      const y = horizon + (deepness * i) / 9
      all += glints(chance, chance.between(0, width), y, y + 6, 30 + i * 12, mix(light.sky[2], palette.paper, 0.4))
    }
    // Water gives a level stage, a little past halfway from the horizon to the floor.
    return [all, () => horizon + deepness * 0.55]
  }

function city({ chance, width, height, horizon, light }: Field): Painted {
  const deepness = height - horizon
  // Units of 46, 74 and 120 make the rows of roofs larger the nearer they are.
  const row = (from: number, unit: number, depth: number, lit: string) =>
    roofs(chance, { top: horizon + deepness * from, floor: height, width, unit }, light.at(depth), lit)
  // The far windows are mixed towards the colour of the land, so that they shine less than the
  // near ones.
  const far = row(-0.07, 46, 0.1, mix(light.glow, light.at(0.1), 0.35))
  return [far + row(0.24, 74, 0.5, light.glow) + row(0.66, 120, 1, light.glow), () => horizon + deepness * 0.66]
}

function dunes(field: Field): Painted {
  const { width, height, light, palette } = field
  let all = ''
  let stage: Ridge = () => height
  for (const [i, depth] of [0.1, 0.4, 0.7, 1].entries()) {
    const crest = soft(field, i / 4.4, 0.24, 1.7)
    const shade = soft(field, i / 4.4 + 0.13, 0.2, 0.9)
    const color = light.at(depth)
    const lit = mix(color, palette.light, light.isDark ? 0.1 : 0.42)
    // The whole dune is painted lit first, and the shaded side is laid over it.
    all += washed(ground(crest, width, height), [lit, mix(lit, color, 0.5)])
    // The larger value is the lower line, so the shade never rises above the crest: with the crest
    // at 400 and the shade at 380 it starts at 400.
    all += washed(
      ground((x) => Math.max(crest(x), shade(x)), width, height),
      [color, mix(color, palette.light, 0.12)],
    )
    stage = crest
  }
  return [all, stage]
}

function plain(field: Field): Painted {
  const { chance, width, height, light, palette } = field
  let all = ''
  let stage: Ridge = () => height
  for (const [i, depth] of [0.05, 0.2, 0.45, 0.75, 1].entries()) {
    // The power crowds the strips near the horizon and spreads them below: they start at shares of
    // 0, 0.09, 0.25, 0.46 and 0.72.
    const ridge = soft(field, (i / 5) ** 1.5, 0.07 * (i + 1), 2.2)
    const sown = [mix(light.at(depth), palette.accent, light.isDark ? 0.12 : 0.3), light.at(depth)]
    all += washed(ground(ridge, width, height), i % 2 ? light.haze(depth) : sown)
    if (i === 1) all += trees(chance, ridge, width, 22, light.at(0.6), 3)
    stage = ridge
  }
  return [all, stage]
}

function planet({ chance, width, height, horizon, palette: { light, mid, deep, ink } }: Field): Painted {
  const deepness = height - horizon
  // The edge is highest at 0.35 of the width, where it lies 0.3 of the land below the horizon, and
  // it sinks to about 0.68 at the right side.
  const curve: Ridge = (x) => horizon + deepness * (0.3 + ((x - width * 0.35) / width) ** 2 * 0.9)
  let all = washed(ground(curve, width, height), [mix(mid, light, 0.4), deep, ink])
  for (let i = 0; i < 9; i++) {
    const x = chance.between(0, width)
    const size = chance.between(8, 34)
    const y = curve(x) + chance.between(30, deepness * 0.6)
    // Flattened to 0.3 of their width, the craters look as if seen at a slant.
    all += `<ellipse cx="${x}" cy="${y}" rx="${size}" ry="${size * 0.3}" style="fill:${ink};opacity:.28"/>`
  }
  return [all, curve]
}

/**
 * The keys make up the type Land, so a new painter entered here is a valid land at once; landOf
 * finds it only with a line in called.
 */
export const lands = {
  hills: rolling(4, false),
  forest: rolling(5, true),
  peaks: mountains,
  sea: shore(false),
  river: shore(true),
  city,
  dunes,
  plain,
  space: planet,
}
export type Land = keyof typeof lands

/**
 * The first match wins, so the order settles ideas with several words: a ferry in a city gives
 * river. Words count whole, so airport is no port. An idea without a match falls back to hills.
 */
const called: readonly [Land, RegExp][] = [
  ['space', /\b(space|planet|orbit|star(ship)?|galaxy|asteroid|satellite|mars)\b/],
  ['sea', /\b(sea|ocean|coast|shore|island|lighthouse|harbou?r|ship|sail|whale|wave|tide|port|bay)s?\b/],
  ['river', /\b(river|ferry|boat|lake|canal|pond|stream|bridge|delta|flood)s?\b/],
  ['city', /\b(city|street|town|roof|tram|alley|apartment|window|neon|market|metro|hotel|café|building)s?\b/],
  ['dunes', /\b(desert|dune|sand|oasis|caravan|camel)s?\b/],
  ['peaks', /\b(mountain|peak|summit|alps|glacier|pass|cliff)s?\b/],
  ['forest', /\b(forest|wood|pine|taiga|wolf|fox|deer|owl)s?\b/],
  ['plain', /\b(field|plain|steppe|train|railway|road|wheat|farm|orchard|village|horse)s?\b/],
]

/** The country that a line of plain English speaks of. */
export const landOf = (idea: string): Land => called.find(([, words]) => words.test(idea.toLowerCase()))?.[0] ?? 'hills'
