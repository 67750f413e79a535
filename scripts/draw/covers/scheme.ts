import type { Chance } from '../chance.ts'
import { type Mood, mix, type Palette } from '../palettes.ts'

/** The colours of a cover whose ground is one flat colour. */
export interface Scheme {
  readonly ground: string
  /** For words. */
  readonly text: string
  /** Body, second tone and light of what is drawn. */
  readonly a: string
  readonly b: string
  readonly c: string
}

export function schemeFor(mood: Mood, { paper, light, mid, deep, ink, accent }: Palette, chance: Chance): Scheme {
  const dark: [Scheme, ...Scheme[]] = [
    { ground: deep, text: paper, a: paper, b: mix(mid, light, 0.35), c: accent },
    { ground: ink, text: paper, a: light, b: mid, c: accent },
    { ground: mid, text: paper, a: ink, b: deep, c: paper },
  ]
  const bright: [Scheme, ...Scheme[]] = [
    { ground: paper, text: ink, a: deep, b: accent, c: light },
    { ground: light, text: ink, a: deep, b: accent, c: paper },
    { ground: mix(light, paper, 0.5), text: ink, a: deep, b: mid, c: accent },
    { ground: mid, text: paper, a: ink, b: deep, c: paper },
    { ground: accent, text: paper, a: ink, b: deep, c: paper },
  ]
  return chance.pick(mood === 'night' || mood === 'dusk' ? dark : bright)
}
