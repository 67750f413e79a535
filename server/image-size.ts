/** The size of a WebP, PNG or JPEG picture, by its first bytes; none for anything else. */
export function imageSize(bytes: Uint8Array): { readonly width: number; readonly height: number } | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  // The furthest fixed reads, those in webpSize, end at byte 29; with fewer bytes they would throw
  // a RangeError.
  if (bytes.length < 30) return null
  if (view.getUint32(0) === 0x52494646) return webpSize(view)
  if (view.getUint32(0) === 0x89504e47) return { width: view.getUint32(16), height: view.getUint32(20) }
  return view.getUint16(0) === 0xffd8 ? jpegSize(view) : null
}

function webpSize(view: DataView) {
  const kind = String.fromCharCode(view.getUint8(15))
  if (kind === 'X') {
    // Three bytes, lowest first, holding the side less one: 7f 07 00 is 1919, so the side is 1920.
    const side = (at: number) => 1 + (view.getUint16(at, true) | (view.getUint8(at + 2) << 16))
    return { width: side(24), height: side(27) }
  }
  if (kind === 'L') {
    // Both sides share these 32 bits, each less one: width in the lowest 14, height in the next
    // 14.
    const bits = view.getUint32(21, true)
    return { width: 1 + (bits & 0x3fff), height: 1 + ((bits >> 14) & 0x3fff) }
  }
  return { width: view.getUint16(26, true) & 0x3fff, height: view.getUint16(28, true) & 0x3fff }
}

function jpegSize(view: DataView) {
  let at = 2
  while (at + 9 < view.byteLength) {
    const marker = view.getUint8(at + 1)
    const isFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)
    if (isFrame) return { width: view.getUint16(at + 7), height: view.getUint16(at + 5) }
    // A segment's length counts its own two bytes but not the marker's two: from 2, a length of 16
    // leads to 20.
    at += 2 + view.getUint16(at + 2)
  }
  return null
}
