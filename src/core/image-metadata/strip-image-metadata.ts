import { check } from './image-bytes'
import { stripJpeg } from './strip-jpeg'
import { stripPng } from './strip-png'
import { stripWebp } from './strip-webp'

const strippers: ReadonlyMap<string, (bytes: Uint8Array) => Uint8Array> = new Map([
  ['image/jpeg', stripJpeg],
  ['image/png', stripPng],
  ['image/webp', stripWebp],
])

/**
 * The same picture without where, when and with what it was taken; fails with `InvalidPublicImage` for anything that is
 * not a sound picture of that type. The picture's own data are copied as they are.
 */
export function stripImageMetadataOrThrow(bytes: Uint8Array, contentType: string): Uint8Array {
  const strip = strippers.get(contentType)
  check(strip !== undefined)
  return strip(bytes)
}
