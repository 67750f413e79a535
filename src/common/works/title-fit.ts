import { graphemesOf } from '../../core/graphemes'

/** A title as it lies at one font size. */
export interface TitleLines {
  readonly count: number
  readonly last: string
  /** The last line begins there because the title says so, not for want of room. */
  readonly lastIsMeant: boolean
  /** How wide the last two lines would be as one. */
  readonly tailWidth: number
  /** Of the longest word, which can't be broken. */
  readonly widestWord: number
}

export interface TitleFit {
  /** In pixels at the usual text size. */
  readonly fontSize: number
  readonly maxLines: 2 | 3
}

const large = 36
const small = 24
const smallest = 20

/** Those that nearly all titles are shown in. */
export const titleSizes = [large, small, smallest]

const closingMark = /^[\s？?！!。.，,、；;：:…—～؟؛،”’"'」』》〉】〕）)\]}»›]/

/** A single character left over on a line of its own, whatever marks follow it. */
function isOrphan({ count, last, lastIsMeant }: TitleLines): boolean {
  return count > 1 && !lastIsMeant && graphemesOf(last.trim()).findLastIndex((it) => !closingMark.test(it)) === 0
}

/** The size at which the title fits into so many lines, a little smaller where that saves an orphan; null for none. */
function sizeFor(full: number, maxLines: number, width: number, layOut: (size: number) => TitleLines): number | null {
  const floor = Math.max(0.75 * full, smallest)
  const atFull = layOut(full)
  const size = atFull.widestWord > width ? (0.99 * full * width) / atFull.widestWord : full
  if (size < floor) return null
  const lines = size === full ? atFull : layOut(size)
  const fallback = lines.count > maxLines ? null : size
  if (!isOrphan(lines) || lines.count - 1 > maxLines) return fallback
  let smaller = size * Math.min(1, width / lines.tailWidth) * 0.99
  for (let attempt = 0; attempt < 3; attempt++) {
    const tried = Math.max(smaller, floor)
    const next = layOut(tried)
    if (next.count < lines.count && !isOrphan(next)) return tried
    if (tried === floor) break
    smaller = tried * 0.96
  }
  return fallback
}

/** Large on two lines where the title fits there, else smaller on three, and cut only where the smallest doesn't help. */
export function fitTitle(width: number, layOut: (size: number) => TitleLines): TitleFit {
  const fontSize = sizeFor(large, 2, width, layOut)
  if (fontSize !== null) return { fontSize, maxLines: 2 }
  const lower = sizeFor(small, 3, width, layOut) ?? sizeFor(smallest, 3, width, layOut)
  return { fontSize: lower ?? small, maxLines: 3 }
}
