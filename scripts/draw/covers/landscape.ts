/*
 * Turns the words of the idea into a land, lets the scene draw it over the whole page and lays
 * title and author on top. One throw of chance settles the side of the hero, and the disc in the
 * sky goes to the other. The language then decides between upright columns and ordinary lines. The
 * scene uses the same chance as the layout, so the voice of the title, picked last, depends on how
 * many draws went before.
 */
import type { Book, Cover } from '../book.ts'
import { landOf } from '../lands.ts'
import { hasColumns } from '../lettering.ts'
import { isDarkMood } from '../light.ts'
import { scene } from '../scene.ts'

/** A country to the edges of the page, with the title in its sky. */
export function landscape({ title, author, language, idea, mood, palette, motifs, chance }: Book): Cover {
  const land = landOf(idea)
  const isDark = isDarkMood(mood)
  const color = isDark ? palette.paper : palette.ink
  // The first motif that does not belong in the air; if there is none, the scene gets no hero.
  const standing = motifs.find(({ isAloft }) => !isAloft)
  const isRight = chance.is(0.5)
  const columns = hasColumns(language)
  const horizon = chance.between(360, 430)
  const heroX = isRight ? chance.between(300, 370) : chance.between(130, 200)
  const art = scene({
    land,
    mood,
    palette,
    chance,
    width: 500,
    height: 700,
    horizon,
    disc:
      mood === 'inner'
        ? undefined
        : {
            x: columns ? (isRight ? 140 : 360) : isRight ? 150 : 350,
            y: horizon - chance.between(20, 70),
            size: chance.between(38, 74),
          },
    hero: standing ? { motif: standing, x: heroX, size: chance.between(110, 165) } : undefined,
  })
  // Snow and bright water are too light for light letters.
  const isPale = mood === 'winter' || (!isDark && (land === 'sea' || land === 'river'))
  // With a dark mood by the sea both texts are paper; by day there both are ink. By day in a
  // forest the title is ink on the sky, the author paper on the ground.
  const authorColor = isPale ? palette.ink : palette.paper
  // The columns keep to the hero's side, away from the disc: 270 to 466 on the right, 34 to 230 on
  // the left, each 34 from its edge.
  if (columns)
    return {
      art,
      lettering: [
        {
          text: title,
          language,
          voice: chance.pick(['book', 'display', 'brush']),
          weight: 700,
          place: isRight ? [270, 40, 196, 330] : [34, 40, 196, 330],
          size: 84,
          color,
          isVertical: true,
          align: 'start',
          stand: isRight ? 'start' : 'end',
          spacing: 0.06,
          leading: 1.25,
        },
        {
          text: author,
          language,
          voice: 'book',
          place: [40, 636, 420, 30],
          size: 21,
          color: authorColor,
          spacing: 0.2,
        },
      ],
    }
  return {
    art,
    lettering: [
      {
        text: title,
        language,
        voice: chance.pick(['book', 'display', 'italic']),
        weight: 600,
        place: [36, 46, 428, 220],
        size: 82,
        color,
        leading: 1.02,
        align: 'center',
      },
      {
        text: author,
        language,
        voice: 'modern',
        place: [44, 634, 412, 30],
        size: 18,
        color: authorColor,
        spacing: 0.16,
        isUpper: true,
      },
    ],
  }
}
