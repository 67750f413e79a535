// Pictures painted on the spot, so that the gallery needs no server.
function paint(width: number, height: number, draw: (context: CanvasRenderingContext2D) => void): string {
  const canvas = document.createElement('canvas')
  // Setting the size clears a canvas and resets its drawing state, so it has to come before the
  // drawing.
  canvas.width = width
  canvas.height = height
  draw(canvas.getContext('2d')!)
  // A browser that can't encode WebP returns a PNG data URL instead, which serves just as well as
  // a picture source.
  return canvas.toDataURL('image/webp')
}

function disc(context: CanvasRenderingContext2D, color: string, x: number, y: number, radius: number) {
  context.fillStyle = color
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fill()
}

const grounds = [
  ['#2f4858', '#e9c46a'],
  ['#7a3b2e', '#f3dcc0'],
  ['#4d6b50', '#eef1dc'],
  ['#3b3355', '#e7a977'],
  ['#c8a25c', '#3a2c1a'],
  ['#8fb0bd', '#22313a'],
] as const

/**
 * Painted once, when the module loads. The remainders spread the discs without chance, so a number
 * always gets the same cover: number 3 has its disc at 89, 113 with a radius of 51.
 */
const covers = grounds.map(([ground, mark], number) =>
  paint(250, 350, (context) => {
    context.fillStyle = ground
    context.fillRect(0, 0, 250, 350)
    disc(context, mark, 60 + ((number * 53) % 130), 90 + ((number * 31) % 70), 30 + ((number * 17) % 30))
    context.globalAlpha = 0.35
    // The centre lies below the lower edge at 350, so only the top of the disc shows, from 240
    // down.
    disc(context, mark, (number * 97) % 250, 460, 220)
  }),
)

/**
 * Numbers past the end start over: with six covers, 7 gives the second. They must be whole and not
 * negative.
 */
export const coverPicture = (number: number) => covers[number % covers.length]!

export const facePicture = paint(100, 100, (context) => {
  context.fillStyle = '#b9cdbb'
  context.fillRect(0, 0, 100, 100)
  // Later discs cover earlier ones, so this one remains only as a rim around the next.
  disc(context, '#7a3b2e', 50, 36, 22)
  disc(context, '#f1d2b6', 50, 44, 18)
  disc(context, '#7a3b2e', 50, 102, 34)
})

export const widePicture = paint(1600, 1000, (context) => {
  context.fillStyle = '#e8b27d'
  context.fillRect(0, 0, 1600, 1000)
  disc(context, '#fbe9cf', 1150, 330, 150)
  disc(context, '#a8603a', 500, 1700, 1000)
  disc(context, '#5d3420', 1300, 1900, 1100)
})
