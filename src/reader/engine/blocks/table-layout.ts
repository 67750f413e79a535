import type { ReaderTableCell, ReaderTablePayload } from '../../../api/reader/chapter/paragraph-format'
import { serifTextStyle } from '../../look/design-text-style'
import type { TextDirection, TextStyle } from '../../look/text-style'
import { measureTexts, type TextLayout } from '../layout/text-layout'

/** A cell and the rows and columns of the grid that it takes, counted from 0. */
export interface ReaderPlacedCell {
  readonly cell: ReaderTableCell
  readonly column: number
  readonly columns: number
  readonly row: number
  readonly rows: number
  readonly isHeader: boolean
}

/** Where a table's cells stand. */
export interface ReaderTableLayout {
  readonly cells: readonly ReaderPlacedCell[]
  readonly columnWidth: number
  /** May be more than there is room for; the grid then scrolls sideways. */
  readonly totalWidth: number
  /** Top edges of the rows, and the bottom edge of the last. */
  readonly offsets: readonly number[]
}

/** At the usual text size. */
const leastColumnWidth = 84
/** Between a cell's edges and its text. */
export const readerTableCellInset = 8

export const readerTableCellStyle = ({ isHeader }: ReaderPlacedCell, locale: string | undefined): TextStyle =>
  serifTextStyle('text5', isHeader ? 700 : 400, locale)

/**
 * In columns. Beyond it a cell takes one place, whatever it claims: claims that push each other aside would make a grid of
 * many thousand columns, and keep the reader busy for minutes.
 */
const widestGrid = 200

interface Surroundings {
  readonly textDirection: TextDirection
  readonly textScale: number
  /** Of the chapter. */
  readonly locale: string | undefined
}

export function layOutReaderTable(
  table: ReaderTablePayload,
  { textDirection, textScale, locale }: Surroundings,
  width: number,
  layout: TextLayout,
): ReaderTableLayout {
  const rowCount = table.headers.length + table.rows.length
  const cells = placeCells(table, rowCount)
  const columnCount = Math.max(1, ...cells.map(({ column, columns }) => column + columns))
  const columnWidth = Math.max(leastColumnWidth * Math.max(1, textScale), width / columnCount)
  const paragraphs = cells.map((placed) => ({
    // An empty cell is as high as a line.
    pieces: [{ text: placed.cell.text || '\u200b' }],
    style: readerTableCellStyle(placed, locale),
    direction: textDirection,
    align: 'start' as const,
    width: Math.max(1, columnWidth * placed.columns - 2 * readerTableCellInset),
    textScale,
  }))
  const heights = measureTexts(layout, paragraphs, (texts) => texts.map(({ height }) => height))
  return {
    cells,
    columnWidth,
    totalWidth: columnWidth * columnCount,
    offsets: rowOffsets(cells, heights, rowCount),
  }
}

/** Cells that reach into later rows push those rows' own cells aside. */
function placeCells({ headers, rows }: ReaderTablePayload, rowCount: number): readonly ReaderPlacedCell[] {
  /** For each column the first row in which it is free. */
  const freeFrom: number[] = []
  return [...headers, ...rows].flatMap((cells, row) => {
    const isFree = (column: number) => (freeFrom[column] ?? 0) <= row
    let column = 0
    return cells.map((cell) => {
      let columns = Math.max(1, cell.colspan)
      let rowsTaken = Math.min(Math.max(1, cell.rowspan), rowCount - row)
      for (let end = column; end < column + columns; end++) if (!isFree(end)) column = end + 1
      if (column + columns > widestGrid) columns = rowsTaken = 1
      const placed = {
        cell,
        column,
        columns,
        row,
        rows: rowsTaken,
        isHeader: cell.isHeader || row < headers.length,
      }
      for (let index = column; index < column + columns; index++) freeFrom[index] = row + rowsTaken
      column += columns
      return placed
    })
  })
}

function rowOffsets(cells: readonly ReaderPlacedCell[], heights: readonly number[], rowCount: number) {
  const rows = Array.from({ length: rowCount }, () => 2 * readerTableCellInset)
  for (const [index, cell] of cells.entries()) {
    const needed = heights[index]! + 2 * readerTableCellInset
    const there = rows.slice(cell.row, cell.row + cell.rows).reduce((sum, height) => sum + height, 0)
    const more = Math.max(0, needed - there) / cell.rows
    for (let row = cell.row; row < cell.row + cell.rows; row++) rows[row]! += more
  }
  const offsets = [0]
  for (const height of rows) offsets.push(offsets.at(-1)! + height)
  return offsets
}

/** The rectangle of a cell inside the grid. */
export const readerTableCellBounds = (
  { columnWidth, offsets }: ReaderTableLayout,
  { column, columns, row, rows }: ReaderPlacedCell,
) => ({
  left: columnWidth * column,
  top: offsets[row]!,
  width: columnWidth * columns,
  height: offsets[row + rows]! - offsets[row]!,
})
