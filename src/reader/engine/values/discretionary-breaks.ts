/**
 * Where a laid-out text has soft hyphens that its source hasn't: ascending offsets in the laid-out (display) text.
 * Everything stored (highlights, notes, positions) counts in the source text, everything drawn in the display text.
 */
export type ReaderDiscretionaryBreaks = readonly number[]

const none: ReaderDiscretionaryBreaks = []

/** How many items, of a list that `isBefore` splits in two, come first. */
function countBefore(breaks: ReaderDiscretionaryBreaks, isBefore: (offset: number, index: number) => boolean): number {
  let low = 0
  let high = breaks.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (isBefore(breaks[middle]!, middle)) low = middle + 1
    else high = middle
  }
  return low
}

const hyphensBefore = (breaks: ReaderDiscretionaryBreaks, displayOffset: number) =>
  countBefore(breaks, (offset) => offset < displayOffset)

export const ReaderDiscretionaryBreaks = {
  none,

  /** The display text of a source text. */
  applyTo(breaks: ReaderDiscretionaryBreaks, text: string): string {
    const cuts = [...breaks.map((offset, index) => offset - index), text.length]
    return cuts.map((cut, index) => text.slice(cuts[index - 1] ?? 0, cut)).join('\u00ad')
  },

  /** A hyphen in front of a character counts before it: the character's own place comes out. */
  displayOffset: (breaks: ReaderDiscretionaryBreaks, sourceOffset: number): number =>
    sourceOffset + countBefore(breaks, (offset, index) => offset - index <= sourceOffset),

  /** A hyphen's place is that of the source character behind it. */
  sourceOffset: (breaks: ReaderDiscretionaryBreaks, displayOffset: number): number =>
    displayOffset - hyphensBefore(breaks, displayOffset),

  contains: (breaks: ReaderDiscretionaryBreaks, displayOffset: number): boolean =>
    breaks[hyphensBefore(breaks, displayOffset)] === displayOffset,

  /** The breaks of a piece [start, end) of the display text, counted from its start. */
  slice(breaks: ReaderDiscretionaryBreaks, start: number, end: number): ReaderDiscretionaryBreaks {
    const first = hyphensBefore(breaks, start)
    const last = hyphensBefore(breaks, end)
    return first === last ? none : breaks.slice(first, last).map((offset) => offset - start)
  },

  /** A piece [start, end) of the display text as the source has it. */
  sourceText(breaks: ReaderDiscretionaryBreaks, displayText: string, start: number, end: number): string {
    let text = ''
    let cut = start
    for (const offset of breaks.slice(hyphensBefore(breaks, start), hyphensBefore(breaks, end))) {
      text += displayText.slice(cut, offset)
      cut = offset + 1
    }
    return text + displayText.slice(cut, end)
  },
}
