/** How long the screen takes to go dark, in seconds. */
export const glitchTime = 0.62

/** What is seen of the screen `time` seconds after it was switched off. */
export function glitchAt(time: number) {
  const closing = Math.max(0, time - 0.36)
  return {
    /** How torn the picture is. */
    tear: 0.35 + 0.5 * Math.min(1, time / 0.36) ** 2,
    /** How high a band of it is left, of the whole. */
    extent: Math.max(0.004, 1 - closing / 0.14),
    visibility: closing < 0.14 ? 1 : Math.max(0, 1 - (closing - 0.14) / 0.12),
  }
}

const strips = 48
/** The tear changes this often a second. */
const rate = 24

/** Always the same for the same strip and moment, from -1 to 1. */
function noise(strip: number, moment: number): number {
  const value = Math.sin(strip * 12.9898 + moment * 78.233) * 43758.5453
  return 2 * (value - Math.floor(value)) - 1
}

/** Draws a picture of the screen as it goes dark: torn into strips, then squeezed into a line. */
export function paintGlitch(pen: CanvasRenderingContext2D, picture: HTMLCanvasElement, time: number): void {
  const { width, height } = picture
  const { tear, extent, visibility } = glitchAt(time)
  const moment = Math.floor(time * rate)
  pen.fillStyle = '#1a1714'
  pen.globalAlpha = 1
  pen.fillRect(0, 0, width, height)
  const [top, step] = [(height * (1 - extent)) / 2, height / strips]
  for (let strip = 0; strip < strips; strip++) {
    const shift = noise(strip >> 2, moment) * noise(strip, moment + 1) * tear * width * 0.3
    const from = strip * step
    const place = [top + from * extent, step * extent + 1] as const
    pen.globalAlpha = visibility
    pen.drawImage(picture, 0, from, width, step, shift, place[0], width, place[1])
    pen.globalAlpha = visibility * tear * 0.4
    pen.drawImage(picture, 0, from, width, step, shift + tear * width * 0.05, place[0], width, place[1])
  }
  pen.globalAlpha = 1
}
