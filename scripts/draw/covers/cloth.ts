/*
 * Makes a cover out of one ground colour and one metal, which the frame, the ornament and both
 * texts share. The art is stacked from the back: ground, weave, frame with its corners, ornament,
 * and the first motif in the middle. The choices come from the book's chance in a fixed order, so
 * one more draw in between changes those after it for the same work.
 */
import type { Book, Cover } from '../book.ts'
import { mix } from '../palettes.ts'
import { stand } from '../scenery.ts'

const corner = 'M0 70V26A26 26 0 0 0 26 0h44M12 70V40a28 28 0 0 0 28-28h30M12 12l8 8-8 8-8-8z'

/** Bound in cloth, stamped with one metal. */
export function cloth({ title, author, language, mood, palette, motifs, chance }: Book): Cover {
  const { paper, light, mid, deep, ink, accent } = palette
  // Deep stands twice in the list and so comes up two times in three.
  const ground = mood === 'night' ? chance.pick([ink, deep]) : chance.pick([deep, mid, deep])
  const metal = chance.pick([mix(accent, paper, 0.25), mix(light, paper, 0.45), paper])
  const faint = mix(ground, metal, 0.5)
  const weave = `<pattern id="weave" width="4" height="4" patternUnits="userSpaceOnUse"><path style="fill:${ink};opacity:.2" d="M0 0h2v2H0zM2 2h2v2H2z"/><path style="fill:${paper};opacity:.07" d="M2 0h2v2H2z"/></pattern>`
  // One corner drawn for the top left is turned into the other three, clockwise: 0 goes to 40 40,
  // 90 to 460 40, 180 to 460 660 and 270 to 40 660.
  const corners = [0, 90, 180, 270]
    .map((turn) => {
      const [x, y] = [turn === 0 || turn === 270 ? 40 : 460, turn < 180 ? 40 : 660]
      return `<path transform="translate(${x} ${y}) rotate(${turn})" d="${corner}"/>`
    })
    .join('')
  let wreath = ''
  // Leaves come in mirrored pairs that climb both sides from the bottom: i of 0 and 1 stand 8
  // degrees from it, 24 and 25 stand 146, which leaves the wreath open at the top. From pair to
  // pair the tilt changes between 62 and 118.
  for (let i = 0; i < 26; i++) {
    const side = i % 2 ? 1 : -1
    const turn = 8 + (i >> 1) * 11.5
    wreath += `<path transform="translate(250 388) scale(${side} 1) rotate(${-turn}) translate(0 134) rotate(${i % 4 < 2 ? 62 : 118})" d="M0-19c9 9 9 27 0 38-9-11-9-29 0-38z"/>`
  }
  const ring = chance.pick([
    `<g style="fill:${metal}">${wreath}</g>`,
    `<g style="fill:none;stroke:${metal};stroke-width:2.5"><circle cx="250" cy="388" r="132"/><circle cx="250" cy="388" r="124"/><circle cx="250" cy="388" r="144" stroke-dasharray="2 9" stroke-width="5"/></g>`,
    `<path style="fill:none;stroke:${metal};stroke-width:2.5" d="M250 236 402 388 250 540 98 388zM250 250 388 388 250 526 112 388z"/>`,
  ])
  return {
    art: `<defs>${weave}</defs><path style="fill:${ground}" d="M0 0h500v700H0z"/><path fill="url(#weave)" d="M0 0h500v700H0z"/>
      <g style="fill:none;stroke:${metal};stroke-width:2.5;stroke-linecap:round"><path d="M110 40h280M110 660h280M40 110v480M460 110v480"/>${corners}</g>
      ${ring}${stand(motifs[0], 250, 458, 146, { a: metal, b: faint, c: ground })}`,
    lettering: [
      {
        text: title,
        language,
        voice: chance.pick(['book', 'display']),
        weight: 600,
        place: [72, 82, 356, 140],
        size: 62,
        color: metal,
        leading: 1.06,
        stand: 'center',
        spacing: 0.03,
      },
      { text: author, language, voice: 'book', place: [90, 588, 320, 34], size: 23, color: metal, spacing: 0.06 },
    ],
  }
}
