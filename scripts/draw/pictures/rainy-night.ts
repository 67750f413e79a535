/*
 * Paints a room at night in layers, from the city behind the window to the open book in front.
 * Scene draws the city in the window's own coordinates; rain and drops follow from the same
 * chance, and a nested svg sets all three into the pane. Around it come frame, sill, cat and
 * curtain, then the lamp's glow, the table and what lies on it. Unlike the pictures made by view
 * and table, this one is placed in pixels, not shares.
 */
import { Chance } from '../chance.ts'
import { number } from '../land.ts'
import { motif } from '../motifs/all-motifs.ts'
import { mix, paletteOf } from '../palettes.ts'
import { scene } from '../scene.ts'
import { halo, stand } from '../scenery.ts'
import type { Picture } from './compose.ts'

const [width, height] = [1600, 900]
/**
 * The frame and its bars follow these numbers, but the sill, cat and curtain have their own and
 * must be moved by hand.
 */
const pane = { x: 130, y: 70, width: 880, height: 590 }

function draw(): string {
  // One chance serves the city, then the rain, then the drops; another draw put in between changes
  // what comes after it.
  const chance = new Chance('rainy night')
  const night = paletteOf('midnight')
  const room = paletteOf('parlour')
  // Horizon and disc count from the pane's corner, so 300 is about half of its 590.
  const outside = scene({
    land: 'city',
    mood: 'night',
    palette: night,
    chance,
    width: pane.width,
    height: pane.height,
    horizon: 300,
    disc: { x: 620, y: 130, size: 44 },
  })
  let rain = ''
  for (let i = 0; i < 260; i++) {
    const long = chance.between(14, 70)
    // Each streak leans left by 0.22 of its length: one of 50 falls 50 and drifts 11. Starting up
    // to 40 beyond the right side and above the top keeps those edges from looking bare; the
    // nested svg cuts off the rest.
    rain += `M${number(chance.between(0, pane.width + 40))} ${number(chance.between(-40, pane.height))}l${number(-long * 0.22)} ${number(long)}`
  }
  let drops = ''
  for (let i = 0; i < 130; i++)
    drops += `<circle cx="${number(chance.between(0, pane.width))}" cy="${number(chance.between(0, pane.height))}" r="${number(chance.between(1, 3.6))}"/>`
  // Two halos, a wide one for the room and one in the night's accent for the lamp itself; each has
  // its markup set in before its fill is used.
  const [glow, glowFill] = halo('#f6b765')
  const [small, smallFill] = halo(night.accent)
  const wall = '#2b2620'
  const wood = '#4a3226'
  const frame = `M${pane.x} ${pane.y}h${pane.width}v${pane.height}H${pane.x}z`
  // Given as x, y, width, height and colour, from the lowest up. Each rests on the one below: 668
  // + 26 = 694 and 694 + 30 = 724. The cup's foot at 676 is set for the top book, so a change in
  // the stack must move it too.
  const books = [
    [1180, 724, 190, 30, '#8f3b2e'],
    [1192, 694, 168, 30, '#2f6168'],
    [1176, 668, 180, 26, '#c79a52'],
  ] as const
  // Later shapes cover earlier ones: the frame hides the pane's rim, and the books need the table
  // beneath them. The open book is squeezed to 0.52 of its height so that it seems to lie flat;
  // the shift of 410 brings its foot from 846 to 410 + 846 × 0.52, about 850.
  return `<path fill="${wall}" d="M0 0h${width}v${height}H0z"/><path fill="#241f1b" d="M0 0h${pane.x - 22}v${height}H0z"/>
    <svg x="${pane.x}" y="${pane.y}" width="${pane.width}" height="${pane.height}">${outside}<path fill="none" stroke="${night.light}" stroke-width="2" opacity=".5" d="${rain}"/><g fill="${night.paper}" opacity=".4">${drops}</g></svg>
    <path fill="none" stroke="${wood}" stroke-width="26" d="${frame}"/><path fill="none" stroke="${wood}" stroke-width="14" d="M${pane.x + pane.width / 2} ${pane.y}v${pane.height}M${pane.x} ${pane.y + 210}h${pane.width}"/>
    <path fill="#5b3e2f" d="M90 660h960v30H90z"/>${stand(motif('cat'), 270, 668, 170, { a: '#17120f', b: '#17120f', c: '#f0b35e' })}
    <path fill="#6b2f2c" d="M1010 0h120c10 240-30 460-70 700h-80c50-220 50-460 30-700z"/><path fill="#56241f" d="M1046 0h30c0 240-26 460-54 700h-20c36-230 50-460 44-700z"/>
    ${glow}<circle cx="1340" cy="440" r="560" fill="${glowFill}" opacity=".75"/>
    <path fill="#7a4f35" d="M0 752h${width}v148H0z"/><path fill="#93623f" d="M0 752h${width}v12H0z"/><ellipse cx="1340" cy="800" rx="520" ry="90" fill="${glowFill}" opacity=".7"/>
    ${books.map(([x, y, wide, tall, color]) => `<path fill="${color}" d="M${x} ${y}h${wide}v${tall}H${x}z"/><path fill="${mix(color, room.paper, 0.75)}" d="M${x + wide - 12} ${y + 5}h12v${tall - 10}h-12z"/>`).join('')}
    ${small}${stand(motif('lamp'), 1440, 772, 430, { a: '#2a1a1f', b: '#e0673a', c: '#ffe2a6', g: smallFill })}
    ${stand(motif('cup'), 1268, 676, 96, { a: '#2a1a1f', b: '#c98a5a', c: '#f6ead6' })}
    <g transform="translate(0 410) scale(1 .52)">${stand(motif('book'), 920, 846, 300, { a: '#6b2f2c', b: '#a98a6a', c: '#f6ead6' })}</g>`
}

/** A rainy night with a book: the first picture that a visitor sees, and the ground of explore's own banners. */
export const rainyNight: Picture = { path: 'public/assets/images/login_scene_landscape.jpg', width, height, draw }
