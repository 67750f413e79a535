/*
 * Sets the first motif large on a table before a circle or an arch, with the words around it. One
 * scheme supplies the ground, the words and the motif, and the table, backdrop and shadow are
 * mixed from its colours. The art is layered from back to front, and the language then chooses
 * between an upright title column and a title across the top.
 */
import type { Book, Cover } from '../book.ts'
import { hasColumns } from '../lettering.ts'
import { mix } from '../palettes.ts'
import { halo, stand } from '../scenery.ts'
import { schemeFor } from './scheme.ts'

/** One thing on a table, large and plain as on a poster. */
export function still({ title, author, language, mood, palette, motifs, chance }: Book): Cover {
  const { ground, text, a, b, c } = schemeFor(mood, palette, chance)
  const table = mix(ground, a, 0.28)
  const columns = hasColumns(language)
  // The level everything is measured from. At 580 the table begins at 568 and the motif is placed
  // at 588, so it sits on the table top and not on its edge.
  const foot = columns ? 590 : 580
  // With columns the thing moves left of the middle, towards the side away from the title.
  const x = columns ? 220 : 250
  const size = columns ? 300 : 290
  const [haloWash, haloFill] = halo(c)
  const isRound = chance.is(0.55)
  // Both backdrops reach below the table edge, and the table painted later cuts them off. For size
  // 290 the circle is centred at 435 with radius 179.8, so it would end near 615.
  const backdrop = isRound
    ? `<circle cx="${x}" cy="${foot - size * 0.5}" r="${size * 0.62}" style="fill:${mix(ground, c, 0.32)}"/>`
    : `<path style="fill:${mix(ground, c, 0.28)}" d="M${x - 150} ${foot}V${foot - 250}a150 150 0 0 1 300 0v250z"/>`
  // The far corner is shifted by 150 and 110, so the shadow falls to the lower right.
  const [shadow] = [
    `<path style="fill:${mix(table, palette.ink, 0.35)};opacity:.5" d="M${x - size * 0.36} ${foot + 2}h${size * 0.72}l150 110h-${size * 0.9}z"/>`,
  ]
  // The order of the pieces is the order of painting: a shadow or wash placed after the motif
  // would cover it.
  const art = `<path style="fill:${ground}" d="M0 0h500v700H0z"/>${backdrop}<path style="fill:${table}" d="M0 ${foot - 12}h500V700H0z"/>${shadow}${haloWash}${stand(motifs[0], x, foot + 8, size, { a, b, c, g: haloFill })}`
  if (columns)
    return {
      art,
      lettering: [
        {
          text: title,
          language,
          voice: chance.pick(['display', 'brush', 'book']),
          weight: 800,
          place: [300, 36, 164, 350],
          size: 84,
          color: text,
          isVertical: true,
          align: 'start',
          leading: 1.12,
        },
        {
          text: author,
          language,
          voice: 'book',
          weight: 600,
          place: [36, 644, 428, 30],
          size: 22,
          color: text,
          spacing: 0.14,
          align: 'start',
        },
      ],
    }
  return {
    art,
    lettering: [
      {
        text: title,
        language,
        voice: chance.pick(['display', 'modern', 'italic']),
        weight: 700,
        place: [36, 40, 428, 206],
        size: 92,
        color: text,
        leading: 0.98,
      },
      {
        text: author,
        language,
        voice: 'modern',
        weight: 600,
        place: [36, 642, 428, 30],
        size: 19,
        color: text,
        spacing: 0.12,
        isUpper: true,
      },
    ],
  }
}
