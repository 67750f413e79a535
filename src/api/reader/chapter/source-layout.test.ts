/*
 * Pins what the layout and table readers make of JSON values that are missing, out of range or of
 * the wrong type. Single fields come first, then table rows, then media arrangements, which parse
 * takes out of a whole layout.
 */
import { expect, it } from 'vitest'
import { ReaderTablePayload } from './paragraph-format'
import { ReaderSourceLayout } from './source-layout'

// A length out of bounds becomes null, but level moves to the nearest bound, so 9 gives 6. A bad
// line indent turns into 0 and so keeps its position, while columns drops the number 1 and keeps
// the empty text.
it.each([
  [{ measure: 3 }, { measure: null }],
  [{ measure: 120 }, { measure: 120 }],
  [{ first_indent: -12 }, { firstIndent: -12 }],
  [{ first_indent: -12.5 }, { firstIndent: null }],
  [
    { space_before: 7, hanging_indent: '2' },
    { spaceBefore: null, hangingIndent: null },
  ],
  [{ level: 9 }, { level: 6 }],
  [{ line_indents: [1.5, 20, 'x', null] }, { lineIndents: [1.5, 0, 0, 0] }],
  [{ related_paragraph: 2147483648 }, { relatedParagraph: null }],
  [{ related_paragraph: 0 }, { relatedParagraph: 0 }],
  [{ columns: ['a', 1, ''] }, { columns: ['a', ''] }],
])('reads %o as %o', (json, expected) => {
  expect(ReaderSourceLayout(json)).toMatchObject(expected)
})

it('reads a table of cells, texts and numbers', () => {
  const table = ReaderTablePayload({
    headers: 'none',
    rows: [['a', null, 3], [], 'row', [{ text: ' b ', colspan: 99, rowspan: 0, is_header: 'true' }]],
  })
  expect(table.headers).toEqual([])
  // The null cell, the empty row and the bare 'row' vanish, so the fourth input row ends up at
  // index 1.
  expect(table.rows.map((row) => row.map((cell) => cell.text))).toEqual([['a', '3'], [' b ']])
  expect(table.rows[1]![0]).toMatchObject({ colspan: 32, rowspan: 1, isHeader: false })
})

const parse = (media_layout: unknown) => ReaderSourceLayout({ media_layout }).mediaLayout
/**
 * The leaf of nested(n) stands at depth n, inside n - 1 rows.
 */
const nested = (depth: number): unknown => (depth === 1 ? { run: 0 } : { axis: 'row', children: [nested(depth - 1)] })

it('keeps media where the source edition had them', () => {
  const children = [{ run: 1, role: ' caption ', weight: 20 }, { run: -1 }]
  const layout = [
    { axis: 'column', weight: 2, children },
    { run: 0, axis: 'row' },
    { axis: 'row', children: [{}] },
    'x',
  ]
  expect(parse(layout)).toEqual([{ axis: 'column', weight: 2, children: [{ run: 1, role: 'caption', weight: 1 }] }])
})

it('reads a damaged or endless arrangement only so far', () => {
  expect(parse([nested(6)])).toHaveLength(1)
  // The leaf at depth 7 isn't read, which leaves the sixth row empty; it is dropped, and with it
  // each row around it.
  expect(parse([nested(7)])).toHaveLength(0)
  const leaves = Array.from({ length: 100 }, () => ({ run: 0 }))
  const [group, ...rest] = parse([{ axis: 'row', children: leaves }, ...leaves])
  expect(group).toMatchObject({ children: { length: 100 } })
  // The group and its 100 leaves use 101 of the 128 nodes, so 27 are left for its siblings.
  expect(rest).toHaveLength(27)
})
