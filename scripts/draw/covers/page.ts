/*
 * Sets title and author on a drawing that already fills the page, and puts the symbols it needs in
 * front of it. Where the title goes is the drawing's say; the language only decides whether a
 * title at the side runs in columns.
 */
import type { Book, Cover, PageDrawing } from '../book.ts'
import { hasColumns, type Lettering } from '../lettering.ts'
import { symbolsFor } from '../motifs/all-motifs.ts'

type Place = Lettering['place']

const lines: Record<PageDrawing['titleAt'], Place> = {
  top: [36, 40, 428, 200],
  bottom: [36, 440, 428, 186],
  left: [36, 40, 428, 200],
  right: [36, 40, 428, 200],
}
/**
 * Only the sides differ for columns, which get a narrow, tall place; top and bottom stay as they
 * are for lines.
 */
const columns: typeof lines = { ...lines, left: [30, 36, 190, 470], right: [280, 36, 190, 470] }

/** A drawing made for this work alone, to the edges of the page. */
export function page({ title, author, language, palette, chance, page }: Book): Cover {
  // Reached when a work asks for the style "page" but its drawing is missing or is not a whole
  // page.
  if (!page) throw new Error(`"${title}" has no drawing of its own for the style "page".`)
  const { titleAt, titleRoom, titleColor, authorColor } = page
  const isSide = titleAt === 'left' || titleAt === 'right'
  const isVertical = hasColumns(language) && isSide
  const [left, top, width, height] = (isVertical ? columns : lines)[titleAt]
  // A room of its own replaces the usual height. At the bottom the lower edge stays at 626: a room
  // of 100 starts at 526 instead of 440.
  const room = titleRoom ?? height
  const side = titleAt === 'left' ? 'start' : 'end'
  return {
    art: symbolsFor(page.drawing) + page.drawing,
    lettering: [
      {
        text: title,
        language,
        voice: chance.pick(['display', 'book', 'modern']),
        weight: 700,
        place: [left, titleAt === 'bottom' ? top + height - room : top, width, room],
        size: isVertical ? 88 : 116,
        color: palette[titleColor],
        leading: isVertical ? 1.15 : 1,
        isVertical,
        align: isVertical ? 'start' : isSide ? side : 'center',
        // Columns run from the right: the last one stands at the left edge.
        stand: titleAt === 'bottom' || (isVertical && titleAt === 'left') ? 'end' : 'start',
      },
      {
        text: author,
        language,
        voice: hasColumns(language) ? 'book' : 'modern',
        weight: 600,
        place: [36, 646, 428, 34],
        size: 20,
        stand: 'center',
        color: palette[authorColor],
        spacing: 0.12,
        isUpper: true,
        align: isSide ? side : 'center',
      },
    ],
  }
}
