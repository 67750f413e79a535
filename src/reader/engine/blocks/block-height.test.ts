import { expect, it } from 'vitest'
import { fixedAdvanceLayout } from '../layout/fixed-advance-layout'
import { readerSourceBlockFormat } from '../pagination/paragraph-kind'
import { testChapter, testMetrics } from '../pagination/test-chapter'
import { readerBlockSlice } from '../pagination/whole-slice'
import { measureReaderTypographyBlockHeight } from './block-height'
import { layOutReaderTable } from './table-layout'

const image = (digit: string) => `![](varnel-epub:${digit.repeat(64)})`
const illustrations = [
  { sha256: 'a'.repeat(64), width: 100, height: 100 },
  { sha256: 'b'.repeat(64), width: 200, height: 100 },
]

/** In a column 200 wide, where an em is 10 and a line 20 high. */
function heightOf(body: string, format: object, inline_styles: readonly object[] = [], maxHeight = 1000): number {
  const { paragraphs } = testChapter([{ body, format, inline_styles }], { illustrations })
  const block = readerBlockSlice(paragraphs[0]!, readerSourceBlockFormat(paragraphs[0]!)!)
  return measureReaderTypographyBlockHeight(block, testMetrics({ width: 200 }), maxHeight, fixedAdvanceLayout)
}

it.each<[string, string, object, number]>([
  ['a blank break without room of its own', ' ', { block_kind: 'section_break', source_layout: { role: 'blank' } }, 20],
  [
    'a blank break with room',
    ' ',
    { block_kind: 'section_break', source_layout: { role: 'blank', space_before: 1, space_after: 2 } },
    60,
  ],
  ['a thin line', '', { block_kind: 'rule', source_layout: { space_before: 1 } }, 36],
  ['a line with a sign', '* * *', { block_kind: 'rule' }, 20],
  ['vertical text', '一二三四五六七', { block_kind: 'vertical', source_layout: { measure: 4 } }, 56],
  ['columns side by side', 'x', { block_kind: 'columns', source_layout: { columns: ['字'.repeat(25), '字'] } }, 60],
  ['a fraction', 'x', { block_kind: 'formula', source_layout: { columns: ['a', 'b'] } }, 56],
  [
    'text cut by the number of characters',
    'abcdefghij',
    { block_kind: 'preformatted', source_layout: { role: 'fixed_characters', measure: 4 } },
    60,
  ],
  [
    'lines that stand in where they are carried over',
    `${'字'.repeat(20)}${'字'.repeat(18)}字\n字`,
    { block_kind: 'paragraph', source_layout: { hanging_indent: 2 } },
    80,
  ],
  ['pictures by twos, and a caption', `${image('a')}${image('a')}${image('a')}Two`, { block_kind: 'media_group' }, 292],
  [
    'a picture with text beside and below it',
    `${image('a')}${'字'.repeat(55)}`,
    { block_kind: 'media_group', source_layout: { role: 'float_start' } },
    120,
  ],
  [
    'pictures in a line of text',
    `a${image('b')}`,
    { block_kind: 'media_group', source_layout: { role: 'inline' } },
    20,
  ],
  ['a large first letter', `字${'字'.repeat(40)}`, { block_kind: 'text_drop_cap' }, 60],
])('measures %s', (_, body, format, height) => {
  expect(heightOf(body, format)).toBeCloseTo(height)
})

const row = (...cells: readonly (string | object)[]) =>
  cells.map((cell) => (typeof cell === 'string' ? { text: cell } : cell))
const table = { headers: [row('A', 'B')], rows: [row({ text: '字\n字\n字', rowspan: 9 }, 'x'), row('y')] }
const source = 'A | B\n字\n字\n字 | x\ny'

it('measures a table from its own cells, with the rows above them', () => {
  // Lines of the small serif face are 18 high: a row takes 34, the tall cell 70, its frame 26.
  const cells = 34 + 70 + 26
  expect(heightOf(source, { block_kind: 'table', table })).toBeCloseTo(cells)
  expect(heightOf('甲 | 乙', { block_kind: 'table', table: { ...table, caption: 'C' } })).toBeCloseTo(cells + 36 + 26)
  expect(heightOf(source, { block_kind: 'table', table }, [], 90)).toBe(90)
  // A table stays one, even where the source edition gave its lines an indent.
  expect(heightOf(source, { block_kind: 'table', table, source_layout: { line_indents: [1] } })).toBeCloseTo(cells)
})

it('keeps the grid of a table small, whatever its cells claim', () => {
  const rows = Array.from({ length: 400 }, () => Array.from({ length: 3 }, () => ({ colspan: 32, rowspan: 200 })))
  const { table } = testChapter([{ body: 'x', format: { block_kind: 'table', table: { rows } } }]).paragraphs[0]!
    .format!
  const surroundings = { textDirection: 'ltr', textScale: 1, locale: undefined } as const
  const { cells } = layOutReaderTable(table!, surroundings, 200, fixedAdvanceLayout)
  expect(cells).toHaveLength(1200)
  expect(Math.max(...cells.map(({ column, columns }) => column + columns))).toBeLessThan(1000)
})

it('measures a jump with the text above it, unless that only names the way', () => {
  const jump = { block_kind: 'internal_jump', link: { label: 'Go', target_chapter_id: 'c2' } }
  expect(['[12]', 'Go', '字'].map((body) => heightOf(body, jump))).toEqual([34, 34, 66])
})

it('cuts the label of foreign media after two lines', () => {
  const media = (label: string) => ({ block_kind: 'external_media_ref', link: { label, url: 'https://example.com' } })
  expect(heightOf('x', media('字'.repeat(99)))).toBeCloseTo(36 + 8 + 16 + 26)
  expect(heightOf('x', media(''))).toBeCloseTo(18 + 8 + 16 + 26)
})
