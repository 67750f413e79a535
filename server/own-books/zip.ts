import { inflateRawSync } from 'node:zlib'

/** A small archive may hold gigabytes of nothing. */
const maxOutputLength = 100 * 1024 * 1024

/** The files in a ZIP archive by their names, each unpacked when it is asked for. Null for anything else. */
export function readZip(archive: Buffer): ReadonlyMap<string, () => Buffer> | null {
  // The list of its files stands at the end, before a comment of any length.
  const end = archive.lastIndexOf(Buffer.from('PK\x05\x06', 'latin1'))
  if (end < 0 || end + 22 > archive.length) return null
  const files = new Map<string, () => Buffer>()
  let at = archive.readUInt32LE(end + 16)
  for (let left = archive.readUInt16LE(end + 10); left > 0; left--) {
    if (at + 46 > archive.length || archive.readUInt32LE(at) !== 0x02014b50) return null
    const [method, packed] = [archive.readUInt16LE(at + 10), archive.readUInt32LE(at + 20)]
    const [name, extra, comment] = [28, 30, 32].map((field) => archive.readUInt16LE(at + field)) as [
      number,
      number,
      number,
    ]
    const start = archive.readUInt32LE(at + 42)
    files.set(archive.toString('utf8', at + 46, at + 46 + name), () => {
      const from = start + 30 + archive.readUInt16LE(start + 26) + archive.readUInt16LE(start + 28)
      const bytes = archive.subarray(from, from + packed)
      return method === 0 ? bytes : inflateRawSync(bytes, { maxOutputLength })
    })
    at += 46 + name + extra + comment
  }
  return files
}
