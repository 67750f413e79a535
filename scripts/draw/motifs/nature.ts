/*
 * Covers plants, land and weather as data that all-motifs.ts merges with the other tables and
 * indexes by word. The lookup there lowercases the text and splits it at whatever is not a letter,
 * a hyphen or a curly apostrophe, so the words here must be in lower case to be found. They must
 * also be parted by single spaces, since the list is split on one space: a double space would
 * register an empty word, and text that begins or ends with punctuation yields just such a word.
 * The markup is inserted as it stands, so its tags must balance.
 */
import type { Motifs } from './motif.ts'

/**
 * A hyphenated word is tried whole before its parts, so "apple-tree" gives tree alone; without
 * that listing, "apple" would add fruit ahead of it. Singular and plural can differ too: "cherry"
 * gives flower, "cherries" gives fruit. Cloud, rain and snow are aloft, island floats, and the
 * others set neither flag. The flower's petals are five circles of radius 13 set about 19 from
 * (50, 36), with the light centre painted last to cover where they meet. In the bamboo, each
 * stalk's segments stop 4 apart, as from 68 to 64, to mark the joints. The willow's branches take
 * class and width from their group.
 */
export const nature: Motifs = {
  tree: {
    words: 'tree trees oak orchard banyan apple-tree park',
    drawing: `<path class="a" d="M46 96V56h8v40z"/><path class="a" d="M50 4c14 0 20 8 20 16 12 2 18 10 18 20 0 14-12 22-24 22H36c-12 0-24-8-24-22 0-10 6-18 18-20 0-8 6-16 20-16z"/><path class="b" d="M70 20c12 2 18 10 18 20 0 14-12 22-24 22H50c14-6 24-22 20-42z"/><path class="lc" d="M50 78V40M50 58l12-12M50 50 40 40"/>`,
  },
  pine: {
    words: 'pine pines forest woods spruce fir wood taiga conifer',
    drawing: `<path class="a" d="M50 2 70 34H60l18 24H64l20 26H16l20-26H22l18-24H30z"/><path class="b" d="M50 2 70 34H60l18 24H64l20 26H50z"/><path class="a" d="M46 84h8v12h-8z"/>`,
  },
  willow: {
    words: 'willow willows riverbank weeping',
    drawing: `<path class="la" style="stroke-width:6" d="M50 96c4-26-4-42 0-66"/><g class="lb" style="stroke-width:4"><path d="M50 28C34 10 12 26 10 70M50 28C40 16 24 34 24 78M50 28c-8-4-12 20-12 54M50 28c16-18 38-2 40 42M50 28c10-12 26 6 26 50M50 28c8-4 12 20 12 54"/></g>`,
  },
  bamboo: {
    words: 'bamboo reed reeds grass grasses stalk straw',
    drawing: `<path class="la" style="stroke-width:6" d="M36 96V68M36 64V36M36 32V4M62 96V76M62 72V46M62 42V14"/><path class="b" d="M37 34c10-12 20-12 28-8-8 8-18 12-28 8zM35 66C24 56 14 56 6 62c10 8 20 10 29 4zM63 44c10-12 20-12 30-6-10 8-20 12-30 6zM61 74c-8-10-18-10-24-6 6 8 16 12 24 6zM37 8C44-2 54 0 60 4c-6 6-14 8-23 4z"/>`,
  },
  flower: {
    words:
      'flower flowers rose roses tulip poppy camellia peony blossom blossoms plum cherry garden gardener bloom sunflower',
    drawing: `<path class="la" d="M50 96V48"/><path class="b" d="M50 82c-18 2-28-6-32-20 16-2 28 4 32 20zM50 74c14 0 24-6 28-18-14-2-24 4-28 18z"/><g class="a"><circle cx="50" cy="17" r="13"/><circle cx="68" cy="30" r="13"/><circle cx="61" cy="50" r="13"/><circle cx="39" cy="50" r="13"/><circle cx="32" cy="30" r="13"/></g><circle class="c" cx="50" cy="36" r="10"/>`,
  },
  lotus: {
    words: 'lotus lily lilies pond orchid',
    drawing: `<path class="b" d="M4 56c18-4 34 6 46 30C28 88 8 78 4 56zM96 56c-18-4-34 6-46 30 22 2 42-8 46-30z"/><path class="a" d="M14 32c18 0 32 16 36 54C28 76 14 56 14 32zM86 32c-18 0-32 16-36 54 22-10 36-30 36-54z"/><path class="c" d="M50 12c16 20 18 50 0 74-18-24-16-54 0-74z"/><path class="la" d="M14 95h72"/>`,
  },
  leaf: {
    words: 'leaf leaves autumn ginkgo maple fallen fern herb herbs',
    drawing: `<path class="a" d="M84 8c8 40-8 72-48 72C20 80 14 68 16 58 20 30 48 10 84 8z"/><path class="lc" d="M72 20C52 34 32 56 12 94M52 38l-2 28M38 54l-2 18M58 34l20 0M42 48l24 2"/>`,
  },
  fruit: {
    words:
      'fruit orange oranges persimmon persimmons apple apples pear lemon lemons peach pomegranate fig figs cherries quince',
    drawing: `<path class="a" d="M50 30c28-8 42 8 42 28 0 22-16 38-42 38S8 80 8 58c0-20 14-36 42-28z"/><path class="b" d="M70 28c14 4 22 16 22 30 0 22-16 38-42 38 26-8 32-38 20-68z"/><path class="la" d="M50 32c0-10 2-18 8-24"/><path class="c" d="M52 22c8-14 24-16 36-10-8 12-24 16-36 10z"/>`,
  },
  mountain: {
    words: 'mountain mountains peak summit alps hill hills volcano cliff glacier valley pass',
    drawing: `<path class="b" d="M44 96 74 36l26 60z"/><path class="a" d="M0 96 40 14l40 82z"/><path class="c" d="M40 14 54 43l-8-4-6 8-8-8-6 5z"/><path class="c" d="m74 36 8 18-7-3-5 5-5-4z"/>`,
  },
  desert: {
    words: 'desert dune dunes sand oasis sahara',
    drawing: `<circle class="c" cx="68" cy="26" r="14"/><path class="b" d="M0 66c24-18 46-20 100-4v34H0z"/><path class="a" d="M0 82c30 0 40-22 60-22 0 14 14 22 40 22v14H0z"/>`,
  },
  cloud: {
    words: 'cloud clouds fog mist wind windy breeze storm weather sky thunder',
    isAloft: true,
    drawing: `<path class="c" d="M24 70C8 70 2 60 2 50c0-12 10-18 20-18 4-14 16-20 28-20 16 0 26 10 28 24 12 0 20 6 20 18 0 10-8 16-20 16z"/><path class="lb" d="M20 82h44M74 82h10M34 93h44"/>`,
  },
  rain: {
    words: 'rain rainy raindrop raindrops drizzle downpour monsoon',
    isAloft: true,
    drawing: `<path class="a" d="M24 50C10 50 4 42 4 34c0-10 8-16 18-16C26 6 38 2 48 2c14 0 24 8 26 20 12 0 22 4 22 14 0 8-8 14-18 14z"/><path class="lc" d="m26 62-8 24M44 60l-10 34M62 60 52 88M80 62 70 94"/>`,
  },
  snow: {
    words: 'snow snowflake snowflakes snowy snowfall ice icy frost blizzard snowman winter',
    isAloft: true,
    drawing: `<g class="lc"><path d="M50 6v88M12 28l76 44M88 28 12 72"/><path d="m40 12 10 10 10-10M40 88l10-10 10 10M12 42l13-7-3-14M88 58l-13 7 3 14M12 58l13 7-3 14M88 42l-13-7 3-14"/></g>`,
  },
  river: {
    words: 'river rivers stream creek canal lake brook delta',
    drawing: `<path class="a" d="M0 40c24-16 40-16 50-4 10-14 32-14 50 4v56H0z"/><path class="c" d="M52 40c10 10-24 14-18 26 6 10 40 10 24 30h36C92 76 54 74 54 62c0-8 16-14-2-22z"/><circle class="c" cx="72" cy="14" r="8"/>`,
  },
  island: {
    words: 'island islands islet atoll lagoon',
    floats: true,
    drawing: `<path class="la" style="stroke-width:5" d="M52 78c-4-22-2-36 6-52"/><path class="b" d="M58 26c-14-14-30-10-38 4 14-6 26-6 38-4zM58 26C48 2 68 0 82 8 70 10 62 16 58 26zM58 26c18-10 32 0 34 16-10-10-20-14-34-16zM58 26c-18 2-24 14-20 28 4-12 10-20 20-28z"/><path class="a" d="M8 86c12-14 28-16 44-16s30 4 40 16z"/><path class="lc" d="M2 94h30M42 94h54"/>`,
  },
  mushroom: {
    words: 'mushroom mushrooms moss seed seeds root roots acorn',
    drawing: `<path class="c" d="M42 54h18c0 16 2 28 8 42H34c6-14 8-26 8-42z"/><path class="a" d="M6 56C6 24 26 8 50 8s44 16 44 48c-20 6-68 6-88 0z"/><circle class="c" cx="34" cy="32" r="7"/><circle class="c" cx="58" cy="24" r="5"/><circle class="c" cx="70" cy="42" r="7"/><circle class="c" cx="20" cy="46" r="4"/>`,
  },
}
