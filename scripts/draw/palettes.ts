/** Six inks that go together, from the lightest to the darkest, and one that stands out. */
export interface Palette {
  /**
   * Also the colour that others are mixed towards to lighten them, as for the round light on the
   * wall behind a table.
   */
  readonly paper: string
  readonly light: string
  readonly mid: string
  /**
   * Wall of a dark table picture; in a light picture, the main ink of motifs in the 'dark' tone.
   */
  readonly deep: string
  /**
   * Fills the shadows on a table, and the table itself when the picture is dark.
   */
  readonly ink: string
  /**
   * Colours the halo too, so a change here also changes the glow.
   */
  readonly accent: string
}

/**
 * The order of the colours is the whole contract: paper, light, mid, deep, ink, accent, as hex
 * without the '#'. Two swapped codes still make a valid palette, only with the wrong roles.
 */
const inks = (colors: string): Palette => {
  // For 'fdf0de f7c59f 7aa6a1 33658a 1c3144 ee6352' paper becomes '#fdf0de' and accent '#ee6352'.
  // With fewer than six codes the last roles become empty strings without an error, and a seventh
  // is dropped. A double space would add an entry of a bare '#' and shift the roles after it.
  const [paper = '', light = '', mid = '', deep = '', ink = '', accent = ''] = colors.split(' ').map((hex) => `#${hex}`)
  return { paper, light, mid, deep, ink, accent }
}

/**
 * The one list of moods; 'as const' keeps the literal names, from which the type Mood is made.
 */
export const moods = ['dawn', 'day', 'dusk', 'night', 'winter', 'summer', 'inner'] as const
export type Mood = (typeof moods)[number]

/**
 * A mood added to the list must get a group here, or this no longer compiles. Palette names inside
 * a group are plain strings that the compiler does not check. Keep them different across all
 * moods, because paletteOf searches by name alone.
 */
export const palettes: Readonly<Record<Mood, Readonly<Record<string, Palette>>>> = {
  dawn: {
    peach: inks('fdf0de f7c59f 7aa6a1 33658a 1c3144 ee6352'),
    heath: inks('f6f1e1 dcd6a8 8fae8b 3f6b5c 1d3b36 e8734c'),
    shell: inks('fbeee6 f2b5a7 b97c8d 5c5273 2b2a45 f6b83f'),
    milk: inks('faf3e6 c9dcd4 84aab0 47698a 22304f ef8354'),
  },
  day: {
    field: inks('fbf3d9 f3cd6b 6ba292 2e6171 163440 e4572e'),
    delft: inks('f7f2e4 a9d0d6 3d8fa3 1d5a74 0f3346 f2a541'),
    brick: inks('f6ead7 e8b88a c65b3c 7b2d26 3a1518 2f7f83'),
    olive: inks('f5efd6 d3cd84 8b9a46 47603a 22331f d9542b'),
    cobalt: inks('f6f1e6 b7c7e6 4a74c9 22408f 131f4f f4b73b'),
  },
  dusk: {
    ember: inks('f9e4c3 f2a65a c8503a 5e2a45 25162e ffd27a'),
    heather: inks('f5e5da e5a79c 9c5c85 453769 1e1b3b f9c06b'),
    harbour: inks('f5e7cd ecb06a 4c8187 27475c 12253a f06a45'),
    plum: inks('f8e3d0 ee9b7a a83f5e 4f2150 210f2c f8c95a'),
    copper: inks('f6e6cc dfa15f a2583a 4d3540 211a28 6fb7ae'),
  },
  night: {
    midnight: inks('f5ebd0 86abc2 33628a 1a3759 0b1a35 f8c44d'),
    lagoon: inks('f0ead3 7dbaa8 2a726f 11424b 07242f f7a145'),
    violet: inks('f2e6e2 ac9bcd 5c4b92 2c265c 131231 f7b765'),
    pinewood: inks('f1ead0 9dba8a 43704f 1e4433 0c241d f2c545'),
    wine: inks('f6e5d3 d68a78 8f3148 4b1734 220b1f f3b452'),
  },
  winter: {
    frost: inks('f7f8f4 cbdde4 82a5b8 3d5f7c 19304a d9432c'),
    birch: inks('f6f2e9 d6d0c3 9b9a94 52555e 24272f cb3b2a'),
    icicle: inks('f3f7f6 bfdcd9 74a9ac 356b78 163a47 ee7f4b'),
    lilac: inks('f6f3f5 d6cfe0 9c93b8 55507f 282648 e6a02e'),
  },
  summer: {
    mango: inks('fff2d2 fbc64a f07c41 b23539 47152f 1f8a84'),
    meadow: inks('f8f4d6 c7d764 54a15c 1d6a53 0e3a37 f3633f'),
    pool: inks('fdf4dd 8cd5c8 27a0a6 13637e 0b3852 fc8250'),
    melon: inks('fff0dc ffb49a ee6352 8c2f50 371535 2f9c8c'),
  },
  inner: {
    parlour: inks('f6ead6 dfb883 a9673f 5c3833 2a1a1f 2f8b83'),
    moss: inks('f3edd6 ccc587 868f52 485636 222b1e cf5228'),
    rose: inks('faeae1 edb8a6 c8696a 7b3150 341529 357f89'),
    mustard: inks('f9eecd ecc04f b97f24 5e4323 2a1f16 2b6570'),
    teal: inks('f5ecdc c3d3c0 5f9a95 2c5a62 162f3a e0673a'),
  },
}

/** The palette of this name, of whatever mood. */
export function paletteOf(name: string): Palette {
  // Groups are searched in the order written, dawn first, and the first match wins; a name
  // repeated under a later mood could never be reached.
  for (const group of Object.values(palettes)) if (group[name]) return group[name]
  // A misspelt name in a picture shows itself here when that picture is drawn, not when the lists
  // are loaded, for view and table look up the palette inside draw.
  throw new Error(`There is no palette "${name}".`)
}

/** A colour on the way from one to the other. */
export const mix = (from: string, to: string, share: number) =>
  `color-mix(in oklab, ${to} ${Math.round(Math.min(1, Math.max(0, share)) * 100)}%, ${from})`
