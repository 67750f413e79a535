import type { ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import { ReaderDiscretionaryBreaks } from '../values/discretionary-breaks'
import { nextSliceStart } from './slice-start'
import type { ReaderBrokenText } from './text-setting'

export interface ReaderCardPlaces<Card> {
  /** Cards by the line that they follow, in order. */
  readonly byLine: ReadonlyMap<number, readonly Card[]>
  /** Those that follow the whole paragraph. */
  readonly rest: readonly Card[]
}

/** A card stands right behind the line with its note's last character, if text follows; else behind the paragraph. */
export function readerCardPlaces<Card>(
  cards: readonly Card[],
  noteOf: (card: Card) => ReaderInlineAnnotation,
  { paragraph, prefixLength, source, laidOut }: ReaderBrokenText,
): ReaderCardPlaces<Card> {
  const byLine = new Map<number, Card[]>()
  const rest: Card[] = []
  for (const card of cards) {
    const { rangeDetached, startOffset, endOffset } = noteOf(card)
    const last = prefixLength + lastCharacter(paragraph.body, startOffset, endOffset)
    const line = rangeDetached ? null : laidOut.lineOf(ReaderDiscretionaryBreaks.displayOffset(source.breaks, last))
    if (line === null || nextSliceStart(source.text, laidOut.lineEnd(line)) >= source.text.length) rest.push(card)
    else if (byLine.has(line)) byLine.get(line)!.push(card)
    else byLine.set(line, [card])
  }
  return { byLine: new Map([...byLine].sort(([a], [b]) => a - b)), rest }
}

/** The last character of a range that can be seen. */
function lastCharacter(body: string, start: number, end: number): number {
  let last = Math.min(Math.max(end, start + 1), body.length) - 1
  while (last > start && /[\n\r ]/.test(body[last]!)) last--
  return last
}
