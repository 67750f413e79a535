import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import { graphemesOf } from '../../../core/graphemes'

/** One square of a column of vertical text. */
export interface ReaderVerticalCell {
  readonly text: string
  /** A run such as a year that stands upright in one cell. */
  readonly isHorizontal: boolean
  /** A note in two small lines. */
  readonly isNote: boolean
}

/** The columns of a vertical text, of at most `measure` cells each; a line feed begins a new one. */
export function readerVerticalColumns(
  text: string,
  inlineStyles: readonly ReaderInlineStyleSpan[],
  measure: number,
): readonly (readonly ReaderVerticalCell[])[] {
  const characters = graphemesOf(text)
  const boundaries = new Set<number>()
  let boundary = 0
  for (const character of characters) {
    boundary += character.length
    boundaries.add(boundary)
  }
  const uprights = new Map<number, number>()
  const notes = new Map<number, string>()
  for (const { kind, startOffset, endOffset, value } of inlineStyles) {
    const isUpright = boundaries.has(endOffset) && !/[\r\n]/.test(text.slice(startOffset, endOffset))
    if (kind === 'tcy' && isUpright) uprights.set(startOffset, endOffset)
    if (kind === 'warichu' && value) notes.set(endOffset, value)
  }

  const columns: ReaderVerticalCell[][] = []
  let column: ReaderVerticalCell[] = []
  const add = (cell: Partial<ReaderVerticalCell> & { readonly text: string }) => {
    if (column.length >= measure) {
      columns.push(column)
      column = []
    }
    column.push({ isHorizontal: false, isNote: false, ...cell })
  }
  let start = 0
  let uprightEnd = 0
  for (const character of characters) {
    const end = start + character.length
    if (/[\r\n]/.test(character)) {
      columns.push(column)
      column = []
    } else {
      const upright = uprights.get(start)
      if (start >= uprightEnd && upright !== undefined && upright >= end) {
        add({ text: text.slice(start, upright), isHorizontal: true })
        uprightEnd = upright
      } else if (start >= uprightEnd) add({ text: character })
      const note = notes.get(end)
      if (note !== undefined) add({ text: note, isNote: true })
    }
    start = end
  }
  return column.length > 0 ? [...columns, column] : columns
}
