/** Whether the device has a letter. Browsers draw all that it lacks as the same box, like this one, which nobody has. */
export function hasLetter(letter: string): boolean {
  const canvas = document.createElement('canvas').getContext('2d')!
  canvas.font = '100px system-ui'
  const [drawn, box] = [canvas.measureText(letter), canvas.measureText('\uFFFF')]
  // In Chinese faces the box is as wide as a letter.
  return drawn.width !== box.width || drawn.actualBoundingBoxAscent !== box.actualBoundingBoxAscent
}
