/*
 * Covers the ground with rows of two motifs by turns, then lays a framed paper label over them
 * that holds title and author. The pattern takes its colours from the scheme, mixed with the
 * ground so that it stays behind, while the label keeps to paper and ink. The language chooses
 * between a tall label for columns and a wide one for lines.
 */
import type { Book, Cover } from '../book.ts'
import { hasColumns } from '../lettering.ts'
import { motif } from '../motifs/all-motifs.ts'
import { mix } from '../palettes.ts'
import { stand } from '../scenery.ts'
import { schemeFor } from './scheme.ts'

/** Paper printed all over with a small pattern, and a label stuck on it. */
export function pattern({ title, author, language, mood, palette, motifs, chance }: Book): Cover {
  const { ground, a, b, c } = schemeFor(mood, palette, chance)
  const [first] = motifs
  // Chance is asked only if the work has no second motif, so adding one also shifts the draws
  // below.
  const second = motifs[1] ?? motif(chance.pick(['star', 'leaf', 'flower', 'moon']))
  const step = chance.pick([100, 125])
  const size = step * 0.62
  const soft = { a: mix(ground, a, 0.82), b: mix(ground, b, 0.8), c: mix(ground, c, 0.9) }
  let all = ''
  // Rows start at -1, and -1 % 2 is -1 in JavaScript, so this row counts as odd: first motif, from
  // the left edge. Even rows hold the smaller second motif, half a step further in. With a step of
  // 100 the rows are 72 apart, the motifs 62 and about 38 in size. Both loops run past the page,
  // so the pattern has no bare edge.
  for (let row = -1, y = step * 0.8; y < 700 + step; row++, y += step * 0.72)
    for (let x = row % 2 ? 0 : step / 2; x <= 500 + step / 2; x += step) {
      const isFirst = row % 2 !== 0
      all += stand(isFirst ? first : second, x, y, isFirst ? size : size * 0.62, soft)
    }
  const { paper, ink, accent } = palette
  const color = ink
  // A sheet with two frames, 9 and 14 inside its edge; each loses twice that in width, so 360
  // gives 342 and 332.
  const label = (x: number, y: number, wide: number, tall: number) =>
    `<path style="fill:${paper}" d="M${x} ${y}h${wide}v${tall}h-${wide}z"/><path style="fill:none;stroke:${ink};stroke-width:2.5" d="M${x + 9} ${y + 9}h${wide - 18}v${tall - 18}h-${wide - 18}z"/><path style="fill:none;stroke:${ink};stroke-width:1" d="M${x + 14} ${y + 14}h${wide - 28}v${tall - 28}h-${wide - 28}z"/>`
  const base = `<path style="fill:${ground}" d="M0 0h500v700H0z"/>${all}`
  if (hasColumns(language)) {
    // Spreading counts whole characters, also those that take two units in a string. Eight or more
    // get the wider label, and the places for the text follow its width.
    const wide = [...title].length > 7 ? 190 : 124
    return {
      art: `${base}${label(48, 48, wide, 440)}`,
      lettering: [
        {
          text: title,
          language,
          voice: chance.pick(['book', 'brush', 'display']),
          weight: 800,
          place: [68, 74, wide - 40, 318],
          size: 66,
          color,
          isVertical: true,
          align: 'center',
          stand: 'center',
          leading: 1.15,
        },
        {
          text: author,
          language,
          voice: 'book',
          place: [68, 396, wide - 40, 72],
          size: 20,
          color: mix(ink, accent, 0.2),
          isVertical: true,
          align: 'end',
          stand: 'center',
          spacing: 0.08,
        },
      ],
    }
  }
  // The label is 240 high, so it covers 90 to 330 or 230 to 470; both texts hang on this value and
  // move with it.
  const top = chance.pick([90, 230])
  return {
    art: `${base}${label(70, top, 360, 240)}`,
    lettering: [
      {
        text: title,
        language,
        voice: chance.pick(['book', 'italic', 'display']),
        weight: 600,
        place: [96, top + 26, 308, 140],
        size: 50,
        color,
        leading: 1.02,
        stand: 'center',
      },
      {
        text: author,
        language,
        voice: 'modern',
        place: [96, top + 182, 308, 26],
        size: 16,
        color,
        spacing: 0.14,
        isUpper: true,
      },
    ],
  }
}
