/*
 * Holds human figures, and a face and a hand, as data for the shared collection. This table is
 * spread last in all-motifs.ts, so a word listed here wins over the same word in any other table,
 * and a repeated key would replace the earlier motif. Common words such as "old" and "school"
 * therefore decide for people wherever they occur in a text, which is worth weighing before adding
 * another everyday word.
 */
import type { Motifs } from './motif.ts'

/**
 * Several words may lead to one motif, which is then returned once: "old man’s hands" loses its
 * ’s, gives walker, walker and hand, and ends as walker and hand. "night-watch" is listed whole so
 * that it gives keeper; taken apart, its "watch" would give clock. In the keeper, the arm ends at
 * (78, 50), on the top edge of the lantern, and the halo is centred at (80, 58), close to the
 * lantern's middle, so these three must move together. No entry sets a flag, so the figures stand
 * on the ground.
 */
export const people: Motifs = {
  walker: {
    words:
      'man woman figure person traveler traveller wanderer pilgrim stranger walker old widow father grandfather monk',
    drawing: `<circle class="a" cx="50" cy="14" r="9"/><path class="a" d="M42 24h16c8 10 12 30 12 50H58l4 22h-8l-5-22-7 22h-8l6-22H30c0-20 4-40 12-50z"/><path class="b" d="M50 24h8c8 10 12 30 12 50H54z"/><path class="la" d="M68 46 80 96"/>`,
  },
  keeper: {
    words: 'keeper watchman night-watch guard lamplighter miner',
    drawing: `<circle class="g" cx="80" cy="58" r="34"/><circle class="a" cx="42" cy="14" r="9"/><path class="a" d="M30 10h24l-4-8H36zM34 24h16c8 10 12 30 12 50H50l4 22h-8l-5-22-7 22h-8l6-22H22c0-20 4-40 12-50z"/><path class="la" d="m50 34 28 10v6"/><path class="c" d="M72 50h14l2 16H70z"/>`,
  },
  child: {
    words: 'child children girl boy kid schoolgirl schoolboy daughter son orphan twins student school',
    drawing: `<circle class="a" cx="50" cy="28" r="13"/><path class="a" d="M40 42h20l16 36H58v18h-6V80h-4v16h-6V78H24z"/><path class="c" d="M36 20c6-10 24-12 30 2z"/><path class="b" d="m44 42 12 0 4 9H40z"/>`,
  },
  couple: {
    words: 'couple lovers lover friends wedding dance dancers sisters brothers marriage kiss',
    drawing: `<circle class="a" cx="32" cy="18" r="10"/><circle class="b" cx="68" cy="22" r="10"/><path class="a" d="M22 30h20c8 12 8 30 6 44h-6v22h-7V74h-4v22h-7V74h-6c-4-14-4-30 4-44z"/><path class="b" d="M58 34h20c6 14 12 28 14 42H76v20h-6V76h-4v20h-6V76H50c0-14 2-28 8-42z"/><circle class="c" cx="50" cy="48" r="4"/>`,
  },
  face: {
    words: 'face portrait memory dream dreams sleeper sleep ghost ghosts spirit shadow',
    drawing: `<path class="a" d="M70 96H30V78c-14-8-20-22-18-36C14 18 34 4 54 6c24 2 36 20 34 40l8 16-8 4v12c-4 6-12 6-18 4z"/><path class="c" d="M48 26a18 18 0 1 0 18 26 15 15 0 0 1-18-26z"/>`,
  },
  hand: {
    words: 'hand hands palm glove fingers fortune',
    drawing: `<path class="a" d="M32 96c-2-14-10-20-20-34-4-8 4-12 10-6l10 10V22c0-8 10-8 10 0v24l2-36c0-8 11-8 11 0l1 36 4-30c1-8 11-6 10 2l-2 32 6-18c3-7 11-4 10 3-4 22-8 42-16 61z"/><path class="c" d="M50 60c2 8 4 10 12 12-8 2-10 4-12 12-2-8-4-10-12-12 8-2 10-4 12-12z"/>`,
  },
}
