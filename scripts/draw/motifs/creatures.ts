/*
 * Holds the animals as plain data, each entry pairing the English words that call for it with the
 * SVG markup that shows it. The table runs no logic of its own: all-motifs.ts spreads it into the
 * shared motifs object, then turns each key and each listed word into an entry of one lookup map.
 * A line of text reaches an animal through motifsIn, which reads that map. A finished drawing
 * reaches it through symbolsFor, which wraps the markup in a symbol whose id is the key, so words
 * and keys serve two separate paths.
 */
import type { Motifs } from './motif.ts'

/**
 * Lookup does no stemming, so a plural works only when written out, and related forms may part
 * ways: "goose" gives goose, which floats, but "geese" gives swallow, which is aloft. Swallow and
 * moth are the aloft entries, goose and duck the floating ones; the others set neither flag and
 * count as standing on the ground. Shapes paint in written order, so the owl's eyes need the
 * circle of radius 11 before the one of radius 5 on the same centre, or the pupil would vanish.
 * The dragon's width of 9 sits in an inline style because that outranks a class rule, which a
 * plain attribute does not.
 */
export const creatures: Motifs = {
  bird: {
    words: 'bird birds sparrow sparrows nightingale finch robin pigeon pigeons parrot canary magpie',
    drawing: `<path class="a" d="M12 40c2-14 14-20 24-16 8 3 10 10 18 18 12 10 26 12 42 30-14-2-20-4-28-4-6 10-18 14-28 12C24 78 16 62 20 46z"/><path class="b" d="M40 48c10 2 20 8 26 18-14 6-26 0-26-18z"/><path class="c" d="m12 40 9-4v8z"/><circle class="c" cx="28" cy="34" r="2.6"/><path class="la" d="M40 80v14M50 79v15M32 95h26"/>`,
  },
  crane: {
    words: 'crane cranes heron herons stork egret',
    drawing: `<path class="a" d="M34 40c14-8 34-4 58 14-20 12-44 18-56 6-6-6-6-14-2-20z"/><path class="b" d="M62 46c12 2 22 6 30 8-8 6-20 10-32 11z"/><path class="la" d="M38 46C22 34 42 26 30 12M48 64v32M58 62l-2 18 6 16"/><circle class="a" cx="28" cy="11" r="5"/><path class="c" d="M25 8 4 14l22 1z"/><path class="c" d="M26 4h7l1 4-8 1z"/>`,
  },
  swallow: {
    words: 'swallow swallows swift gull gulls seagull seagulls geese migrating flock',
    isAloft: true,
    drawing: `<path class="a" d="M4 26c20 0 34 8 42 20C56 30 70 14 94 8 84 26 76 40 60 54c8 10 18 16 32 36-14-8-22-14-32-24 0 10-2 18-10 28 0-12-2-22-8-32C30 56 18 44 4 26z"/><circle class="c" cx="46" cy="56" r="2.4"/>`,
  },
  crow: {
    words: 'crow crows raven ravens rook jackdaw blackbird',
    drawing: `<path class="a" d="M6 34 22 28c4-10 20-12 28-4 6 6 8 14 18 24 8 8 20 22 26 38L72 74C58 82 36 78 28 62c-4-8-4-16-6-22z"/><path class="b" d="M42 46c12 6 24 18 32 28-20 4-34-10-32-28z"/><circle class="c" cx="33" cy="29" r="3"/><path class="la" d="M46 78v16M56 79v15M38 95h28"/>`,
  },
  owl: {
    words: 'owl owls',
    drawing: `<path class="a" d="M22 8c8 6 12 6 28 6s20 0 28-6c2 12 2 20 2 36 0 30-10 46-30 46S20 74 20 44c0-16 0-24 2-36z"/><path class="b" d="M30 54c10 4 30 4 40 0 0 20-8 32-20 32S30 74 30 54z"/><circle class="c" cx="37" cy="34" r="11"/><circle class="c" cx="63" cy="34" r="11"/><circle class="a" cx="37" cy="34" r="5"/><circle class="a" cx="63" cy="34" r="5"/><path class="c" d="M46 42h8l-4 9z"/><path class="la" d="M10 94h80M40 88v6M60 88v6"/>`,
  },
  cat: {
    words: 'cat cats kitten',
    drawing: `<path class="a" d="M28 8l12 10h16L68 8c4 14 2 26-6 34 14 10 18 30 16 54H26c-2-22 2-42 12-54-10-8-13-20-10-34z"/><path class="la" d="M76 90c20 0 20-24 8-30"/><circle class="c" cx="41" cy="29" r="3"/><circle class="c" cx="56" cy="29" r="3"/><path class="lb" d="M44 96V72M58 96V72"/>`,
  },
  dog: {
    words: 'dog dogs hound puppy',
    drawing: `<path class="a" d="M8 30 28 24c4-8 16-10 24-4l4 20c14 4 26 6 30 14 6 14 4 30 4 42H78c0-14-2-18-6-20-10 4-20 4-28 0v20H32V54c-4-4-6-8-6-12l-16-4z"/><path class="b" d="M42 20c10 0 16 8 14 26-8-2-14-12-14-26z"/><path class="la" d="M86 56c10-4 10-16 6-24"/><circle class="c" cx="32" cy="30" r="2.4"/>`,
  },
  fox: {
    words: 'fox foxes wolf wolves jackal',
    drawing: `<path class="a" d="M14 14 30 24h16L62 14c4 14 0 26-8 34 14 6 20 22 20 48H32C28 78 28 62 32 52 18 42 12 30 14 14z"/><path class="c" d="M38 58c-10-4-16-12-20-20 8 2 14 4 20 10 6-6 12-8 20-10-4 8-10 16-20 20z"/><path class="b" d="M72 96c-4-18 2-32 18-38 8 14 6 34-10 38z"/><path class="c" d="M90 58c4 8 4 16 2 22-4-4-8-10-8-18z"/><circle class="b" cx="30" cy="36" r="2.6"/><circle class="b" cx="46" cy="36" r="2.6"/>`,
  },
  horse: {
    words: 'horse horses pony mare rider cavalry donkey mule camel camels caravan',
    drawing: `<path class="a" d="M8 32c4-12 14-20 24-22l2-6 6 8c8 6 10 18 14 26 14 0 24 0 32 6 8 8 6 18 6 26l-2 26h-8l-2-24c-6-2-10-4-12-8-8 4-18 4-26 2l-2 30h-8l-2-32c-6-8-6-18-4-28l-12 4z"/><path class="b" d="M40 12c8 6 12 20 16 28l-8 2c-2-10-4-20-8-30z"/><path class="la" d="M88 48c8 4 8 16 6 28"/>`,
  },
  deer: {
    words: 'deer stag elk reindeer antlers doe',
    drawing: `<path class="la" d="M30 26C22 20 20 10 22 2M24 16 12 10M36 26C42 18 44 10 42 2M41 16l12-8"/><path class="a" d="M14 38c4-8 10-14 20-14 8 0 10 6 10 14l4 12c14 0 28 0 36 6 4 6 4 14 2 20l2 20h-7l-5-22c-8 2-18 2-26 0l-2 22h-7l-1-24c-6-6-8-14-8-24l-12-4z"/><circle class="c" cx="30" cy="34" r="2"/>`,
  },
  hare: {
    words: 'rabbit rabbits hare hares bunny',
    drawing: `<path class="a" d="M36 36C26 22 26 8 32 2c8 6 12 18 12 30 4-12 10-20 18-24 2 10-2 24-12 32 8 4 8 14 4 20 18 0 28 12 28 36H26c0-12 2-20 8-26-12-2-16-10-12-20 2-6 8-12 14-14z"/><circle class="c" cx="84" cy="82" r="8"/><circle class="c" cx="32" cy="50" r="2.8"/>`,
  },
  moth: {
    words: 'moth moths butterfly butterflies insect insects beetle cicada cricket bee bees dragonfly',
    isAloft: true,
    drawing: `<path class="a" d="M48 40C40 16 18 6 4 12c0 22 12 36 34 38-14 4-22 16-18 34 14 4 24-6 28-24zM52 40C60 16 82 6 96 12c0 22-12 36-34 38 14 4 22 16 18 34-14 4-24-6-28-24z"/><circle class="c" cx="24" cy="28" r="7"/><circle class="c" cx="76" cy="28" r="7"/><path class="b" d="M46 36h8v34l-4 10-4-10z"/><path class="la" d="M48 34C44 24 38 20 36 16M52 34c4-10 10-14 12-18"/>`,
  },
  snail: {
    words: 'snail snails turtle tortoise slow',
    drawing: `<path class="a" d="M4 88c8-2 12-10 10-22-2-8 2-14 8-14l6 34h62c4 0 6 4 6 8H10z"/><circle class="b" cx="58" cy="58" r="30"/><path class="lc" d="M58 58c4-6 12 0 8 8-6 8-22 4-20-10 2-16 24-20 32-6 6 14-2 30-18 32"/><path class="la" d="M16 54 10 40M22 52l2-14"/>`,
  },
  dragon: {
    words: 'dragon dragons serpent snake',
    drawing: `<path class="la" stroke-width="9" style="stroke-width:9" d="M20 28c20-14 42-6 40 10S24 52 26 68s34 20 60 8"/><path class="a" d="M2 34 18 14l4 6 10-8-2 12c4 8-2 16-10 16z"/><path class="b" d="m46 18 8-10 4 12zM62 30l12-4-6 12zM38 50l-4-10 12 4zM22 58 12 56l6 10zM40 84l-4 12 12-8zM62 86l2 10 8-10z"/><circle class="c" cx="19" cy="27" r="2.8"/><path class="a" d="m84 66 14 2-10 14z"/>`,
  },
  hen: {
    words: 'hen hens chicken chickens rooster cock egg eggs',
    drawing: `<path class="b" d="M22 20c-4-8 2-12 6-8 0-8 8-8 8-2 6-4 10 2 6 8z"/><path class="a" d="M18 28c4-10 20-12 24 0 2 10 6 16 18 16 12 0 20-8 30-18 8 30-4 58-38 58-24 0-34-14-30-34z"/><path class="c" d="M18 26 6 32l12 4z"/><path class="b" d="M20 36c6 4 4 12 0 12s-6-8 0-12zM44 56c10-4 22-2 30-8 0 14-10 22-20 20-6-2-10-6-10-12z"/><circle class="c" cx="28" cy="27" r="2.8"/><path class="lc" d="M44 84v11h-8M58 84v11h-8"/>`,
  },
  goose: {
    words: 'goose gander swan swans',
    floats: true,
    drawing: `<path class="a" d="M26 8c12-2 18 6 16 18-2 14-6 22 4 28 14 4 34-4 50-12-2 22-14 42-42 42-26 0-38-18-32-38 2-10 6-16 4-22-6 0-8-14 0-16z"/><path class="c" d="M24 12 4 20c4 6 14 6 20 4z"/><path class="b" d="M48 60c12 4 24-2 34-8-2 14-12 22-22 20-8-2-12-6-12-12z"/><circle class="c" cx="31" cy="16" r="2.6"/><path class="lc" d="M46 84v11h-9M60 83v12h-9"/>`,
  },
  duck: {
    words: 'duck ducks duckling ducklings drake',
    floats: true,
    drawing: `<path class="a" d="M18 26c2-16 30-18 32 2 0 10-6 16-4 22 14 2 34 0 48-10 4 24-8 46-40 46-30 0-44-16-38-34 2-8 6-10 4-16-2-2-3-6-2-10z"/><path class="c" d="M18 26C10 24 4 26 2 30c4 6 12 6 17 4z"/><path class="b" d="M46 60c10 4 24 2 34-4-2 14-10 20-20 20-8 0-14-8-14-16z"/><circle class="c" cx="30" cy="24" r="3"/><path class="b" d="M20 44c8 4 20 4 27 2l-1 4c-8 2-18 2-26-2z"/>`,
  },
}
