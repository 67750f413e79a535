/*
 * Checks both outcomes of laying a translation over a table: new words in the old cells where the
 * lines match, and a plain table where they don't.
 */
import { expect, it } from 'vitest'
import { ReaderTablePayload } from '../../../api/reader/chapter/paragraph-format'
import { overlayTranslatedTable } from './translated-table'

/**
 * The header row has two cells and the body row three. Matching counts cells, not the columns they
 * span.
 */
const table = ReaderTablePayload({
  caption: 'Opening days',
  headers: [['Day', { text: 'Visitors', colspan: 2 }]],
  rows: [['Monday', { text: '0', align: 'end' }, '']],
})
const wordsOf = ({ headers, rows }: ReaderTablePayload) =>
  [...headers, ...rows].map((row) => row.map(({ text }) => text).join('/'))

it('puts translated words into the cells of the source', () => {
  // The empty line and the indent are ignored, while the closing bar stands for the empty third
  // cell.
  const overlay = overlayTranslatedTable(table, 'Día | Visitantes\n\n  Lunes | 0 |')
  expect(wordsOf(overlay)).toEqual(['Día/Visitantes', 'Lunes/0/'])
  expect(overlay.headers[0]![1]!.colspan).toBe(2)
  expect(overlay.rows[0]![1]!.align).toBe('end')
  expect(overlay.caption).toBe('Opening days')
})

it.each([
  ['a line too many', 'Día | Visitantes\nLunes | 0 |\nTotal | 0'],
  ['another number of cells', 'Día | Visitantes\nLunes | 0'],
])('shows the lines as they are when they have %s', (_, translation) => {
  // The header line becomes an ordinary row too, so there are as many rows as lines.
  const overlay = overlayTranslatedTable(table, translation)
  expect(overlay).toMatchObject({ headers: [], caption: null })
  expect(overlay.rows).toHaveLength(translation.split('\n').length)
})
