import { Failure } from '../platform/failure'
import { samplePicture } from '../platform/picture-sample'
import { averageColor, dominantColor, type Rgb } from './cover-colors'
import { VarnelImageCache } from './image-cache'

const capacity = 200
/** In the order in which they were last asked for. */
const seeds = new Map<string, Promise<Rgb | null>>()

/** One colour out of a cover, by which a page can tint its background. */
export const VarnelCoverPalette = {
  /** Null when there is no cover, or none that can be read. */
  seedOf(address: string): Promise<Rgb | null> {
    const cover = address.trim()
    if (cover === '') return Promise.resolve(null)
    const seed = seeds.get(cover) ?? resolveSeed(cover)
    seeds.delete(cover)
    seeds.set(cover, seed)
    if (seeds.size > capacity) seeds.delete(seeds.keys().next().value!)
    return seed
  },
}

async function resolveSeed(cover: string): Promise<Rgb | null> {
  try {
    const pixels = await samplePicture(await VarnelImageCache.manager.load(cover), 16)
    return dominantColor(pixels) ?? averageColor(pixels)
  } catch (thrown) {
    if (!(thrown instanceof Failure)) throw thrown
    // Forgotten, so that the next one who asks tries again.
    seeds.delete(cover)
    return null
  }
}
