import { Failure } from './failure'

class TypefaceFailure extends Failure {}

/** Makes letters known to the page under the name of a family. */
export async function registerTypeface(family: string, file: Uint8Array<ArrayBuffer>): Promise<void> {
  try {
    const face = await new FontFace(family, file, { weight: typefaceWeights(file) }).load()
    document.fonts.add(face)
  } catch (cause) {
    throw new TypefaceFailure('The typeface can’t be drawn', { cause })
  }
}

/**
 * The weights that the letters of a file come in, as CSS writes them: "200 900" for one that has many, else "normal".
 * Browsers don't look for themselves, and would thicken letters that have a bold of their own.
 */
export function typefaceWeights(file: Uint8Array<ArrayBuffer>): string {
  const view = new DataView(file.buffer, file.byteOffset, file.byteLength)
  const tagAt = (offset: number) => String.fromCharCode(...file.subarray(offset, offset + 4))
  try {
    for (let table = 12; table < 12 + 16 * view.getUint16(4); table += 16) {
      if (tagAt(table) !== 'fvar') continue
      const start = view.getUint32(table + 8)
      const [axes, count, size] = [
        start + view.getUint16(start + 4),
        view.getUint16(start + 8),
        view.getUint16(start + 10),
      ]
      for (let axis = axes; axis < axes + count * size; axis += size) {
        if (tagAt(axis) === 'wght') return `${view.getInt32(axis + 4) >> 16} ${view.getInt32(axis + 12) >> 16}`
      }
    }
  } catch (thrown) {
    // A table that points out of the file; whether the rest can be drawn is for the browser to say.
    if (!(thrown instanceof RangeError)) throw thrown
  }
  return 'normal'
}
