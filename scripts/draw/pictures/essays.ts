/*
 * Lists pictures in upright, square and wide formats as data for view, which sets things in a
 * landscape, and table, which sets them before a wall. Nothing is drawn while the list is built.
 * Each thing gives its motif, x, foot and height as shares, and perhaps a tone; without one it is
 * 'dark'. The order within things is the order of painting: the cat by the window comes after the
 * window, and the umbrella in the rain after its walker. A palette need not belong to the mood of
 * its view, as paletteOf searches all moods.
 */
import { table, view } from './compose.ts'

/**
 * The whole path seeds the landscape of a view, so a new name can change the picture as well as
 * its place. Things that belong together are tied by their numbers alone. The walker in the rain
 * has his foot at 0.92 and is 0.24 tall, so he reaches up to 0.68; the umbrella, at the same x
 * with its foot at 0.76, overlaps him by 0.08. Move both or they part. On a table, a foot above
 * the edge also means no shadow: the umbrella behind the three cats has 0.72 against an edge of
 * 0.76.
 */
const picture = (name: string) => `server/library/pictures/${name}.webp`

/** Pictures that the people of the local world put into their posts, in all proportions. */
export const essays = [
  view(picture('ferry-at-dusk'), 960, 640, {
    land: 'river',
    mood: 'dusk',
    palette: 'ember',
    horizon: 0.52,
    disc: [0.3, 0.42, 0.1],
    things: [['ferry', 0.66, 0.8, 0.3]],
  }),
  view(picture('first-snow'), 720, 960, {
    land: 'forest',
    mood: 'winter',
    palette: 'frost',
    horizon: 0.42,
    disc: [0.7, 0.24, 0.06],
    things: [['fox', 0.3, 0.95, 0.16]],
  }),
  view(picture('harbour-morning'), 960, 540, {
    land: 'sea',
    mood: 'dawn',
    palette: 'shell',
    horizon: 0.56,
    disc: [0.72, 0.46, 0.1],
    things: [
      ['lighthouse', 0.24, 0.72, 0.56],
      ['steamer', 0.56, 0.74, 0.24],
    ],
  }),
  view(picture('last-tram'), 800, 800, {
    land: 'city',
    mood: 'night',
    palette: 'violet',
    horizon: 0.4,
    disc: [0.2, 0.18, 0.06],
    things: [
      ['tram', 0.6, 0.92, 0.34],
      ['bulb', 0.2, 0.92, 0.44],
    ],
  }),
  view(picture('orchard'), 960, 640, {
    land: 'hills',
    mood: 'summer',
    palette: 'meadow',
    horizon: 0.46,
    disc: [0.8, 0.24, 0.08],
    things: [
      ['tree', 0.3, 0.86, 0.46],
      ['tree', 0.56, 0.78, 0.32],
      ['child', 0.72, 0.9, 0.24],
    ],
  }),
  view(picture('night-train'), 1080, 480, {
    land: 'plain',
    mood: 'night',
    palette: 'midnight',
    horizon: 0.58,
    disc: [0.84, 0.28, 0.1],
    things: [['train', 0.4, 0.84, 0.32]],
  }),
  view(picture('over-the-pass'), 640, 960, {
    land: 'peaks',
    mood: 'day',
    palette: 'delft',
    horizon: 0.5,
    disc: [0.26, 0.2, 0.05],
    things: [['walker', 0.56, 0.84, 0.14]],
  }),
  view(picture('dunes'), 960, 600, {
    land: 'dunes',
    mood: 'dusk',
    palette: 'copper',
    horizon: 0.44,
    disc: [0.64, 0.3, 0.09],
    things: [
      ['horse', 0.34, 0.74, 0.18],
      ['walker', 0.44, 0.74, 0.16],
    ],
  }),
  view(picture('balloons'), 800, 800, {
    land: 'hills',
    mood: 'dawn',
    palette: 'milk',
    horizon: 0.64,
    things: [
      ['balloon', 0.3, 0.5, 0.34],
      ['balloon', 0.68, 0.38, 0.22, 'accent'],
      ['swallow', 0.8, 0.6, 0.09],
    ],
  }),
  view(picture('island'), 960, 640, {
    land: 'sea',
    mood: 'summer',
    palette: 'pool',
    horizon: 0.54,
    disc: [0.26, 0.26, 0.09],
    things: [
      ['island', 0.62, 0.76, 0.42],
      ['paperBoat', 0.26, 0.86, 0.14],
    ],
  }),
  view(picture('street-after-rain'), 720, 960, {
    land: 'city',
    mood: 'dusk',
    palette: 'harbour',
    horizon: 0.42,
    disc: [0.74, 0.24, 0.06],
    things: [
      ['walker', 0.42, 0.92, 0.24],
      ['umbrella', 0.42, 0.76, 0.24, 'accent'],
    ],
  }),
  view(picture('pond'), 800, 800, {
    land: 'river',
    mood: 'night',
    palette: 'pinewood',
    horizon: 0.4,
    disc: [0.34, 0.22, 0.08],
    things: [
      ['lotus', 0.68, 0.84, 0.2, 'light'],
      ['crane', 0.3, 0.82, 0.34, 'light'],
    ],
  }),
  table(picture('breakfast'), 960, 720, {
    palette: 'mustard',
    edge: 0.66,
    things: [
      ['teapot', 0.3, 0.8, 0.42],
      ['cup', 0.58, 0.84, 0.26],
      ['bread', 0.82, 0.84, 0.26],
    ],
  }),
  table(picture('desk-at-night'), 960, 640, {
    palette: 'midnight',
    isDark: true,
    edge: 0.68,
    things: [
      ['lamp', 0.24, 0.8, 0.56],
      ['book', 0.54, 0.86, 0.4],
      ['cup', 0.82, 0.84, 0.24],
    ],
  }),
  table(picture('letters-kept'), 800, 800, {
    palette: 'rose',
    edge: 0.62,
    things: [
      ['letter', 0.36, 0.82, 0.34],
      ['letter', 0.6, 0.9, 0.3],
      ['pen', 0.8, 0.76, 0.4],
    ],
  }),
  table(picture('oranges'), 800, 800, {
    palette: 'teal',
    edge: 0.6,
    things: [
      ['fruit', 0.28, 0.78, 0.28, 'accent'],
      ['fruit', 0.54, 0.84, 0.32, 'accent'],
      ['fruit', 0.8, 0.76, 0.24, 'accent'],
    ],
  }),
  table(picture('window-cat'), 720, 960, {
    palette: 'parlour',
    edge: 0.8,
    things: [
      ['window', 0.5, 0.76, 0.6],
      ['cat', 0.36, 0.86, 0.28],
    ],
  }),
  table(picture('old-radio'), 960, 640, {
    palette: 'moss',
    edge: 0.7,
    things: [
      ['radio', 0.4, 0.82, 0.5],
      ['flower', 0.76, 0.82, 0.44],
    ],
  }),
  table(picture('sewing-box'), 900, 600, {
    palette: 'brick',
    edge: 0.66,
    things: [
      ['needle', 0.34, 0.82, 0.5],
      ['hat', 0.7, 0.84, 0.34],
    ],
  }),
  table(picture('noodles'), 640, 640, { palette: 'mango', edge: 0.62, things: [['bowl', 0.5, 0.84, 0.52]] }),
  table(picture('bookshop-shelf'), 1080, 540, {
    palette: 'olive',
    edge: 0.74,
    things: [
      ['book', 0.2, 0.86, 0.4],
      ['owl', 0.48, 0.86, 0.5],
      ['candle', 0.7, 0.86, 0.44],
      ['clock', 0.88, 0.84, 0.34],
    ],
  }),
  view(picture('platform-clock'), 720, 960, {
    land: 'plain',
    mood: 'dawn',
    palette: 'heath',
    horizon: 0.6,
    things: [
      ['bulb', 0.24, 0.88, 0.5],
      ['clock', 0.64, 0.44, 0.2],
      ['train', 0.66, 0.86, 0.24],
    ],
  }),
  table(picture('abacus'), 960, 640, {
    palette: 'mustard',
    edge: 0.66,
    things: [
      ['abacus', 0.42, 0.84, 0.56],
      ['telephone', 0.78, 0.84, 0.3],
    ],
  }),
  table(picture('third-glass'), 960, 640, {
    palette: 'copper',
    edge: 0.62,
    things: [
      ['cup', 0.24, 0.82, 0.3],
      ['cup', 0.5, 0.82, 0.3],
      ['cup', 0.76, 0.82, 0.3, 'accent'],
    ],
  }),
  table(picture('three-cats'), 800, 800, {
    palette: 'parlour',
    edge: 0.76,
    things: [
      ['umbrella', 0.5, 0.72, 0.6, 'accent'],
      ['cat', 0.24, 0.86, 0.26],
      ['cat', 0.5, 0.88, 0.22, 'light'],
      ['cat', 0.76, 0.86, 0.28],
    ],
  }),
  table(picture('wednesday-flower'), 640, 960, {
    palette: 'violet',
    isDark: true,
    edge: 0.74,
    things: [
      ['flower', 0.36, 0.8, 0.44, 'light'],
      ['candle', 0.72, 0.82, 0.3],
    ],
  }),
  table(picture('book-at-table'), 960, 640, {
    palette: 'rose',
    edge: 0.64,
    things: [
      ['bottle', 0.2, 0.78, 0.52],
      ['bowl', 0.48, 0.86, 0.32],
      ['book', 0.8, 0.84, 0.38],
    ],
  }),
]
