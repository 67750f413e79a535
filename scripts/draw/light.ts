/*
 * Turns a mood and a palette into the colours of sky, lamps and land. The mood first picks the sky
 * and the two ends of the land's range, far and near. From these come functions that give a colour
 * for any depth between, so painters need no knowledge of the mood.
 */
import { type Mood, mix, type Palette } from './palettes.ts'

/** How a time of day colours a country. */
export interface Light {
  readonly isDark: boolean
  /** From the top to the horizon. */
  readonly sky: readonly [string, string, string]
  readonly disc: string
  /** Lamps and lit windows. */
  readonly glow: string
  /** The land at a depth from 0, far away, to 1. */
  readonly at: (depth: number) => string
  /** The same, paling towards its foot. */
  readonly haze: (depth: number) => readonly [string, string]
  readonly leaves: (depth: number) => string
  readonly near: string
}

export const isDarkMood = (mood: Mood) => mood === 'night' || mood === 'dusk'

/**
 * The far colour is needed just to build the functions and does not become part of the light.
 */
type Sky = Pick<Light, 'sky' | 'disc' | 'glow' | 'near'> & { readonly far: string }

function skyOf(mood: Mood, { paper, light, mid, deep, ink, accent }: Palette): Sky {
  // Shared by dawn, summer and the default, which add their own sky and far.
  const day = { near: deep, disc: accent, glow: paper }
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
      return { ...day, sky: [mix(paper, light, 0.25), mix(paper, light, 0.5), light], far: mix(light, mid, 0.6) }
    // Near is paper here, so snowy land grows paler towards the viewer, where elsewhere it moves
    // to deep or ink.
    case 'winter':
      return {
        sky: [mix(light, paper, 0.3), light, paper],
        far: mix(light, mid, 0.45),
        near: paper,
        disc: accent,
        glow: accent,
      }
    case 'summer':
      return { ...day, sky: [light, mix(light, paper, 0.45), paper], far: mix(light, mid, 0.75) }
    default:
      return { ...day, sky: [mix(paper, light, 0.45), mix(paper, light, 0.2), paper], far: mix(light, mid, 0.55) }
  }
}

export function lightOf(mood: Mood, palette: Palette): Light {
  const { far, ...rest } = skyOf(mood, palette)
  const isSnowy = mood === 'winter'
  // The power brings the near colour in slightly early: a depth of 0.5 mixes as 0.54.
  const at = (depth: number) => mix(far, rest.near, isSnowy ? depth : depth ** 0.9)
  return {
    ...rest,
    isDark: isDarkMood(mood),
    at,
    // Far land fades most, by 0.32 at depth 0, and the nearest not at all; snow keeps an even 0.1.
    haze: (depth) => [at(depth), mix(at(depth), rest.sky[2], isSnowy ? 0.1 : 0.32 * (1 - depth))],
    // Leaves sit a little nearer in tone than the ground at their depth, capped at 1. On snow they
    // use darker colours, or they would be lost against the pale land.
    leaves: (depth) => (isSnowy ? mix(palette.mid, palette.deep, depth) : at(Math.min(1, depth + 0.08))),
  }
}
