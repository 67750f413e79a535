/*
 * Draws a square of pale grain with faint fibres that fits its own copies on all sides. The grain
 * is stitched by the noise filter, the fibres by drawing each one nine times.
 */
import { Chance } from '../chance.ts'
import { number } from '../land.ts'
import type { Picture } from './compose.ts'

const side = 192

/** Laid paper that can be repeated without a seam; on average as light as 0.9144 of white, which its users reckon with. */
function draw(): string {
  // A fixed seed, and a fixed order of the draws below, keep the sheet the same from run to run.
  const chance = new Chance('paper')
  let fibres = ''
  for (let i = 0; i < 70; i++) {
    const [x, y, bend, long] = [
      chance.between(0, side),
      chance.between(0, side),
      chance.between(-8, 8),
      chance.between(5, 22),
    ]
    const turn = chance.between(0, 360)
    // A fibre that crosses an edge must come in again at the opposite one. One that starts at x
    // 190 and runs 20 to the right ends at 210; its copy at -2 shows the rest, up to 18. One ring
    // of copies is enough, as no fibre is longer than 22.
    for (const dx of [-side, 0, side])
      for (const dy of [-side, 0, side])
        fibres += `<path transform="translate(${number(x + dx)} ${number(y + dy)}) rotate(${number(turn)})" d="M0 0q${number(long / 2)} ${number(bend)} ${number(long)} 0"/>`
  }
  // Each channel becomes 0.1 of the noise's red plus 0.866, so the grain is grey and stays between
  // 0.866 and 0.966; the last row makes it opaque. Filtering in sRGB keeps these numbers as they
  // are. A change to them, or to the fibres' opacity, shifts the average lightness stated above.
  return `<filter id="grain" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB"><feTurbulence type="fractalNoise" baseFrequency=".35" numOctaves="3" seed="4" stitchTiles="stitch"/>
    <feColorMatrix values=".1 0 0 0 .866 .1 0 0 0 .866 .1 0 0 0 .866 0 0 0 0 1"/></filter>
    <path filter="url(#grain)" d="M0 0h${side}v${side}H0z"/><g fill="none" stroke="#000" stroke-width=".7" opacity=".05">${fibres}</g>`
}

export const paper: Picture = { path: 'public/assets/images/collection_paper.png', width: side, height: side, draw }
