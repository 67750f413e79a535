/*
 * Names drawings of boats, sea creatures, vehicles and flying things, so that pictures can ask for
 * them by key, as 'ferry' or 'paperBoat'. Each entry joins a list of words, parted by single
 * spaces, to a string of bare SVG shapes. The shapes carry classes in place of colours: a, b and c
 * match the ink keys that compose.ts hands to stand() beside the motif, and la, lb and lc mark
 * strokes. So one drawing can appear in many palettes. Some entries also say that they float or
 * are aloft; none here says both, and the land vehicles and the bridge say neither.
 */
import type { Motifs } from './motif.ts'

/**
 * Coordinates lie in a box of about 100 by 100, with the feet of things that stand near y 96. The
 * train shows why wheels differ: two have centre 84 and radius 12, the third centre 86 and radius
 * 10, and all touch 96. Within a drawing the order is the order of painting: a hub must follow its
 * wheel, and a window its wall, or it is hidden. A hyphen keeps a compound such as 'mail-train'
 * one word in the list. A renamed key must also be renamed in the pictures that use it, since
 * things there name motifs by plain strings.
 */
export const waterAndWays: Motifs = {
  ferry: {
    words: 'ferry ferryman boat boats rowing rowboat skiff raft canoe sampan',
    floats: true,
    drawing: `<path class="la" d="M78 14 66 92"/><path class="a" d="M2 70c14 8 80 8 96-3-6 20-18 29-48 29C22 96 8 88 2 70z"/><path class="a" d="M18 72c0-18 10-26 24-26s22 8 22 26z"/>
      <path class="c" d="M30 72c0-9 4-14 11-14s11 5 11 14z"/><path class="b" d="M6 76c20 7 66 7 88-1l-3 5c-20 6-62 6-81 1z"/>`,
  },
  sail: {
    words: 'sail sailing sailboat ship ships yacht schooner fleet voyage',
    floats: true,
    drawing: `<path class="a" d="M8 76h84c-4 13-12 20-20 20H28C18 96 11 88 8 76z"/><path class="la" d="M48 4v72"/><path class="c" d="M51 8c18 18 28 38 32 60H51z"/><path class="b" d="M45 18c-6 22-16 38-28 50h28z"/>`,
  },
  steamer: {
    words: 'steamer steamship liner freighter cargo tanker harbour harbor port dock barge',
    floats: true,
    drawing: `<path class="a" d="M2 70h96c-3 16-9 26-16 26H18C10 96 4 86 2 70z"/><path class="a" d="M22 54h52v16H22z"/><path class="b" d="M36 28h10v26H36zM54 28h10v26H54z"/><path class="a" d="M36 28h10v7H36zM54 28h10v7H54z"/>
      <path class="c" d="M27 59h6v6h-6zM39 59h6v6h-6zM51 59h6v6h-6zM63 59h6v6h-6z"/><path class="lb" d="M42 22c-4-8 8-8 4-17M60 20c-4-8 8-8 4-17"/>`,
  },
  paperBoat: {
    words: 'paper-boat origami folded',
    floats: true,
    drawing: `<path class="c" d="M50 22 78 68H22z"/><path class="a" d="m2 60 26 8h44l26-8-20 34H22z"/><path class="b" d="M50 22v46h28z"/>`,
  },
  whale: {
    words: 'whale whales',
    floats: true,
    drawing: `<path class="a" d="M4 66c0-20 20-32 44-32 22 0 26 16 38 14 4-8 0-16-6-22 10 0 14 4 15 10 2-6 3-8 5-10 2 14-2 32-14 42-12 12-30 18-46 18C18 86 4 80 4 66z"/>
      <path class="b" d="M5 70c14 6 34 4 50 0 4 6 0 13-8 15-22 3-40-3-42-15z"/><circle class="c" cx="22" cy="60" r="2.6"/><path class="lc" d="M36 30c0-10-6-14-12-14M36 30c0-10 6-14 12-14"/>`,
  },
  fish: {
    words: 'fish fishes carp koi fishing fisherman fishermen salmon',
    floats: true,
    drawing: `<path class="a" d="M6 54c14-24 40-28 62-8l26-18c-4 16-4 28 0 44L68 58C46 80 20 78 6 54z"/><path class="b" d="M34 32c8-10 20-12 28-8l-2 14C52 32 42 30 34 32z"/>
      <circle class="c" cx="22" cy="50" r="3.4"/><path class="lc" d="M34 40c7 8 7 20 0 28M46 42c5 8 5 16 0 24"/>`,
  },
  wave: {
    words: 'wave waves sea ocean tide tides coast shore surf flood',
    floats: true,
    drawing: `<path class="a" d="M2 96V72c18 4 26-8 28-22C34 24 54 10 74 16c12 4 18 14 16 24-6-8-16-10-22-4-8 8-4 26 30 36v24z"/><path class="lc" d="M12 82c22 0 26-12 30-26M30 88c22-2 22-16 22-32M52 92c2-8 2-18 4-26"/><circle class="c" cx="92" cy="52" r="3"/><circle class="c" cx="84" cy="58" r="2"/>`,
  },
  bridge: {
    words: 'bridge bridges',
    drawing: `<path class="a" d="M0 62c30-22 70-22 100 0v34H88c-4-22-20-32-38-32S16 74 12 96H0z"/><path class="la" d="M2 50c30-22 66-22 96 0M14 42v14M32 35v14M50 33v14M68 35v14M86 42v14"/>`,
  },
  train: {
    words: 'train trains railway rail station locomotive platform express carriage mail-train',
    drawing: `<path class="a" d="M8 36h40v-8H40v-6h30v6h-8v8h26c6 0 8 4 8 10v34H8z"/><path class="c" d="M16 44h14v14H16zM36 44h14v14H36z"/><path class="b" d="M8 66h88v6H8z"/><path class="a" d="M82 20h8v18h-8zM78 14h16v7H78z"/>
      <circle class="a" cx="24" cy="84" r="12"/><circle class="a" cx="52" cy="84" r="12"/><circle class="a" cx="82" cy="86" r="10"/><circle class="b" cx="24" cy="84" r="5"/><circle class="b" cx="52" cy="84" r="5"/><circle class="b" cx="82" cy="86" r="4"/>
      <circle class="c" cx="92" cy="50" r="4"/>`,
  },
  tram: {
    words: 'tram trams trolley streetcar bus metro subway',
    drawing: `<path class="la" d="M34 16 50 4l16 12"/><path class="a" d="M18 16h64c6 0 8 4 8 10v58H10V26c0-6 2-10 8-10z"/><path class="c" d="M18 30h18v24H18zM41 30h18v24H41zM64 30h18v24H64z"/><path class="b" d="M10 60h80v7H10z"/>
      <circle class="c" cx="24" cy="75" r="3.5"/><circle class="c" cx="76" cy="75" r="3.5"/><path class="a" d="M18 84h16v12H18zM66 84h16v12H66z"/>`,
  },
  bicycle: {
    words: 'bicycle bike bicycles cyclist',
    drawing: `<g class="la"><circle cx="22" cy="74" r="20"/><circle cx="78" cy="74" r="20"/><path d="M22 74 38 42h30L50 74zM78 74 64 30h10M38 42l-4-10M28 32h12M50 74 38 42"/></g><circle class="c" cx="50" cy="74" r="4"/>`,
  },
  car: {
    words: 'car cars taxi truck lorry van road motorway highway driver',
    drawing: `<path class="a" d="M4 68c0-8 6-10 16-12l14-18h32l16 18c10 0 14 4 14 12v16H4z"/><path class="c" d="m30 56 9-12h9v12zM53 44h10l10 12H53z"/><circle class="a" cx="26" cy="84" r="12"/><circle class="a" cx="76" cy="84" r="12"/><circle class="b" cx="26" cy="84" r="5"/><circle class="b" cx="76" cy="84" r="5"/><path class="c" d="M88 62h7v7h-7z"/>`,
  },
  rocket: {
    words: 'rocket spaceship spacecraft starship shuttle probe capsule',
    isAloft: true,
    drawing: `<path class="b" d="M32 52 16 72v16l18-10zM68 52l16 20v16L66 78z"/><path class="a" d="M50 2c18 16 20 46 14 76H36C30 48 32 18 50 2z"/><circle class="c" cx="50" cy="36" r="9"/><path class="c" d="M42 82h16c0 8-4 10-8 16-4-6-8-8-8-16z"/>`,
  },
  balloon: {
    words: 'balloon balloons airship zeppelin',
    isAloft: true,
    drawing: `<path class="a" d="M50 2c24 0 36 16 36 32 0 20-20 32-28 42H42C34 66 14 54 14 34 14 18 26 2 50 2z"/><path class="c" d="M50 2c10 6 14 18 14 32 0 18-6 32-10 42h-8c-4-10-10-24-10-42C36 20 40 8 50 2z"/><path class="la" d="M43 76v8M57 76v8"/><path class="b" d="M40 84h20v12H40z"/>`,
  },
  kite: {
    words: 'kite kites plane airplane aeroplane',
    isAloft: true,
    drawing: `<path class="c" d="M60 4 90 32 46 62 34 20z"/><path class="a" d="M60 4 46 62 34 20z"/><path class="la" d="M46 62c-12 6-2 14-14 20S14 84 10 96"/><path class="b" d="m32 72 10 4-2 8zM14 82l10 2-4 8z"/>`,
  },
}
