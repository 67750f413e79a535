import { table, view } from './compose.ts'

const banner = (name: string) => `public/assets/images/banners/${name}.webp`

/** Grounds for banners: calm on the left, where the words stand. */
export const banners = [
  view(banner('lamp_river'), 1000, 500, {
    land: 'river',
    mood: 'night',
    palette: 'midnight',
    horizon: 0.5,
    disc: [0.7, 0.34, 0.1],
    things: [
      ['ferry', 0.8, 0.82, 0.36],
      ['lantern', 0.93, 0.42, 0.24],
    ],
  }),
  table(banner('night_desk'), 1000, 500, {
    palette: 'wine',
    isDark: true,
    edge: 0.72,
    things: [
      ['book', 0.68, 0.88, 0.4],
      ['lamp', 0.88, 0.84, 0.66],
    ],
  }),
  view(banner('two_talking'), 1000, 250, {
    land: 'hills',
    mood: 'dawn',
    palette: 'peach',
    horizon: 0.56,
    disc: [0.66, 0.4, 0.14],
    things: [
      ['couple', 0.78, 0.9, 0.62],
      ['tree', 0.92, 0.9, 0.76],
    ],
  }),
]
