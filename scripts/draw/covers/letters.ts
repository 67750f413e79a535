/*
 * Fills the page with the title and puts a pale disc behind it and one motif near the foot.
 * Colours come from the scheme for the mood, and the language decides whether the title runs in
 * columns or is stacked in lines. Motif and author share the lower edge, so they swap sides
 * together: with columns the motif is at 90 and the author ends on the right, otherwise it is at
 * 400 and the author starts on the left.
 */
import type { Book, Cover } from '../book.ts'
import { hasColumns } from '../lettering.ts'
import { stand } from '../scenery.ts'
import { schemeFor } from './scheme.ts'

/** The title as large as the page, with one small thing beside it. */
export function letters({ title, author, language, mood, palette, motifs, chance }: Book): Cover {
  const { ground, text, a, b, c } = schemeFor(mood, palette, chance)
  const columns = hasColumns(language)
  const x = chance.pick([130, 250, 370])
  // The disc may run over the edge, which cuts it: at 130 with a radius of 170 it begins at -40.
  const disc = `<circle cx="${x}" cy="${chance.between(180, 420)}" r="${chance.between(110, 170)}" style="fill:${b};opacity:.55"/>`
  return {
    art: `<path style="fill:${ground}" d="M0 0h500v700H0z"/>${disc}${stand(motifs[0], columns ? 90 : 400, 660, 110, { a, b, c })}`,
    lettering: [
      columns
        ? {
            text: title,
            language,
            voice: chance.pick(['book', 'brush']),
            weight: 900,
            place: [36, 30, 430, 530],
            size: 230,
            color: text,
            isVertical: true,
            align: 'start',
            leading: 1.04,
          }
        : {
            text: title,
            language,
            voice: chance.pick(['modern', 'display']),
            weight: 800,
            place: [36, 30, 428, 500],
            size: 190,
            color: text,
            isStacked: true,
            leading: 0.92,
            align: 'start',
          },
      {
        text: author,
        language,
        voice: columns ? 'book' : 'modern',
        weight: 600,
        place: columns ? [160, 610, 304, 50] : [36, 610, 290, 50],
        size: 21,
        color: text,
        spacing: 0.12,
        isUpper: true,
        align: columns ? 'end' : 'start',
        stand: 'end',
      },
    ],
  }
}
