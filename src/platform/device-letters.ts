/** Whether the device has a letter. Browsers draw all that it lacks as the same box, like this one, which nobody has. */
export function hasLetter(letter: string): boolean {
  const canvas = document.createElement('canvas').getContext('2d')!
  canvas.font = '100px system-ui'
  return canvas.measureText(letter).width !== canvas.measureText('\uFFFF').width
}
