// Pictures painted on the spot, so that the gallery needs no server.
const drawing = (width: number, height: number, content: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`,
  )}`

const grounds = [
  ['#2f4858', '#e9c46a'],
  ['#7a3b2e', '#f3dcc0'],
  ['#4d6b50', '#eef1dc'],
  ['#3b3355', '#e7a977'],
  ['#c8a25c', '#3a2c1a'],
  ['#8fb0bd', '#22313a'],
] as const

export function coverPicture(number: number): string {
  const [ground, mark] = grounds[number % grounds.length]!
  const hill = 220 + ((number * 47) % 80)
  return drawing(
    250,
    350,
    `<path fill="${ground}" d="M0 0h250v350H0z"/><circle cx="${60 + ((number * 53) % 130)}" cy="${90 + ((number * 31) % 70)}" r="${30 + ((number * 17) % 30)}" fill="${mark}"/><path fill="${mark}" opacity=".35" d="M0 ${hill}q70-50 130-10t120-20v200H0z"/>`,
  )
}

export const facePicture = drawing(
  100,
  100,
  '<path fill="#b9cdbb" d="M0 0h100v100H0z"/><circle cx="50" cy="42" r="19" fill="#f1d2b6"/><path fill="#7a3b2e" d="M30 40q0-24 20-24t20 24q-8-12-20-12t-20 12zM16 100q4-32 34-32t34 32z"/>',
)

export const widePicture = drawing(
  1600,
  1000,
  '<path fill="#e8b27d" d="M0 0h1600v1000H0z"/><circle cx="1150" cy="330" r="150" fill="#fbe9cf"/><path fill="#a8603a" d="M0 640q300-180 700-20t900-60v440H0z"/><path fill="#5d3420" d="M0 800q420-130 820-10t780-40v250H0z"/>',
)
