/*
 * Draws a country into the upper part of the page and cuts it to the shape of an opening, on a
 * ground of one flat colour that carries the lettering below. The idea is read twice: its words
 * choose the land, and they may also call for a certain opening. If they call for none, chance
 * picks one.
 */
import type { Book, Cover } from '../book.ts'
import { landOf } from '../lands.ts'
import { mix } from '../palettes.ts'
import { scene } from '../scene.ts'
import { fresh } from '../scenery.ts'

/**
 * The path of a round-headed arch whose box starts at x y. For 110, 60, 280, 400 it rises from 460
 * to 200 and closes with a half circle of radius 140, whose top is at 60.
 */
const arch = (x: number, y: number, wide: number, tall: number) =>
  `M${x} ${y + tall}V${y + wide / 2}a${wide / 2} ${wide / 2} 0 0 1 ${wide} 0V${y + tall}z`

/**
 * These shapes lie between 50 and 460 down the page. The scene behind them is 470 high, so one
 * that reached lower would show bare ground at its foot.
 */
const openings: Record<string, string> = {
  arch: arch(110, 60, 280, 400),
  circle: 'M250 60a190 190 0 1 1 0 380 190 190 0 1 1 0-380z',
  arcade: arch(56, 110, 118, 340) + arch(191, 60, 118, 390) + arch(326, 110, 118, 340),
  keyhole: 'M250 56a118 118 0 0 1 62 218l50 186H138l50-186A118 118 0 0 1 250 56z',
  window: 'M92 56h150v196H92zM258 56h150v196H258zM92 268h150v186H92zM258 268h150v186H258z',
  drop: 'M250 50c40 80 136 170 136 270a136 136 0 0 1-272 0C114 220 210 130 250 50z',
  strips: 'M60 140h62v310H60zM139 90h62v360h-62zM218 56h62v394h-62zM297 90h62v360h-62zM376 140h62v310h-62z',
}

/**
 * The first match wins, so the order matters: "the secret door" gets a keyhole, not an arch.
 */
const fitting: readonly [string, RegExp][] = [
  ['keyhole', /\b(key|lock|secret)/],
  ['arch', /\b(door|gate|arch)/],
  ['window', /\bwindow/],
  ['drop', /\b(rain|tear|drop|ink)/],
  ['circle', /\b(moon|planet|well|lens|telescope|eye)/],
  ['arcade', /\b(monastery|church|palace|cloister)/],
]

/** One flat colour with an opening through which a country is seen. */
export function opening({ title, author, language, idea, mood, palette, motifs, chance }: Book): Cover {
  const { paper, light, mid, deep, ink } = palette
  const called = fitting.find(([, words]) => words.test(idea))?.[0]
  // The keyhole is missing from this list and appears only when the words call for it.
  const shape = openings[called ?? chance.pick(['arch', 'circle', 'arcade', 'strips', 'window', 'drop'])] ?? ''
  const isNight = mood === 'night' || mood === 'dusk'
  const ground = isNight ? chance.pick([ink, mix(deep, ink, 0.5), light]) : chance.pick([paper, light, mid, deep])
  // Must follow the ground: ink on paper or light, paper on the darker ones, mid among them.
  const color = ground === paper || ground === light ? ink : paper
  const standing = motifs.find(({ isAloft }) => !isAloft)
  const heroX = chance.between(210, 290)
  const inside = scene({
    land: landOf(idea),
    mood,
    palette,
    chance,
    width: 500,
    height: 470,
    horizon: chance.between(250, 300),
    disc: { x: heroX > 250 ? 190 : 310, y: chance.between(170, 215), size: chance.between(30, 50) },
    hero: standing ? { motif: standing, x: heroX, size: 120 } : undefined,
  })
  // Several covers may stand in one document, where a repeated id would let one cover's opening
  // cut another's country.
  const clip = fresh('opening')
  return {
    art: `<path style="fill:${ground}" d="M0 0h500v700H0z"/><clipPath id="${clip}"><path d="${shape}"/></clipPath><g clip-path="url(#${clip})">${inside}</g>`,
    lettering: [
      {
        text: title,
        language,
        voice: chance.pick(['book', 'display']),
        weight: 700,
        place: [40, 486, 420, 132],
        size: 70,
        color,
        leading: 1.06,
        stand: 'center',
        spacing: 0.02,
      },
      {
        text: author,
        language,
        voice: 'modern',
        place: [40, 636, 420, 28],
        size: 18,
        color,
        spacing: 0.16,
        isUpper: true,
      },
    ],
  }
}
