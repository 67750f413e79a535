/*
 * Describes lamps, flames and lights of the sky as data, many of them with a halo behind the light
 * itself. The halo, class g, comes first in its markup because SVG paints in written order, and
 * placed later it would cover the shape it should surround. Several halos reach past the box of
 * 100 by 100, which works because symbolsFor in all-motifs.ts gives each symbol a visible
 * overflow. As the first table spread there, this one loses to the later ones whenever a key or a
 * word is repeated.
 */
import type { Motifs } from './motif.ts'

/**
 * The lantern's halo has radius 60 around (50, 47), so it runs from -10 to 110 across and would be
 * cut square without the visible overflow. Lamp, candle, bulb and lighthouse stand on the ground
 * and end at 96, as in the lamp's foot: 64+18+6+8. The other entries are aloft and need no such
 * base. The moon is two arcs between (60, 12) and (84, 76); these points lie about 68.35 apart, so
 * SVG enlarges the inner radius of 34 slightly to span them. "light" is listed under lamp but
 * "lights" under firefly, so the plural is not a mere variant.
 */
export const lights: Motifs = {
  lantern: {
    words: 'lantern lanterns',
    isAloft: true,
    drawing: `<circle class="g" cx="50" cy="47" r="60"/><path class="la" d="M50 2v14"/><path class="c" d="M50 20c27 0 33 15 33 27S77 74 50 74 17 59 17 47s6-27 33-27z"/>
      <path class="lb" d="M50 20c-16 8-16 46 0 54M50 20c16 8 16 46 0 54M34 22c-14 12-14 38 0 50M66 22c14 12 14 38 0 50"/>
      <path class="a" d="M37 15h26v7H37zM39 72h22v7H39z"/><path class="la" d="M50 79v17M44 80v10M56 80v10"/>`,
  },
  lamp: {
    words: 'lamp lamps oil-lamp light',
    drawing: `<circle class="g" cx="50" cy="42" r="56"/><path class="c" d="M41 58C31 44 42 34 43 16h14c1 18 12 28 2 42z"/>
      <path class="b" d="M50 56c-8-5-5-12 0-20 5 8 8 15 0 20z"/><path class="a" d="M38 57h24v6H38zM26 64h48c0 12-9 17-20 18v6h10l6 8H30l6-8h10v-6c-11-1-20-6-20-18z"/>`,
  },
  candle: {
    words: 'candle candles flame fire match wax',
    drawing: `<circle class="g" cx="50" cy="26" r="50"/><path class="c" d="M50 8c9 11 11 16 11 21a11 11 0 0 1-22 0c0-5 2-10 11-21z"/>
      <path class="a" d="M42 44c5-3 11-3 16 0v36H42z"/><path class="la" d="M50 36v8"/><path class="b" d="M42 52c4 0 4 12 6 12s1-14 10-13v-7c-5-3-11-3-16 0z"/>
      <path class="a" d="M24 80h52c0 9-9 16-26 16S24 89 24 80z"/><path class="la" d="M75 83c11-3 13 9 0 9"/>`,
  },
  bulb: {
    words: 'bulb electric electricity neon streetlamp streetlight lamppost',
    drawing: `<circle class="g" cx="50" cy="24" r="48"/><path class="a" d="M47 40h6v56h-6z"/><path class="a" d="M38 90h24v6H38zM34 12 50 2l16 10zM42 40h16v5H42z"/>
      <path class="c" d="M35 14h30l-6 25H41z"/><path class="la" d="M50 14v24"/>`,
  },
  moon: {
    words: 'moon moonlight crescent moonlit',
    isAloft: true,
    drawing: `<circle class="g" cx="50" cy="50" r="60"/><path class="c" d="M60 12a40 40 0 1 0 24 64A34 34 0 0 1 60 12z"/>`,
  },
  sun: {
    words: 'sun sunrise sunset noon sunlight sunny',
    isAloft: true,
    drawing: `<circle class="c" cx="50" cy="50" r="22"/><path class="lc" d="M50 6v14M50 80v14M6 50h14M80 50h14M19 19l10 10M71 71l10 10M81 19 71 29M29 71 19 81"/>`,
  },
  star: {
    words: 'star stars constellation starlight',
    isAloft: true,
    drawing: `<path class="c" d="M50 8c3 28 11 37 42 42-31 5-39 14-42 42-3-28-11-37-42-42 31-5 39-14 42-42z"/><path class="c" d="M82 10c1 8 3 10 10 12-7 2-9 4-10 12-1-8-3-10-10-12 7-2 9-4 10-12z"/>`,
  },
  planet: {
    words: 'planet planets orbit saturn mars space galaxy comet asteroid',
    isAloft: true,
    drawing: `<circle class="c" cx="50" cy="50" r="27"/><path class="b" d="M25 41c14 5 34 5 50 0a27 27 0 0 1 2 8c-16 6-38 6-54 0a27 27 0 0 1 2-8z"/>
      <path class="la" d="M25 58C9 68 2 76 5 80c5 7 32-3 58-19S102 24 97 18c-3-4-14-1-27 5"/>`,
  },
  lighthouse: {
    words: 'lighthouse lighthouses beacon',
    drawing: `<circle class="g" cx="50" cy="22" r="50"/><path class="c" d="M42 16h16v14H42z"/><path class="a" d="M40 16 50 5l10 11zM37 30h26v5H37zM41 35h18l5 61H36z"/>
      <path class="b" d="m40 46 20 0 1 13H39zM38 71h24l1 13H37z"/><path class="a" d="M47 16h2v14h-2z"/><path class="c" d="M47 62h6v7h-6z"/>`,
  },
  firefly: {
    words: 'firefly fireflies spark sparks lights',
    isAloft: true,
    drawing: `<circle class="g" cx="22" cy="30" r="20"/><circle class="g" cx="70" cy="22" r="16"/><circle class="g" cx="54" cy="60" r="24"/><circle class="g" cx="84" cy="76" r="15"/><circle class="g" cx="20" cy="80" r="14"/>
      <circle class="c" cx="22" cy="30" r="5"/><circle class="c" cx="70" cy="22" r="4"/><circle class="c" cx="54" cy="60" r="6"/><circle class="c" cx="84" cy="76" r="4"/><circle class="c" cx="20" cy="80" r="3.5"/>`,
  },
}
