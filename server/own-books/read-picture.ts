import { createHash } from 'node:crypto'
import { imageSize } from '../image-size'
import type { Picture } from './book-file'

export const sha256Of = (bytes: Uint8Array): string => createHash('sha256').update(bytes).digest('hex')

/** Drawings and damaged files are left out. */
export function readPicture(bytes: Buffer | undefined): Picture | null {
  const size = bytes && (imageSize(bytes) ?? pngSize(bytes) ?? gifSize(bytes))
  return size ? { ...size, bytes, sha256: sha256Of(bytes) } : null
}

const pngSize = (bytes: Buffer) =>
  bytes.length > 24 && bytes.readUInt32BE(0) === 0x89504e47
    ? { width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) }
    : null

const gifSize = (bytes: Buffer) =>
  bytes.length > 10 && bytes.toString('latin1', 0, 3) === 'GIF'
    ? { width: bytes.readUInt16LE(6), height: bytes.readUInt16LE(8) }
    : null
