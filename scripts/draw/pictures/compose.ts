/*
 * Turns short descriptions in shares of the picture into SVG markup. The builders view and table
 * return a Picture at once, but look up the palette and draw only when its draw is called. Both
 * paint their ground first, a landscape from scene or a wall with a table, and then let place set
 * the motifs on it. The palette and the darkness of the picture decide the inks together, so that
 * motifs stand out from their ground.
 */
import { Chance } from '../chance.ts'
import type { Land } from '../lands.ts'
import { isDarkMood } from '../light.ts'
import { motif } from '../motifs/all-motifs.ts'
import { type Mood, mix, type Palette, paletteOf } from '../palettes.ts'
import { scene } from '../scene.ts'
import { halo, stand } from '../scenery.ts'

export interface Picture {
  /** Where it is kept, from the project's folder; the ending tells its kind. */
  readonly path: string
  /**
   * Width and height are in the same units as the coordinates that draw writes.
   */
  readonly width: number
  readonly height: number
  /**
   * Gives the shapes as a string; those of a table come without a root svg element around them.
   */
  readonly draw: () => string
}

/** A motif, where it stands and how tall it is, in shares of the picture. */
export type Thing = readonly [name: string, x: number, foot: number, size: number, inks?: 'dark' | 'light' | 'accent']

/**
 * Sets motifs in the order of the list, so a later one covers an earlier one where they overlap.
 */
function place(things: readonly Thing[], width: number, height: number, isDark: boolean, palette: Palette): string {
  const { paper, light, mid, deep, ink, accent } = palette
  // The halo comes in two parts: markup that goes into the picture once, before the motifs, and a
  // fill that each motif receives as g.
  const [haloWash, haloFill] = halo(accent)
  // The 'dark' tone depends on the ground: deep would vanish against the deep wall of a dark
  // table, so ink is used there with mid and accent. The other two tones are the same on any
  // ground.
  const inks = {
    dark: isDark ? { a: ink, b: mid, c: accent } : { a: deep, b: accent, c: paper },
    light: { a: paper, b: light, c: accent },
    accent: { a: accent, b: deep, c: paper },
  }
  // Only x is scaled by the width; foot and size both go by the height, so a motif keeps its
  // proportions in a wide banner. The ferry at 0.66, 0.8, 0.3 in 960 by 640 stands at 633.6, 512
  // and is 192 tall.
  const all = things.map(([name, x, foot, size, tone = 'dark']) =>
    stand(motif(name), x * width, foot * height, size * height, { ...inks[tone], g: haloFill }),
  )
  return haloWash + all.join('')
}

export interface View {
  readonly land: Land
  readonly mood: Mood
  readonly palette: string
  /**
   * Share of the height, measured from the top.
   */
  readonly horizon: number
  /**
   * x is a share of the width, y and size are shares of the height. Without a disc, scene is given
   * undefined.
   */
  readonly disc?: readonly [x: number, y: number, size: number]
  readonly things?: readonly Thing[]
}

/** A country with things in it. */
export const view = (
  path: string,
  width: number,
  height: number,
  { land, mood, palette: name, horizon, disc, things = [] }: View,
): Picture => ({
  path,
  width,
  height,
  // Each call makes a new Chance from the path, so that a second drawing starts from the same seed
  // as the first.
  draw: () => {
    const palette = paletteOf(name)
    const country = scene({
      land,
      mood,
      palette,
      width,
      height,
      chance: new Chance(path),
      horizon: horizon * height,
      disc: disc ? { x: disc[0] * width, y: disc[1] * height, size: disc[2] * height } : undefined,
    })
    // The mood, not the palette, decides here whether motifs take the inks for a dark ground.
    return country + place(things, width, height, isDarkMood(mood), palette)
  },
})

export interface Table {
  readonly palette: string
  /**
   * Changes wall, table and the 'dark' tone of motifs together; left out, it means a light
   * picture.
   */
  readonly isDark?: boolean
  /** How far down the table begins. */
  readonly edge: number
  readonly things: readonly Thing[]
}

/** Things on a table, before a wall with a round light on it. */
export const table = (
  path: string,
  width: number,
  height: number,
  { palette: name, isDark = false, edge, things }: Table,
): Picture => ({
  path,
  width,
  height,
  draw: () => {
    const palette = paletteOf(name)
    const { paper, light, mid, deep, ink } = palette
    const wall = isDark ? deep : light
    const top = edge * height
    // Only things whose foot is below the table's edge cast a shadow; one at or above it hangs or
    // leans and gets none. The ellipse is moved right by a tenth of the thing's height. For the
    // breakfast teapot, 302.4 tall at x 288, it is centred at 318.24, 576 with radii of about 145
    // and 18.
    const shadows = things
      .filter(([, , foot]) => foot > edge)
      .map(
        ([, x, foot, size]) =>
          `<ellipse cx="${x * width + size * height * 0.1}" cy="${foot * height}" rx="${size * height * 0.48}" ry="${size * height * 0.06}" style="fill:${ink};opacity:.22"/>`,
      )
      .join('')
    // The order matters: wall, round light, table, the pale strip along its edge, shadows, things.
    // The light may reach below the edge, and the table painted after it cuts it off: at breakfast
    // it would end near 583, while the table begins at 475.2.
    return `<path style="fill:${wall}" d="M0 0h${width}v${height}H0z"/><circle cx="${width * 0.56}" cy="${top * 0.62}" r="${height * 0.4}" style="fill:${mix(wall, paper, isDark ? 0.12 : 0.45)}"/>
      <path style="fill:${isDark ? ink : mid}" d="M0 ${top}h${width}v${height - top}H0z"/><path style="fill:${mix(isDark ? ink : mid, paper, 0.18)}" d="M0 ${top}h${width}v${height * 0.012}H0z"/>${shadows}${place(things, width, height, isDark, palette)}`
  },
})
