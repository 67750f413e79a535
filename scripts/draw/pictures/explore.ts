/*
 * Describes one small picture for each key of explore, all 480 by 360, through the same view and
 * table as the other lists. A view gets a land, a mood and a horizon, a table an edge and perhaps
 * isDark; both take a palette by name and things in shares. The motifs are few and large, up to
 * 0.7 of the height.
 */
import { table, view } from './compose.ts'

/**
 * The key becomes the file's name and, for a view, the seed of its landscape. In 'humor_satire'
 * the hat depends on the goose: the goose stands at 0.7 and is 0.54 tall, so its top is at 0.16,
 * and the hat's foot at 0.225 overlaps it. The hat must stay after the goose in the list and move
 * along with it. Being above the table's edge at 0.6, it casts no shadow.
 */
const tile = (key: string) => `public/assets/images/explore_types/${key}.webp`

/** The tiles of explore. They are shown small, with a dark foot on which their name stands. */
export const explore = [
  view(tile('fantasy'), 480, 360, {
    land: 'peaks',
    mood: 'dusk',
    palette: 'heather',
    horizon: 0.62,
    disc: [0.24, 0.3, 0.12],
    things: [
      ['tower', 0.66, 0.8, 0.5],
      ['dragon', 0.3, 0.5, 0.3],
    ],
  }),
  view(tile('mystery'), 480, 360, {
    land: 'city',
    mood: 'night',
    palette: 'lagoon',
    horizon: 0.42,
    disc: [0.2, 0.2, 0.09],
    things: [
      ['bulb', 0.32, 0.86, 0.66],
      ['walker', 0.62, 0.86, 0.42],
    ],
  }),
  view(tile('sci_fi'), 480, 360, {
    land: 'space',
    mood: 'night',
    palette: 'midnight',
    horizon: 0.56,
    things: [
      ['planet', 0.26, 0.5, 0.4, 'light'],
      ['rocket', 0.68, 0.72, 0.58, 'light'],
    ],
  }),
  view(tile('light_novel'), 480, 360, {
    land: 'plain',
    mood: 'summer',
    palette: 'pool',
    horizon: 0.58,
    disc: [0.78, 0.24, 0.1],
    things: [
      ['bicycle', 0.76, 0.72, 0.36],
      ['child', 0.5, 0.72, 0.42],
      ['kite', 0.2, 0.42, 0.3],
    ],
  }),
  view(tile('romance'), 480, 360, {
    land: 'river',
    mood: 'dusk',
    palette: 'plum',
    horizon: 0.5,
    disc: [0.5, 0.4, 0.2],
    things: [['couple', 0.5, 0.84, 0.5]],
  }),
  table(tile('literary'), 480, 360, {
    palette: 'ember',
    isDark: true,
    edge: 0.68,
    things: [
      ['lamp', 0.26, 0.78, 0.6],
      ['book', 0.6, 0.82, 0.5],
    ],
  }),
  view(tile('adventure'), 480, 360, {
    land: 'sea',
    mood: 'dawn',
    palette: 'peach',
    horizon: 0.56,
    disc: [0.28, 0.44, 0.13],
    things: [['sail', 0.62, 0.76, 0.62]],
  }),
  view(tile('crime'), 480, 360, {
    land: 'city',
    mood: 'night',
    palette: 'wine',
    horizon: 0.46,
    disc: [0.76, 0.2, 0.1],
    things: [['glasses', 0.4, 0.78, 0.64]],
  }),
  view(tile('historical'), 480, 360, {
    land: 'hills',
    mood: 'dusk',
    palette: 'ember',
    horizon: 0.56,
    disc: [0.76, 0.34, 0.12],
    things: [
      ['pagoda', 0.4, 0.82, 0.68],
      ['horse', 0.74, 0.84, 0.3],
    ],
  }),
  table(tile('humor_satire'), 480, 360, {
    palette: 'mustard',
    edge: 0.6,
    things: [
      ['goose', 0.44, 0.7, 0.54],
      ['hat', 0.37, 0.225, 0.17],
      ['mask', 0.78, 0.68, 0.32],
    ],
  }),
  table(tile('suspense'), 480, 360, {
    palette: 'violet',
    isDark: true,
    edge: 0.78,
    things: [
      ['door', 0.52, 0.82, 0.7],
      ['cat', 0.78, 0.88, 0.28],
    ],
  }),
  table(tile('more'), 480, 360, {
    palette: 'brick',
    edge: 0.58,
    things: [
      ['lantern', 0.18, 0.44, 0.4],
      ['book', 0.5, 0.68, 0.42],
      ['map', 0.8, 0.66, 0.34],
    ],
  }),
]
