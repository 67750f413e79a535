import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { inflateSync } from 'node:zlib'
import { once } from './library/files'

interface Typeface {
  readonly name: string
  readonly languages: readonly string[]
  /** Where an installed package has it. */
  readonly file: string
}

const typefaces: Readonly<Record<string, Typeface>> = {
  'lxgw-wenkai': {
    name: '霞鹜文楷',
    languages: ['zh'],
    file: '@fontsource/lxgw-wenkai/files/lxgw-wenkai-latin-500-normal.woff',
  },
  literata: {
    name: 'Literata',
    languages: ['en', 'es', 'fr', 'de', 'it', 'pt', 'nl', 'sv', 'id', 'ms'],
    file: '@fontsource/literata/files/literata-latin-400-normal.woff',
  },
}

/** What readers can fetch to read in, by its id. */
export const offeredTypefaces = once(
  () =>
    new Map(
      Object.entries(typefaces).map(([id, { name, languages, file }]) => {
        const bytes = unpacked(readFileSync(createRequire(import.meta.url).resolve(file)))
        const sha256 = createHash('sha256').update(bytes).digest('hex')
        return [id, { id, name, languages, sha256, bytes }]
      }),
    ),
)

/** The plain typeface in a WOFF file: its tables, one after the other, with a directory in front. */
function unpacked(woff: Buffer): Uint8Array<ArrayBuffer> {
  const count = woff.readUInt16BE(12)
  const plain = Buffer.alloc(woff.readUInt32BE(16))
  const power = Math.floor(Math.log2(count))
  plain.writeUInt32BE(woff.readUInt32BE(4), 0)
  for (const [place, value] of [count, 16 << power, power, 16 * (count - (1 << power))].entries()) {
    plain.writeUInt16BE(value, 4 + 2 * place)
  }
  let end = 12 + 16 * count
  for (let table = 0; table < count; table++) {
    const entry = 44 + 20 * table
    const [offset = 0, packedLength = 0, length = 0, checksum = 0] = [4, 8, 12, 16].map((at) =>
      woff.readUInt32BE(entry + at),
    )
    const packed = woff.subarray(offset, offset + packedLength)
    const target = 12 + 16 * table
    woff.copy(plain, target, entry, entry + 4)
    for (const [place, value] of [checksum, end, length].entries()) plain.writeUInt32BE(value, target + 4 + 4 * place)
    plain.set(packedLength < length ? inflateSync(packed) : packed, end)
    end += (length + 3) & ~3
  }
  return new Uint8Array(plain)
}
