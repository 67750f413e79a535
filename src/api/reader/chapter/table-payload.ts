/*
 * Reads a table from JSON into header rows and body rows, both by way of grid. Bare values and
 * full cell objects come out of cellOf in the same form. Since grid lets no empty row through,
 * isEmpty only has to look at the number of rows.
 */
import { jsonInt, jsonMap, jsonString, jsonText, jsonTrimmedOrNull } from '../../../core/json'

export interface ReaderTableCell {
  readonly text: string
  readonly colspan: number
  readonly rowspan: number
  readonly align: string | null
  readonly isHeader: boolean
}

export const ReaderTableCell = {
  // Spans are forced into 1 to 32 columns and 1 to 200 rows, so a colspan of 99 gives 32 and a
  // rowspan of 0 gives 1. Only a boolean true makes a header; the text 'true' doesn't.
  fromJson(json: unknown): ReaderTableCell {
    const map = jsonMap(json)
    return {
      text: jsonString(map, 'text'),
      colspan: Math.min(Math.max(jsonInt(map, 'colspan'), 1), 32),
      rowspan: Math.min(Math.max(jsonInt(map, 'rowspan'), 1), 200),
      align: jsonTrimmedOrNull(map, 'align'),
      isHeader: map.is_header === true,
    }
  },
}

export interface ReaderTablePayload {
  /** Rows above the body, in which every cell is a header. A row is never empty. */
  readonly headers: readonly (readonly ReaderTableCell[])[]
  readonly rows: readonly (readonly ReaderTableCell[])[]
  readonly caption: string | null
}

export const ReaderTablePayload = {
  fromJson(json: unknown): ReaderTablePayload {
    const map = jsonMap(json)
    return { headers: grid(map.headers), rows: grid(map.rows), caption: jsonTrimmedOrNull(map, 'caption') }
  },

  isEmpty: (table: ReaderTablePayload): boolean => table.headers.length === 0 && table.rows.length === 0,
}

/**
 * Null cells go before the check for empty rows, so that [null] disappears as a row.
 */
function grid(value: unknown): readonly (readonly ReaderTableCell[])[] {
  if (!Array.isArray(value)) return []
  return value
    .filter(Array.isArray)
    .map((row) => row.filter((cell) => cell != null).map(cellOf))
    .filter((row) => row.length > 0)
}

// A plain text or number stands for a cell without anything else to say.
const cellOf = (cell: unknown): ReaderTableCell =>
  ReaderTableCell.fromJson(typeof cell === 'object' && !Array.isArray(cell) ? cell : { text: jsonText(cell) })
