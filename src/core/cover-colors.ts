/** Red, green and blue, from 0 to 255. */
export type Rgb = readonly [red: number, green: number, blue: number]

const hueBuckets = 24
/** Greyer pixels have no hue to speak of. */
const leastChroma = 24

/** The average colour of the most present hue, or null when nothing in the picture is colourful. Pixels are RGBA. */
export function dominantColor(pixels: Uint8ClampedArray): Rgb | null {
  const buckets = Array.from({ length: hueBuckets }, () => new WeightedColor())
  for (const pixel of opaquePixels(pixels)) {
    if (chroma(pixel) >= leastChroma) buckets[Math.floor((hue(pixel) / 360) * hueBuckets) % hueBuckets]!.add(pixel)
  }
  return buckets.reduce((best, bucket) => (bucket.weight > best.weight ? bucket : best)).average
}

/** The average of all pixels, or null when the picture is transparent. */
export function averageColor(pixels: Uint8ClampedArray): Rgb | null {
  const sum = new WeightedColor()
  for (const pixel of opaquePixels(pixels)) sum.add(pixel)
  return sum.average
}

/** A sum of colours in which vivid pixels count for more. */
class WeightedColor {
  weight = 0
  private readonly sums = [0, 0, 0]

  add(pixel: Rgb) {
    const weight = Math.floor(chroma(pixel) / 32) + 1
    this.weight += weight
    for (const [channel, value] of pixel.entries()) this.sums[channel]! += weight * value
  }

  get average(): Rgb | null {
    if (this.weight === 0) return null
    const [red, green, blue] = this.sums.map((sum) => Math.floor(sum / this.weight))
    return [red!, green!, blue!]
  }
}

function* opaquePixels(pixels: Uint8ClampedArray): Generator<Rgb> {
  for (let at = 0; at < pixels.length; at += 4) {
    if (pixels[at + 3]! >= 128) yield [pixels[at]!, pixels[at + 1]!, pixels[at + 2]!]
  }
}

const chroma = (pixel: Rgb) => Math.max(...pixel) - Math.min(...pixel)

/** In degrees, red being 0. Greys have none. */
export function hue([red, green, blue]: Rgb): number {
  const range = chroma([red, green, blue])
  const top = Math.max(red, green, blue)
  if (top === red) return (60 * ((green - blue) / range) + 360) % 360
  if (top === green) return 60 * ((blue - red) / range) + 120
  return 60 * ((red - green) / range) + 240
}
