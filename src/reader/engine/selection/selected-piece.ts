import { pageAround, type SelectableText } from './selectable-text'
import { characterBoundary } from './text-units'

/** The selected part [start, end) of a text. */
export type SelectedPiece = SelectableText & {
  readonly chapterId: string
  readonly start: number
  readonly end: number
}

/** What its meaning depends on, wherever it is drawn. */
export type SelectedWords = Omit<SelectedPiece, 'laidOut'>

/** Between two characters of a text. */
export interface TextPlace {
  readonly text: SelectableText
  readonly offset: number
}

export const selectedPiece = (text: SelectableText, start: number, end: number): SelectedPiece => ({
  ...text,
  chapterId: pageAround(text.laidOut.element)?.dataset.chapter ?? '',
  start,
  end,
})

/** All that stands between the first and the last of some places, given in any order. */
export function piecesBetween(
  texts: readonly SelectableText[],
  places: readonly TextPlace[],
): readonly SelectedPiece[] {
  const inOrder = places
    .map(({ text, offset }) => ({ index: texts.findIndex(({ laidOut }) => laidOut === text.laidOut), offset }))
    .sort((a, b) => a.index - b.index || a.offset - b.offset)
  const [first, last] = [inOrder[0]!, inOrder.at(-1)!]
  // One of the texts is no longer there.
  if (first.index < 0) return []
  return texts.slice(first.index, last.index + 1).flatMap((text, index) => {
    const start = index === 0 ? first.offset : characterBoundary(text.content, 0)
    const end = first.index + index === last.index ? last.offset : text.content.length
    return start < end ? [selectedPiece(text, start, end)] : []
  })
}

export const areSamePieces = (some: readonly SelectedPiece[], others: readonly SelectedPiece[]): boolean =>
  some.length === others.length &&
  some.every(({ laidOut, start, end }, index) => {
    const other = others[index]!
    return laidOut === other.laidOut && start === other.start && end === other.end
  })
