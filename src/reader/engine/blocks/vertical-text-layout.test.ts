import { expect, it } from 'vitest'
import { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import { readerVerticalColumns } from './vertical-text-layout'

const span = (kind: string, start_offset: number, end_offset: number, value?: string) =>
  ReaderInlineStyleSpan({ kind, start_offset, end_offset, value })

it.each<[string, string, readonly ReaderInlineStyleSpan[], readonly string[]]>([
  ['after so many characters', '一二三四五六七', [], ['一二三', '四五六', '七']],
  ['at line feeds', '一二\n\r\n三', [], ['一二', '', '三']],
  ['with a year upright in one cell', '在19年', [span('tcy', 1, 3)], ['在(19)年']],
  [
    'with a note in the next column when this one is full',
    '一二三四',
    [span('warichu', 0, 3, '注')],
    ['一二三', '<注>四'],
  ],
])('parts vertical text %s', (_, text, styles, columns) => {
  const found = readerVerticalColumns(text, styles, 3).map((column) =>
    column.map((cell) => (cell.isNote ? `<${cell.text}>` : cell.isHorizontal ? `(${cell.text})` : cell.text)).join(''),
  )
  expect(found).toEqual(columns)
})
