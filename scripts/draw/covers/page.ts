import type { Book, Cover, PageDrawing } from '../book.ts'
import { hasColumns, type Lettering } from '../lettering.ts'
import { symbolsFor } from '../motifs/all-motifs.ts'

type Place = Lettering['place']

const lines: Record<PageDrawing['titleAt'], [title: Place, author: Place]> = {
  top: [
    [36, 40, 428, 200],
    [36, 646, 428, 34],
  ],
  bottom: [
    [36, 440, 428, 186],
    [36, 646, 428, 34],
  ],
  left: [
    [36, 40, 270, 300],
    [36, 646, 428, 34],
  ],
  right: [
    [194, 40, 270, 300],
    [36, 646, 428, 34],
  ],
}

const columnsAt: Record<PageDrawing['titleAt'], [title: Place, author: Place]> = {
  top: lines.top,
  bottom: lines.bottom,
  left: [
    [30, 36, 190, 470],
    [36, 646, 428, 34],
  ],
  right: [
    [280, 36, 190, 470],
    [36, 646, 428, 34],
  ],
}

/** A drawing made for this work alone, to the edges of the page. */
export function page({ title, author, language, palette, chance, page }: Book): Cover {
  if (!page) throw new Error(`"${title}" has no drawing of its own for the style "page".`)
  const { titleAt, titleRoom, titleColor, authorColor } = page
  const color = palette[titleColor]
  const isVertical = hasColumns(language) && (titleAt === 'left' || titleAt === 'right')
  const [[left, top, width, height], authorPlace] = (isVertical ? columnsAt : lines)[titleAt]
  const room = titleRoom ?? height
  const titlePlace: Place = [left, titleAt === 'bottom' ? top + height - room : top, width, room]
  const align = isVertical || titleAt === 'left' ? 'start' : titleAt === 'right' ? 'end' : 'center'
  return {
    art: symbolsFor(page.drawing) + page.drawing,
    lettering: [
      {
        text: title,
        language,
        voice: chance.pick(['display', 'book', 'modern']),
        weight: 700,
        place: titlePlace,
        size: 88,
        color,
        leading: isVertical ? 1.15 : 1,
        isVertical,
        align,
        stand: titleAt === 'bottom' ? 'end' : titleAt === 'left' && isVertical ? 'end' : 'start',
      },
      {
        text: author,
        language,
        voice: hasColumns(language) ? 'book' : 'modern',
        weight: 600,
        place: authorPlace,
        size: 20,
        stand: 'center',
        color: palette[authorColor],
        spacing: 0.12,
        isUpper: true,
        align: isVertical && titleAt === 'right' ? 'end' : align,
      },
    ],
  }
}
