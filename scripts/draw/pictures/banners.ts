/*
 * Describes wide banners as data for view and table, which turn each entry into a picture drawn on
 * request. Positions are shares of the picture, and each motif stands at 0.67 of the width or
 * further right, which leaves the left free. In the 1000 by 500 desk the lamp's foot is at 880,
 * 420 and its height is 330.
 */
import { table, view } from './compose.ts'

/**
 * The name is more than a place: view seeds its chance with the whole path, so a renamed landscape
 * can come out different.
 */
const banner = (name: string) => `public/assets/images/banners/${name}.webp`

/** Grounds for banners: dark and calm on the left, where the words stand. */
export const banners = [
  table(banner('night_desk'), 1000, 500, {
    palette: 'wine',
    isDark: true,
    edge: 0.72,
    things: [
      ['book', 0.68, 0.88, 0.4],
      ['lamp', 0.88, 0.84, 0.66],
    ],
  }),
  table(banner('supper_kept_warm'), 1000, 500, {
    palette: 'copper',
    isDark: true,
    edge: 0.7,
    things: [
      ['teapot', 0.67, 0.84, 0.44, 'accent'],
      ['bowl', 0.88, 0.88, 0.36, 'light'],
    ],
  }),
  view(banner('open_sea'), 1000, 500, {
    land: 'sea',
    mood: 'night',
    palette: 'lagoon',
    horizon: 0.5,
    disc: [0.86, 0.3, 0.09],
    things: [['sail', 0.72, 0.74, 0.36, 'light']],
  }),
  table(banner('late_lift'), 1000, 250, {
    palette: 'violet',
    isDark: true,
    edge: 0.84,
    things: [
      ['door', 0.8, 0.88, 0.74],
      ['bulb', 0.94, 0.88, 0.7],
    ],
  }),
  view(banner('two_talking'), 1000, 250, {
    land: 'hills',
    mood: 'dusk',
    palette: 'harbour',
    horizon: 0.5,
    disc: [0.66, 0.36, 0.14],
    things: [
      ['couple', 0.78, 0.9, 0.62],
      ['tree', 0.92, 0.9, 0.76],
    ],
  }),
]
