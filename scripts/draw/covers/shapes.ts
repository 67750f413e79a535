/*
 * Covers the upper 500 units of the page with a four by four field of turned paper cuts, then lays
 * a window of two by two cells over it for the first motif. The mood chooses between a dark and a
 * pale set of colours for window, motif and words. Title and author take the 200 units left below
 * the field.
 */
import type { Book, Cover } from '../book.ts'
import { mix } from '../palettes.ts'
import { stand } from '../scenery.ts'

/** A field of plain shapes, as cut from coloured paper, with the motif in one of them. */
export function shapes({ title, author, language, mood, palette, motifs, chance }: Book): Cover {
  const { paper, light, mid, deep, ink, accent } = palette
  const isDark = mood === 'night' || mood === 'dusk'
  const inks: [string, ...string[]] = [light, mid, deep, accent, paper, isDark ? ink : light]
  const side = 125
  // Each cut is drawn for a cell of 125 units, so a change of side needs new paths and a new
  // turning point.
  const cuts = [
    'M0 0h125a125 125 0 0 1-125 125z',
    'M0 0h125v62.5a62.5 62.5 0 0 1-125 0z',
    'M62.5 6a56.5 56.5 0 1 1 0 113 56.5 56.5 0 1 1 0-113z',
    'M0 125 125 0v125z',
    'M0 0a125 125 0 0 1 125 125A125 125 0 0 1 0 0z',
    'M0 0h20v125H0zM35 0h20v125H35zM70 0h20v125H70zM105 0h20v125h-20z',
    'M0 0h125A125 125 0 0 1 0 125V90a90 90 0 0 0 90-90H60A60 60 0 0 1 0 60z',
    'M0 125a62.5 62.5 0 0 1 125 0zM0 62.5a62.5 62.5 0 0 1 125 0z',
  ] as const
  // Nine homes, three across and three down, keep the double cell inside the field. Home 5 gives
  // column 2 and row 1, so the window starts at 250, 125 and ends at 500, 375.
  const home = chance.whole(0, 8)
  const place = [home % 3, Math.floor(home / 3)]
  let field = ''
  for (let row = 0; row < 4; row++)
    for (let column = 0; column < 4; column++) {
      const back = chance.pick(inks)
      // Filtering by value also drops a colour that is listed twice, so a cut never vanishes into
      // its own back.
      const rest = inks.filter((color) => color !== back) as [string, ...string[]]
      const [x, y] = [column * side, row * side]
      // The extra half unit lets neighbouring cells overlap, which hides hairline gaps between
      // them.
      field += `<path style="fill:${back}" d="M${x} ${y}h${side + 0.5}v${side + 0.5}h-${side + 0.5}z"/><path transform="translate(${x} ${y}) rotate(${chance.whole(0, 3) * 90} 62.5 62.5)" style="fill:${chance.pick(rest)}" d="${chance.pick(cuts)}"/>`
    }
  const [x, y] = [(place[0] ?? 0) * side, (place[1] ?? 0) * side]
  const ground = isDark ? ink : paper
  const text = isDark ? paper : ink
  // Must come after the loop, because it paints over the four cells that lie beneath the window.
  field += `<path style="fill:${ground}" d="M${x} ${y}h250v250h-250z"/><circle cx="${x + 125}" cy="${y + 125}" r="112" style="fill:${isDark ? deep : light}"/>`
  field += stand(
    motifs[0],
    x + 125,
    y + 205,
    160,
    isDark ? { a: paper, b: mix(mid, light, 0.4), c: accent } : { a: deep, b: accent, c: paper },
  )
  return {
    art: `<path style="fill:${ground}" d="M0 0h500v700H0z"/>${field}`,
    lettering: [
      {
        text: title,
        language,
        voice: 'modern',
        weight: 700,
        place: [32, 518, 436, 116],
        size: 62,
        color: text,
        leading: 1.02,
        align: 'start',
        stand: 'center',
      },
      {
        text: author,
        language,
        voice: 'modern',
        weight: 500,
        place: [32, 644, 436, 28],
        size: 19,
        color: text,
        spacing: 0.06,
        align: 'start',
      },
    ],
  }
}
