import type { ReaderTableCell, ReaderTablePayload } from '../../../api/reader/chapter/paragraph-format'

const cellsOf = (line: string) => line.split('|').map((text) => text.trim())

const plainCell = (text: string): ReaderTableCell => ({ text, colspan: 1, rowspan: 1, align: null, isHeader: false })

/**
 * A table with its words in another language. The translation comes as plain lines, one a row; where they don't match
 * the table's rows and cells, they make a plain table of their own.
 */
export function overlayTranslatedTable(table: ReaderTablePayload, translation: string): ReaderTablePayload {
  const lines = translation
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '')
  const rows = [...table.headers, ...table.rows]
  const texts = lines.map(cellsOf)
  const fits = texts.length === rows.length && rows.every((row, index) => row.length === texts[index]!.length)
  if (!fits) return { headers: [], rows: texts.map((row) => row.map(plainCell)), caption: null }
  const translated = rows.map((row, index) => row.map((cell, at) => ({ ...cell, text: texts[index]![at]! })))
  const { length } = table.headers
  return { headers: translated.slice(0, length), rows: translated.slice(length), caption: table.caption }
}
