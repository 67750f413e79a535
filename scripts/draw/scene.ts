import type { Chance } from './chance.ts'
import { number } from './land.ts'
import { type Land, lands } from './lands.ts'
import { lightOf } from './light.ts'
import type { Motif } from './motifs/motif.ts'
import { type Mood, mix, type Palette } from './palettes.ts'
import { glints, halo, stand, stars, wash } from './scenery.ts'

export interface Scene {
  readonly land: Land
  readonly mood: Mood
  readonly palette: Palette
  readonly chance: Chance
  readonly width: number
  readonly height: number
  /** Where sky and land meet, from the top. */
  readonly horizon: number
  /** The motif that stands in it. */
  readonly hero?: { readonly motif: Motif; readonly x: number; readonly size: number }
  /** Sun or moon. */
  readonly disc?: { readonly x: number; readonly y: number; readonly size: number }
}

/** A country under a sky, for a whole page or for a window in it. */
export function scene({ land, mood, palette, chance, width, height, horizon, hero, disc }: Scene): string {
  const light = lightOf(mood, palette)
  const [skyWash, sky] = wash(light.sky, Math.min(1, horizon / height + 0.08))
  let drawing = `${skyWash}<path d="M0 0h${width}v${height}H0z" fill="${sky}"/>`
  if (mood === 'night' || land === 'space') drawing += stars(chance, width, horizon, palette.paper)
  if (disc) {
    const [haloWash, shine] = halo(light.disc)
    const circle = (size: number, fill: string) =>
      `<circle cx="${disc.x}" cy="${disc.y}" r="${size}" style="fill:${fill}"/>`
    drawing += haloWash + circle(disc.size * 2.1, shine) + circle(disc.size, light.disc)
  }
  const [country, stage] = lands[land]({
    chance,
    width,
    height,
    horizon,
    light,
    palette,
    disc: disc ?? { x: width * 0.6, size: 40 },
  })
  drawing += country
  if (!hero) return drawing

  const { paper, mid, deep, ink, accent } = palette
  const foot = stage(hero.x)
  const isOnWater = land === 'sea' || land === 'river'
  const body = isOnWater || land === 'city' || mood === 'winter' ? (light.isDark ? ink : deep) : light.near
  const inks = {
    a: land === 'space' ? paper : body,
    b: light.isDark ? mix(mid, accent, 0.35) : accent,
    c: light.isDark ? accent : paper,
  }
  const [haloWash, g] = halo(light.glow)
  const standing = haloWash + stand(hero.motif, hero.x, foot + 3, hero.size, { ...inks, g })
  if (!isOnWater) return drawing + standing
  if (!hero.motif.floats) {
    // What can't swim gets an islet.
    const [left, wide] = [hero.x - hero.size * 0.75, hero.size * 1.5]
    const islet = `M${number(left)} ${number(foot + 8)}q${number(wide * 0.2)} -16 ${number(wide / 2)} -16t${number(wide / 2)} 16z`
    return `${drawing}${standing}<path d="${islet}" style="fill:${light.isDark ? ink : deep}"/>`
  }
  const mirrored = stand(hero.motif, hero.x, foot, hero.size, inks)
  return `${drawing}<g transform="translate(0 ${number(foot * 2 - 4)}) scale(1 -1)" opacity=".22">${mirrored}</g>${standing}${glints(chance, hero.x, foot - 1, foot + hero.size * 0.45, hero.size * 0.8, light.glow)}`
}
