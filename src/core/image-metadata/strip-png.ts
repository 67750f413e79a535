import { asciiAt, check, InvalidPublicImage, joined, viewOf } from './image-bytes'

const signature = '\x89PNG\r\n\x1a\n'

/** What is needed to draw the picture, its colours and its movement. */
const keptChunks = new Set([
  ...['IHDR', 'PLTE', 'IDAT', 'IEND', 'tRNS', 'cHRM', 'gAMA', 'iCCP', 'sBIT', 'sRGB', 'cICP', 'mDCV', 'cLLI'],
  ...['bKGD', 'hIST', 'pHYs', 'sPLT', 'acTL', 'fcTL', 'fdAT'],
])

/** Whoever does not know such a chunk may draw the picture without it. */
const isAncillary = (type: string) => (type.charCodeAt(0) & 0x20) !== 0

export function stripPng(bytes: Uint8Array): Uint8Array {
  check(asciiAt(bytes, 0, 8) === signature)
  const view = viewOf(bytes)
  const kept = [bytes.subarray(0, 8)]
  let hasPicture = false
  let at = 8
  while (at + 12 <= bytes.length) {
    const length = view.getUint32(at)
    const end = at + 12 + length
    check(end <= bytes.length && view.getUint32(end - 4) === crc32(bytes.subarray(at + 4, end - 4)))
    const type = asciiAt(bytes, at + 4, 4)
    check((type === 'IHDR') === (at === 8))
    if (type === 'IHDR') check(length === 13 && view.getUint32(16) > 0 && view.getUint32(20) > 0)
    if (type === 'IDAT' && length > 0) hasPicture = true
    if (keptChunks.has(type)) kept.push(bytes.subarray(at, end))
    else check(isAncillary(type))
    at = end
    if (type === 'IEND') {
      check(length === 0 && hasPicture)
      return joined(kept)
    }
  }
  throw new InvalidPublicImage()
}

const crcTable = Uint32Array.from({ length: 256 }, (_, index) => {
  let value = index
  for (let bit = 0; bit < 8; bit++) value = value & 1 ? (value >>> 1) ^ 0xedb88320 : value >>> 1
  return value
})

function crc32(bytes: Uint8Array): number {
  let crc = 0xffffffff
  for (const byte of bytes) crc = crcTable[(crc ^ byte) & 0xff]! ^ (crc >>> 8)
  return (crc ^ 0xffffffff) >>> 0
}
