/*
 * Supplies buildings, furniture and things of the table as data for the shared motif collection.
 * In all-motifs.ts this table is spread after lights and waterAndWays and before creatures,
 * nature, things and people, and that order settles clashes. A key that a later table repeats
 * replaces the whole earlier entry, words included, while a word listed under two motifs goes to
 * the one that stands later in the merged object. Neither case raises an error, so a new key or
 * word has to be checked against the other tables first.
 */
import type { Motifs } from './motif.ts'

/**
 * No entry sets a flag, so all of these stand on the ground, and their measures are chosen to end
 * at 96: the city blocks run 50+46, 26+70, 40+56 and 14+82. The window's panes end at 47 and
 * restart at 53, and end at 42 and restart at 48, so the body tone shows through as bars 6 wide.
 * The stairs rise 14 for each 18 across, and the second-tone treads repeat those corners, so both
 * paths must change together. A hyphenated word not listed whole is looked up by its parts:
 * "tea-house" gives teapot, then house. "cafe" and "café" are different words to the lookup, hence
 * both.
 */
export const home: Motifs = {
  house: {
    words: 'house houses cottage home hut cabin farmhouse farm village inn shop bakery bookshop teahouse',
    drawing: `<path class="a" d="M66 18h9v22h-9z"/><path class="a" d="M4 54 50 16l46 38-4 5-6-4v41H14V55l-6 4z"/><path class="c" d="M24 62h16v16H24zM60 62h16v16H60z"/><path class="lb" d="M32 62v16M24 70h16M68 62v16M60 70h16"/><path class="b" d="M44 74h12v22H44z"/>`,
  },
  tower: {
    words: 'tower castle fortress palace clocktower belfry chapel church monastery cathedral',
    drawing: `<path class="a" d="M30 34h40v62H30zM26 34l24-30 24 30z"/><path class="a" d="M6 62h24v34H6zM70 62h24v34H70zM4 62l14-16 14 16zM68 62l14-16 14 16z"/><path class="c" d="M45 44c0-7 10-7 10 0v12H45zM14 72h8v10h-8zM78 72h8v10h-8z"/><path class="b" d="M42 82c0-11 16-11 16 0v14H42z"/>`,
  },
  pagoda: {
    words: 'pagoda temple shrine pavilion gate courtyard',
    drawing: `<path class="la" d="M50 2v12"/><path class="a" d="M26 30c12-2 20-8 24-20 4 12 12 18 24 20l-4 4H30zM18 54c10-2 14-8 16-14h32c2 6 6 12 16 14l-4 4H22zM8 78c12-2 16-8 18-14h48c2 6 6 12 18 14l-4 4H12z"/><path class="b" d="M36 34h28v7H36zM30 58h40v7H30zM22 82h56v14H22z"/><path class="c" d="M44 82h12v14H44z"/>`,
  },
  city: {
    words:
      'city street town roofs rooftop rooftops skyline apartment apartments building hotel office alley market tenement',
    drawing: `<path class="a" d="M2 50h22v46H2zM26 26h22v70H26zM50 40h20v56H50zM72 14h24v82H72z"/><path class="a" d="M34 14h4v12h-4zM82 4h4v12h-4z"/>
      <path class="c" d="M7 56h5v6H7zM15 68h5v6h-5zM31 34h5v6h-5zM39 46h5v6h-5zM31 58h5v6h-5zM39 72h5v6h-5zM55 48h5v6h-5zM62 62h5v6h-5zM55 76h5v6h-5zM77 24h5v6h-5zM86 36h5v6h-5zM77 50h5v6h-5zM86 64h5v6h-5zM77 78h5v6h-5z"/>`,
  },
  window: {
    words: 'window windows pane panes balcony curtain curtains',
    drawing: `<path class="g" d="M8 0h84v100H8z"/><path class="a" d="M18 40C18 16 30 4 50 4s32 12 32 36v50H18z"/><path class="c" d="M26 42h21V12c-14 2-21 12-21 30zM53 12v30h21c0-18-7-28-21-30zM26 48h21v34H26zM53 48h21v34H53z"/><path class="b" d="M12 88h76v8H12z"/>`,
  },
  door: {
    words: 'door doors doorway threshold entrance porter',
    drawing: `<path class="b" d="M18 96V34C18 14 32 4 50 4s32 10 32 30v62z"/><path class="a" d="M26 96V36c0-16 10-24 24-24s24 8 24 24v60z"/><path class="c" d="M60 96V40c0-12-2-20-6-27 12 2 20 9 20 23v60z"/><circle class="c" cx="50" cy="60" r="3"/><path class="a" d="M10 94h80v3H10z"/>`,
  },
  chair: {
    words: 'chair chairs seat bench sofa armchair',
    drawing: `<path class="a" d="M26 6h7v88h-7zM64 52h7v42h-7z"/><path class="b" d="M33 10h27v8H33zM33 26h27v6H33z"/><path class="a" d="M58 6h5v48h-5z"/><path class="c" d="M24 50h50v8H24z"/><path class="a" d="M33 74h32v4H33z"/>`,
  },
  table: {
    words: 'table dinner supper feast tablecloth kitchen',
    drawing: `<path class="a" d="M4 56h92v7H4zM14 63h6v33h-6zM80 63h6v33h-6z"/><path class="c" d="M28 42h18c0 9-4 13-9 13s-9-4-9-13z"/><path class="b" d="M60 30h8v8c4 2 6 6 6 10v8H54v-8c0-4 2-8 6-10z"/><path class="lc" d="M34 36c-3-5 4-6 1-12M41 36c-3-5 4-6 1-12"/>`,
  },
  teapot: {
    words: 'tea teapot kettle pot coffee brew',
    drawing: `<path class="a" d="M28 44c8-6 36-6 44 0 10 10 10 34-2 46H30c-12-12-12-36-2-46z"/><path class="a" d="M24 66C12 64 12 48 4 46l6-4c10 4 10 12 18 14z"/><path class="la" d="M74 50c20-6 22 24 0 26"/><path class="b" d="M32 38c8-6 28-6 36 0z"/><circle class="a" cx="50" cy="30" r="4"/><path class="lc" d="M36 58c-2 8-2 14 1 22"/><path class="lb" d="M50 20c-5-7 5-9 0-17"/><path class="a" d="M30 90h40v6H30z"/>`,
  },
  cup: {
    words: 'cup cups mug cafe café',
    drawing: `<path class="c" d="M18 44h56c0 28-8 42-20 44H38C26 86 18 72 18 44z"/><path class="lc" d="M74 52c16-4 18 18-2 20"/><path class="b" d="M18 44h56v7H18z"/><path class="a" d="M10 90h72v6H10z"/><path class="lb" d="M36 36c-6-9 6-11 0-22M54 36c-6-9 6-11 0-22"/>`,
  },
  bowl: {
    words: 'bowl noodles noodle soup rice porridge broth dumplings chopsticks cook',
    drawing: `<path class="a" d="M6 52h88c0 20-12 32-26 36v8H32v-8C18 84 6 72 6 52z"/><path class="b" d="M10 62h80l-4 8H14z"/><path class="la" d="M52 50 84 14M60 50 92 20"/><path class="lc" d="M22 46c-5-8 5-10 0-20M36 46c-5-8 5-10 0-20"/>`,
  },
  bread: {
    words: 'bread loaf baker baking flour oven cake',
    drawing: `<path class="c" d="M10 60c0-20 18-28 40-28s40 8 40 28c0 6-4 8-6 10v20H16V70c-2-2-6-4-6-10z"/><path class="b" d="M30 44c8 2 12 8 12 16h-8c0-6-4-10-10-12zM50 42c8 2 12 8 12 16h-8c0-6-4-10-10-12zM70 44c6 2 10 8 10 14h-6c-1-6-4-9-10-10z"/><path class="a" d="M6 90h88v6H6z"/>`,
  },
  stairs: {
    words: 'stairs staircase steps stair ladder climb',
    drawing: `<path class="a" d="M4 96V82h18V68h18V54h18V40h18V26h20v70z"/><path class="b" d="M4 82h18v4H4zM22 68h18v4H22zM40 54h18v4H40zM58 40h18v4H58zM76 26h20v4H76z"/><path class="c" d="M80 4h12v22H80z"/>`,
  },
  well: {
    words: 'well bucket fountain spring water cistern jar',
    drawing: `<path class="a" d="M8 30 50 6l42 24-3 5H11z"/><path class="a" d="M20 34h6v32h-6zM74 34h6v32h-6z"/><path class="lb" d="M50 32v14M26 38h48"/><path class="c" d="M42 46h16l-2 14H44z"/><path class="b" d="M12 64h76v8H12z"/><path class="a" d="M16 72h68v24H16z"/><path class="lb" d="M16 84h68M38 72v12M62 72v12M28 84v12M50 84v12M72 84v12"/>`,
  },
}
