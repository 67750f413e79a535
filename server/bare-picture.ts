const jpeg = { scan: 0xda, end: 0xd9, adobe: 0xee, comment: 0xfe }

interface BarePicture {
  readonly type: string
  readonly bytes: Uint8Array<ArrayBuffer>
}

/** Without what a camera wrote beside the picture itself. Null for a damaged one, and for kinds that works don't show. */
export function barePicture(file: Buffer): BarePicture | null {
  const picture = (type: string, parts: readonly Buffer[]) => ({ type, bytes: new Uint8Array(Buffer.concat(parts)) })
  try {
    if (file.readUInt16BE(0) === 0xffd8) return picture('image/jpeg', jpegParts(file))
    return file.readUInt32BE(0) === 0x89504e47 ? picture('image/png', pngParts(file)) : null
  } catch {
    return null
  }
}

function jpegParts(file: Buffer): readonly Buffer[] {
  const parts = [file.subarray(0, 2)]
  let at = 2
  while (file[at + 1] !== jpeg.scan) {
    const [type, end] = [file[at + 1]!, at + 2 + file.readUInt16BE(at + 2)]
    const isNote = (type >> 4 === 0xe && type !== jpeg.adobe) || type === jpeg.comment
    if (!isNote) parts.push(file.subarray(at, end))
    at = end
  }
  return [...parts, file.subarray(at, file.lastIndexOf(Buffer.of(0xff, jpeg.end)) + 2)]
}

/** The names of those that are needed begin with a capital. */
function pngParts(file: Buffer): readonly Buffer[] {
  const parts = [file.subarray(0, 8)]
  for (let at = 8; at < file.length; ) {
    const end = at + 12 + file.readUInt32BE(at)
    if (/^(?:[A-Z]|tRNS)/.test(file.toString('latin1', at + 4, at + 8))) parts.push(file.subarray(at, end))
    at = end
  }
  return parts
}
