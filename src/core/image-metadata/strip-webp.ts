import { orientationAlone } from './exif-orientation'
import { ascii, asciiAt, check, joined, viewOf } from './image-bytes'

interface Chunk {
  readonly name: string
  readonly data: Uint8Array
}

const flags = { animation: 0x02, xmp: 0x04, exif: 0x08 }

/** One still picture: its colours, perhaps after its transparency. */
class Still {
  private hasAlpha = false
  hasColors = false

  /** Whether the chunk is part of the picture. */
  takes({ name, data }: Chunk): boolean {
    if (name === 'ALPH') {
      check(!this.hasAlpha && !this.hasColors && data.length >= 2)
      this.hasAlpha = true
      return true
    }
    if (name !== 'VP8 ' && name !== 'VP8L') return false
    check(
      !this.hasColors && !(name === 'VP8L' && this.hasAlpha) && (name === 'VP8L' ? isLossless(data) : isLossy(data)),
    )
    this.hasColors = true
    return true
  }
}

export function stripWebp(bytes: Uint8Array): Uint8Array {
  check(bytes.length >= 12 && asciiAt(bytes, 0, 4) === 'RIFF' && asciiAt(bytes, 8, 4) === 'WEBP')
  const size = viewOf(bytes).getUint32(4, true)
  check(size >= 4 && size % 2 === 0 && size + 8 <= bytes.length)
  const kept: Chunk[] = []
  const still = new Still()
  let header: Uint8Array | null = null
  let orientation: Uint8Array | null = null
  const isAnimated = () => ((header?.[0] ?? 0) & flags.animation) !== 0
  const isMoving = () => kept.some(({ name }) => name === 'ANIM')
  for (const [index, chunk] of chunksOf(bytes.subarray(12, size + 8)).entries()) {
    const { name, data } = chunk
    if (name === 'VP8X') {
      check(index === 0 && data.length === 10)
      header = data.slice()
      kept.push({ name, data: header })
    } else if (name === 'ANIM') {
      check(isAnimated() && !isMoving() && data.length === 6)
      kept.push(chunk)
    } else if (name === 'ANMF') {
      check(isMoving())
      kept.push({ name, data: stripFrame(data) })
    } else if (name === 'EXIF') {
      orientation ??= orientationAlone(data)
    } else if (name === 'ICCP') {
      kept.push(chunk)
    } else if (still.takes(chunk)) {
      check(!isAnimated() && (name !== 'ALPH' || header !== null))
      kept.push(chunk)
    }
  }
  check(still.hasColors || kept.some(({ name }) => name === 'ANMF'))
  if (header) {
    header[0]! &= ~(flags.xmp | flags.exif)
    if (orientation) {
      header[0]! |= flags.exif
      kept.push({ name: 'EXIF', data: orientation })
    }
  }
  return written('RIFF', joined([ascii('WEBP'), ...kept.map(({ name, data }) => written(name, data))]))
}

/** A picture of an animation: where and how long it stands, then the picture itself. */
function stripFrame(data: Uint8Array): Uint8Array {
  check(data.length > 16)
  const still = new Still()
  const kept = chunksOf(data.subarray(16)).filter((chunk) => still.takes(chunk))
  check(still.hasColors)
  return joined([data.subarray(0, 16), ...kept.map(({ name, data }) => written(name, data))])
}

function chunksOf(bytes: Uint8Array): readonly Chunk[] {
  const chunks: Chunk[] = []
  for (let at = 0; at < bytes.length; ) {
    check(at + 8 <= bytes.length)
    const size = viewOf(bytes).getUint32(at + 4, true)
    const end = at + 8 + size
    const next = end + (size % 2)
    check(next <= bytes.length)
    chunks.push({ name: asciiAt(bytes, at, 4), data: bytes.subarray(at + 8, end) })
    at = next
  }
  return chunks
}

function written(name: string, data: Uint8Array): Uint8Array {
  const size = new Uint8Array(4)
  viewOf(size).setUint32(0, data.length, true)
  return joined([ascii(name), size, data, new Uint8Array(data.length % 2)])
}

const isLossless = (data: Uint8Array) => data.length > 5 && data[0] === 0x2f && data[4]! >> 5 === 0

function isLossy(data: Uint8Array): boolean {
  const isKeyFrame = data.length > 10 && (data[0]! & 1) === 0 && asciiAt(data, 3, 3) === '\x9d\x01\x2a'
  if (!isKeyFrame) return false
  const view = viewOf(data)
  return (view.getUint16(6, true) & 0x3fff) > 0 && (view.getUint16(8, true) & 0x3fff) > 0
}
