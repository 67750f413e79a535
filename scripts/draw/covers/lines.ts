/*
 * Surrounds the first motif with strokes of one colour, made by one of four small drawing
 * functions that share a signature and return bare SVG. The cover wraps them in a group that sets
 * stroke and ground, so they name no colour themselves. Over the strokes lies a board of the
 * ground colour that keeps the lettering readable, and the motif comes last.
 */
import type { Book, Cover } from '../book.ts'
import { hills, line, number } from '../land.ts'
import { hasColumns } from '../lettering.ts'
import { stand } from '../scenery.ts'
import { schemeFor } from './scheme.ts'

type Draw = (book: Book, x: number, y: number) => string

const ripples: Draw = ({ chance }, x, y) => {
  let rings = ''
  const [wide, gap] = [chance.between(1, 1.7), chance.between(15, 21)]
  // Starts at 92 to leave the middle free for the motif. With a gap of 20 that makes 27 rings, the
  // outer ones cut by the page.
  for (let r = 92; r < 620; r += gap)
    rings += `<ellipse cx="${x}" cy="${y}" rx="${number(r * wide)}" ry="${number(r)}"/>`
  return rings
}

const rays: Draw = (_book, x, y) => {
  let all = ''
  // One ray for each 5 degrees, starting by turns 122 and 100 from the centre. The far end at 900
  // lies beyond the corners of the page, so no ray stops short.
  for (let i = 0; i < 72; i++) {
    const angle = (i / 72) * Math.PI * 2
    const from = i % 2 ? 100 : 122
    all += `M${number(x + Math.cos(angle) * from)} ${number(y + Math.sin(angle) * from)}L${number(x + Math.cos(angle) * 900)} ${number(y + Math.sin(angle) * 900)}`
  }
  return `<path d="${all}"/>`
}

const rain: Draw = ({ chance }, x, y) => {
  let all = ''
  for (let i = 0; i < 420; i++) {
    const [left, top, long] = [chance.between(-60, 560), chance.between(-40, 720), chance.between(14, 60)]
    // Measured from the middle of the stroke's height, to keep the motif clear. A stroke left out
    // has still used its three draws, so moving the motif does not shift the other strokes.
    if (Math.hypot(left - x, top + long / 2 - y) > 112)
      all += `M${number(left)} ${number(top)}l${number(-long * 0.3)} ${number(long)}`
  }
  return `<path d="${all}"/>`
}

/** Lines that rise over hidden hills, each hiding what lies behind it. */
const furrows: Draw = ({ chance }, _x, y) => {
  let all = ''
  const hill = hills(chance, 0, 120, 1.2)
  const other = hills(chance, 0, 120, 0.8)
  // From top to bottom, as each shape is filled with the ground and covers the lines before it.
  // The distance grows on the way down, 13.12 after the first line and 20.8 before the last, while
  // the shape passes from one hill to the other.
  for (let i = 0; i < 34; i++) {
    const top = y + 40 + i * 13 + i * i * 0.12
    const share = i / 34
    all += `<path style="fill:var(--ground)" d="${line((x) => top + (hill(x) * (1 - share) + other(x) * share) * 0.9, -10, 510)}L510 760L-10 760z"/>`
  }
  return all
}

/** Fine lines of one colour around the motif. */
export function lines(book: Book): Cover {
  const { title, author, language, mood, palette, motifs, chance } = book
  const { ground, text, a, b, c } = schemeFor(mood, palette, chance)
  const columns = hasColumns(language)
  const isWet = /rain|storm|umbrella/.test(book.idea)
  // A wet idea gets rain without a draw; otherwise ripples stand twice and come up two times in
  // five.
  const draw = isWet ? rain : chance.pick([ripples, rays, furrows, ripples, rain])
  const y = columns ? 420 : 440
  const x = columns ? 200 : 250
  const size = draw === furrows ? 190 : 150
  // Strokes in the ground's own colour would vanish, so b steps in when c is the ground. Furrows
  // fills its shapes from --ground.
  const strokes = `<g style="--ground:${ground};fill:none;stroke:${c === ground ? b : c};stroke-width:2.4;stroke-linecap:round;opacity:.9">${draw(book, x, y)}</g>`
  // Beside columns the board is a strip from 356 on; above lines it ends at 232, just below the
  // author's place, which ends at 220. Furrows start under the motif's centre and get a board of
  // no height.
  const board = columns
    ? `<path style="fill:${ground}" d="M356 0h144v700H356z"/>`
    : `<path style="fill:${ground}" d="M0 0h500v${draw === furrows ? 0 : 232}H0z"/>`
  return {
    art: `<path style="fill:${ground}" d="M0 0h500v700H0z"/>${strokes}${board}${stand(motifs[0], x, draw === furrows ? y + 30 : y + size / 2, size, { a, b, c })}`,
    lettering: columns
      ? [
          {
            text: title,
            language,
            voice: chance.pick(['book', 'display']),
            weight: 700,
            place: [360, 40, 124, 440],
            size: 84,
            color: text,
            isVertical: true,
            align: 'start',
            stand: 'center',
            leading: 1.08,
          },
          {
            text: author,
            language,
            voice: 'book',
            place: [404, 500, 36, 160],
            size: 22,
            color: text,
            isVertical: true,
            align: 'end',
            stand: 'center',
            spacing: 0.12,
          },
        ]
      : [
          {
            text: title,
            language,
            voice: chance.pick(['modern', 'book', 'display']),
            weight: 600,
            place: [36, 36, 428, 150],
            size: 78,
            color: text,
            leading: 1,
            align: 'start',
          },
          {
            text: author,
            language,
            voice: 'modern',
            place: [36, 192, 428, 28],
            size: 19,
            color: text,
            spacing: 0.08,
            align: 'start',
          },
        ],
  }
}
