import { crc32 } from 'node:zlib'
import { describe, expect, it } from 'vitest'
import { InvalidPublicImage } from './image-bytes'
import { stripImageMetadataOrThrow } from './strip-image-metadata'

const bytes = (...parts: (string | readonly number[] | Buffer)[]) =>
  Buffer.concat(parts.map((part) => (typeof part === 'string' ? Buffer.from(part, 'latin1') : Buffer.from(part))))

const strip = (type: string, ...parts: Buffer[]) =>
  Buffer.from(stripImageMetadataOrThrow(new Uint8Array(Buffer.concat(parts)), `image/${type}`))

/** EXIF data with a maker's name after the orientation, the low byte first. */
const exif = (orientation: number) =>
  bytes('II*\0', [8, 0, 0, 0, 2, 0], [0x12, 1, 3, 0, 1, 0, 0, 0, orientation, 0, 0, 0], 'secret camera', [0, 0])
const onlyOrientation = (orientation: number) =>
  bytes('MM\0*', [0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0, 0, 0, 0, 0])

describe('a JPEG', () => {
  const segment = (type: number, payload: Buffer) => bytes([0xff, type, 0, payload.length + 2], payload)
  const start = bytes([0xff, 0xd8])
  const end = bytes([0xff, 0xd9])
  const jfif = segment(0xe0, bytes('JFIF\0', [1, 2, 0, 0, 1, 0, 1, 0, 0]))
  const camera = (orientation: number) => segment(0xe1, bytes('Exif\0\0', exif(orientation)))
  const words = [segment(0xe1, bytes('http://ns.adobe.com/xap/1.0/\0<x/>')), segment(0xfe, bytes('at home'))]
  const colours = segment(0xe2, bytes('ICC_PROFILE\0', [1, 1, 7]))
  const frame = segment(0xc0, bytes([8, 0, 1, 0, 1, 1, 1, 0x11, 0]))
  const scan = bytes(segment(0xda, bytes([1, 1, 0, 0, 63, 0])), [1, 0xff, 0, 2, 0xff, 0xd0, 3])
  const picture = [colours, frame, scan]

  it('keeps its colours and which way is up, and nothing of the camera', () => {
    const kept = segment(0xe1, bytes('Exif\0\0', onlyOrientation(6)))
    expect(strip('jpeg', start, jfif, camera(6), ...words, ...picture, end, bytes('after'))).toEqual(
      bytes(start, jfif, kept, ...picture, end),
    )
    // Some programs put a block of their own before the camera's.
    const other = segment(0xe1, bytes('Exif\0\0II*\0', [8, 0, 0, 0, 0, 0, 0, 0, 0, 0]))
    expect(strip('jpeg', start, other, camera(6), ...picture, end)).toEqual(bytes(start, kept, ...picture, end))
  })

  it('that lies as it is needs no orientation', () => {
    expect(strip('jpeg', start, camera(1), ...picture, end)).toEqual(bytes(start, ...picture, end))
  })

  it.each<[string, readonly Buffer[]]>([
    ['is cut off', [start, ...picture]],
    ['is cut off within a segment', [start, frame.subarray(0, 6)]],
    ['has no picture', [start, jfif, end]],
    [
      'claims colours that it does not describe',
      [start, segment(0xc0, bytes([8, 0, 1, 0, 1, 3, 1, 0x11, 0])), scan, end],
    ],
    ['is another type', [bytes('\x89PNG\r\n\x1a\n')]],
  ])('is refused when it %s', (_case, parts) => {
    expect(() => strip('jpeg', ...parts)).toThrow(InvalidPublicImage)
  })
})

describe('a PNG', () => {
  const number = (value: number) => {
    const written = Buffer.alloc(4)
    written.writeUInt32BE(value)
    return written
  }
  const chunk = (type: string, data = bytes()) =>
    bytes(number(data.length), type, data, number(crc32(bytes(type, data))))
  const signature = bytes('\x89PNG\r\n\x1a\n')
  const header = chunk('IHDR', bytes(number(1), number(1), [8, 0, 0, 0, 0]))
  const picture = [chunk('acTL'), chunk('IDAT', bytes([1]))]
  const end = chunk('IEND')

  it('loses its words and dates', () => {
    const words = [chunk('tEXt', bytes('Author\0me')), chunk('eXIf', exif(6)), chunk('abCd')]
    expect(strip('png', signature, header, ...words, ...picture, end, bytes('after'))).toEqual(
      bytes(signature, header, ...picture, end),
    )
  })

  it.each<[string, readonly Buffer[]]>([
    ['has no picture', [header, end]],
    ['needs what nobody knows', [header, chunk('ABCD'), ...picture, end]],
    ['is damaged', [header, bytes(picture[1]!.subarray(0, -1), [0]), end]],
    ['has no end', [header, ...picture]],
    ['begins with something else', [chunk('gAMA'), header, ...picture, end]],
  ])('is refused when it %s', (_case, parts) => {
    expect(() => strip('png', signature, ...parts)).toThrow(InvalidPublicImage)
  })
})

describe('a WebP', () => {
  const number = (value: number) => {
    const written = Buffer.alloc(4)
    written.writeUInt32LE(value)
    return written
  }
  const chunk = (type: string, data: Buffer) => bytes(type, number(data.length), data, data.length % 2 ? [0] : [])
  const file = (...chunks: Buffer[]) => {
    const data = bytes('WEBP', ...chunks)
    return bytes('RIFF', number(data.length), data)
  }
  const extended = (flags: number) => chunk('VP8X', bytes([flags, 0, 0, 0, 0, 0, 0, 0, 0, 0]))
  const lossy = chunk('VP8 ', bytes([0, 0, 0, 0x9d, 1, 0x2a, 1, 0, 1, 0, 7]))
  const animation = chunk('ANIM', Buffer.alloc(6))
  const frame = (...chunks: Buffer[]) => chunk('ANMF', bytes(Buffer.alloc(16), ...chunks))

  it('keeps of its metadata which way is up', () => {
    const words = chunk('XMP ', bytes('<x/>'))
    expect(strip('webp', file(extended(0x0c), lossy, chunk('EXIF', exif(8)), words), bytes('after'))).toEqual(
      file(extended(0x08), lossy, chunk('EXIF', onlyOrientation(8))),
    )
    expect(strip('webp', file(lossy))).toEqual(file(lossy))
  })

  it('keeps moving', () => {
    expect(strip('webp', file(extended(2), animation, frame(lossy, chunk('note', bytes('me')))))).toEqual(
      file(extended(2), animation, frame(lossy)),
    )
  })

  it.each<[string, Buffer]>([
    ['has no picture', file(extended(0))],
    ['has two pictures', file(lossy, lossy)],
    ['moves without saying so', file(extended(0), animation, frame(lossy))],
    ['has an empty frame', file(extended(2), animation, frame())],
    ['is cut off', file(lossy).subarray(0, -2)],
  ])('is refused when it %s', (_case, image) => {
    expect(() => strip('webp', image)).toThrow(InvalidPublicImage)
  })
})

it('knows no other type', () => {
  expect(() => strip('gif', Buffer.from('GIF89a'))).toThrow(InvalidPublicImage)
})
