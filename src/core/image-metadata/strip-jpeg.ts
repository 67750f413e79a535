import { exifHeader, hasOrientation, orientationAlone } from './exif-orientation'
import { check, joined, startsWith, viewOf } from './image-bytes'

const marker = { stuffed: 0x00, temporary: 0x01, start: 0xd8, end: 0xd9, scan: 0xda, app0: 0xe0, app1: 0xe1 }
const isRestart = (type: number) => type >= 0xd0 && type <= 0xd7
const isFrame = (type: number) => type >= 0xc0 && type <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(type)

/** Walks the segments of the file and keeps those that are needed to draw the picture. */
export function stripJpeg(bytes: Uint8Array): Uint8Array {
  check(bytes.length >= 4 && bytes[0] === 0xff && bytes[1] === marker.start)
  const kept: Uint8Array[] = [bytes.subarray(0, 2)]
  let exif: Uint8Array | null = null
  let orientationIndex = 1
  let hasFrame = false
  let hasScan = false
  let at = 2
  for (;;) {
    const typeAt = markerAfter(bytes, at)
    const type = bytes[typeAt]!
    if (type === marker.end || type === marker.temporary) {
      kept.push(bytes.subarray(at, typeAt + 1))
      at = typeAt + 1
      if (type === marker.temporary) continue
      check(hasFrame && hasScan)
      kept.splice(orientationIndex, 0, orientationSegment(exif))
      return joined(kept)
    }
    check(type !== marker.stuffed && type !== marker.start && !isRestart(type))
    const end = segmentEnd(bytes, typeAt)
    const payload = bytes.subarray(typeAt + 3, end)
    if (isFrame(type)) {
      checkFrame(payload)
      hasFrame = true
    }
    if (type === marker.app1 && startsWith(payload, exifHeader) && hasOrientation(payload)) exif ??= payload
    if (isKept(type, payload)) {
      // The picture's orientation comes right after the file's own header, if there is one.
      if (type === marker.app0 && orientationIndex === kept.length) orientationIndex++
      kept.push(bytes.subarray(at, end))
    }
    at = end
    if (type === marker.scan) {
      check(hasFrame)
      checkScan(payload)
      hasScan = true
      at = scanEnd(bytes, end)
      kept.push(bytes.subarray(end, at))
    }
  }
}

/** Where the type of the marker stands that begins here; any number of fill bytes may come before it. */
function markerAfter(bytes: Uint8Array, from: number): number {
  check(bytes[from] === 0xff)
  let at = from
  while (bytes[at] === 0xff) at++
  check(at < bytes.length)
  return at
}

function segmentEnd(bytes: Uint8Array, typeAt: number): number {
  check(typeAt + 3 <= bytes.length)
  const length = viewOf(bytes).getUint16(typeAt + 1)
  const end = typeAt + 1 + length
  check(length >= 2 && end <= bytes.length)
  return end
}

function checkFrame(payload: Uint8Array): void {
  const [, , , widthHigh, widthLow, components = 0] = payload
  check(components > 0 && payload.length === 6 + 3 * components && (widthHigh !== 0 || widthLow !== 0))
}

function checkScan(payload: Uint8Array): void {
  const components = payload[0] ?? 0
  check(components > 0 && payload.length === 4 + 2 * components)
}

/** Of the application segments and comments only what changes how the picture looks. */
function isKept(type: number, payload: Uint8Array): boolean {
  if (type === marker.app0) {
    const [thumbnailWidth = 0, thumbnailHeight = 0] = payload.subarray(12)
    return startsWith(payload, 'JFIF\0') && payload.length === 14 + 3 * thumbnailWidth * thumbnailHeight
  }
  if (type === 0xe2) return startsWith(payload, 'ICC_PROFILE\0')
  if (type === 0xee) return startsWith(payload, 'Adobe')
  return !(type > 0xe0 && type <= 0xef) && type !== 0xfe
}

function orientationSegment(exif: Uint8Array | null): Uint8Array {
  const left = exif && orientationAlone(exif)
  return left ? joined([Uint8Array.of(0xff, marker.app1, 0, left.length + 2), left]) : new Uint8Array()
}

/** The drawn lines run until a marker that does not belong to them. */
function scanEnd(bytes: Uint8Array, from: number): number {
  let at = from
  for (;;) {
    at = bytes.indexOf(0xff, at)
    check(at !== -1)
    const typeAt = markerAfter(bytes, at)
    const type = bytes[typeAt]!
    if (type !== marker.stuffed && !isRestart(type)) break
    at = typeAt + 1
  }
  check(at > from)
  return at
}
