/** A number is a pattern that ends here (its place among the levels); a pair has longer patterns as well. */
type Node = number | Branch | readonly [Branch, number]
interface Branch {
  readonly [letter: string]: Node | undefined
}

/** Hyphenation patterns of a language: the levels of each, gap by gap, and the patterns by their letters. */
export type HyphenationPatterns = readonly [levels: readonly (readonly number[])[], letters: Branch]

/**
 * Where a lower-case word may be broken: every pattern found in it raises the levels of the gaps it covers, and an odd
 * level is a break. At least two letters stay on each side.
 */
export function wordBreaks([levels, letters]: HyphenationPatterns, word: string): readonly number[] {
  const dotted = `.${word}.`
  const gaps = new Uint8Array(dotted.length + 1)
  for (let start = 0; start < dotted.length; start++) {
    // The levels of a pattern that begins with the word's edge start behind it.
    const firstGap = Math.max(start - 1, 0)
    let branch: Branch | undefined = letters
    for (let at = start; branch && at < dotted.length; at++) {
      const node: Node | undefined = branch[dotted[at]!]
      if (node === undefined) break
      const pattern = typeof node === 'number' ? node : Array.isArray(node) ? node[1] : null
      if (pattern !== null) raise(gaps, firstGap, levels[pattern]!)
      branch = typeof node === 'number' ? undefined : Array.isArray(node) ? node[0] : (node as Branch)
    }
  }
  const breaks: number[] = []
  for (let gap = 2; gap <= word.length - 2; gap++) if (gaps[gap]! % 2 === 1) breaks.push(gap)
  return breaks
}

function raise(gaps: Uint8Array, first: number, levels: readonly number[]) {
  for (let gap = 0; gap < levels.length; gap++) gaps[first + gap] = Math.max(gaps[first + gap]!, levels[gap]!)
}
