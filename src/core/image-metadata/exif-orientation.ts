import { ascii, joined, startsWith, viewOf } from './image-bytes'

const orientationTag = 0x0112
const shortValue = 3
const upright = 1

export const exifHeader = 'Exif\0\0'

/**
 * How a camera was held, from 1 (upright) to 8; null when the data don't say. EXIF data are laid out as a TIFF file.
 */
function readOrientation(tiff: Uint8Array): number | null {
  const isLittleEndian = startsWith(tiff, 'II')
  if (tiff.length < 8 || !(isLittleEndian || startsWith(tiff, 'MM'))) return null
  const view = viewOf(tiff)
  const [short, long] = [
    (at: number) => view.getUint16(at, isLittleEndian),
    (at: number) => view.getUint32(at, isLittleEndian),
  ]
  const directory = long(4)
  if (short(2) !== 42 || directory + 2 > tiff.length) return null
  const end = directory + 2 + 12 * short(directory)
  for (let entry = directory + 2; entry < end; entry += 12) {
    if (entry + 12 > tiff.length) return null
    if (short(entry) !== orientationTag) continue
    const value = short(entry + 8)
    return short(entry + 2) === shortValue && long(entry + 4) === 1 && value >= 1 && value <= 8 ? value : null
  }
  return null
}

const headerOf = (exif: Uint8Array): string => (startsWith(exif, exifHeader) ? exifHeader : '')

/** Whether EXIF data say which way is up. */
export const hasOrientation = (exif: Uint8Array): boolean =>
  readOrientation(exif.subarray(headerOf(exif).length)) !== null

/** EXIF data with nothing but the orientation; null for an upright picture, which needs none. */
export function orientationAlone(exif: Uint8Array): Uint8Array | null {
  const header = headerOf(exif)
  const orientation = readOrientation(exif.subarray(header.length))
  if (orientation === null || orientation === upright) return null
  const entry = [0x01, 0x12, 0, shortValue, 0, 0, 0, 1, 0, orientation, 0, 0]
  return joined([ascii(`${header}MM\0*`), Uint8Array.of(0, 0, 0, 8, 0, 1, ...entry, 0, 0, 0, 0)])
}
