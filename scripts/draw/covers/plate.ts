/*
 * Builds a cover from a framed landscape and a flat ground that carries the words. The language
 * decides the layout: with columns the title stands to the right of a tall picture, otherwise
 * title and author lie below a wide one. The picture is drawn in its own coordinates, then set
 * into the 500 by 700 page, and the lettering is handed back beside the art.
 */
import type { Book, Cover } from '../book.ts'
import { landOf } from '../lands.ts'
import { hasColumns } from '../lettering.ts'
import { mix } from '../palettes.ts'
import { scene } from '../scene.ts'

/** A picture set into the page like a plate into a book, the words beside it on paper. */
export function plate({ title, author, language, idea, mood, palette, motifs, chance }: Book): Cover {
  const columns = hasColumns(language)
  const { paper, light, deep, ink, accent } = palette
  // Paper is listed twice to weight the pick towards it; deep is the one ground that turns the
  // words pale.
  const ground = chance.pick([paper, paper, mix(light, paper, 0.4), deep])
  const color = ground === deep ? paper : ink
  // Picture and title must not meet: 36 + 296 ends at 332 and the title column begins at 340; 36 +
  // 400 ends at 436 and the title begins at 458.
  const [left, top, width, height] = columns ? [36, 36, 296, 628] : [36, 36, 428, 400]
  // A motif that is aloft cannot stand on the land, so if all are aloft the scene gets no hero.
  const standing = motifs.find(({ isAloft }) => !isAloft)
  const horizon = height * chance.between(0.46, 0.6)
  const heroX = width * chance.between(0.32, 0.68)
  // The disc takes the side away from the hero: with heroX at 0.6 of the width it stands at 0.26.
  const picture = scene({
    land: landOf(idea),
    mood,
    palette,
    chance,
    width,
    height,
    horizon,
    disc: { x: width * (heroX > width / 2 ? 0.26 : 0.74), y: horizon - height * 0.14, size: chance.between(26, 46) },
    hero: standing ? { motif: standing, x: heroX, size: columns ? 130 : 140 } : undefined,
  })
  const art = `<path style="fill:${ground}" d="M0 0h500v700H0z"/><svg x="${left}" y="${top}" width="${width}" height="${height}">${picture}</svg>`
  if (columns)
    return {
      art: `${art}<path style="fill:${accent}" d="M408 610h14v14h-14z"/>`,
      lettering: [
        {
          text: title,
          language,
          voice: chance.pick(['book', 'display']),
          weight: 700,
          place: [340, 38, 148, 420],
          size: 76,
          color,
          isVertical: true,
          align: 'start',
          stand: 'center',
          spacing: 0.04,
          leading: 1.1,
        },
        {
          text: author,
          language,
          voice: 'book',
          place: [396, 470, 40, 130],
          size: 21,
          color,
          isVertical: true,
          align: 'end',
          stand: 'center',
          spacing: 0.12,
        },
      ],
    }
  return {
    art,
    lettering: [
      {
        text: title,
        language,
        voice: chance.pick(['book', 'display']),
        weight: 600,
        place: [36, 458, 428, 160],
        size: 74,
        color,
        leading: 1,
        align: 'start',
      },
      {
        text: author,
        language,
        voice: 'modern',
        place: [36, 634, 428, 30],
        size: 18,
        color: ground === deep ? light : deep,
        spacing: 0.14,
        isUpper: true,
        align: 'start',
        stand: 'end',
      },
    ],
  }
}
