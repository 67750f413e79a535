import { expect, it } from 'vitest'
import { fixedAdvanceLayout } from './fixed-advance-layout'
import { measureText } from './text-layout'
import type { TextPiece } from './text-paragraph'

const indent = { width: 20, height: 0, align: 'bottom' } as const

it.each<[string, readonly TextPiece[], readonly number[]]>([
  ['ideographs anywhere, but no full stop first', [{ text: '一二三四五六七八九十。一' }], [9, 12]],
  ['words at spaces', [{ text: 'the river  has changed' }], [15, 22]],
  ['at soft hyphens', [{ text: 'uncharacter\u00adistically,' }], [12, 22]],
  ['a long word where it must be', [{ text: 'a'.repeat(25) }], [20, 25]],
  ['at line feeds', [{ text: 'a\n\nb' }], [1, 2, 4]],
  ['behind an indent', [indent, { text: '\u2060一二三四五六七八九' }], [10, 11]],
  ['before a box', [{ text: 'a'.repeat(19) }, { width: 9, height: 9, align: 'middle' }], [19, 20]],
])('breaks lines: %s', (_, pieces, ends) => {
  const paragraph = {
    pieces,
    style: { fontSize: 10 },
    direction: 'ltr',
    align: 'start',
    width: 100,
    textScale: 1,
  } as const
  const found = measureText(fixedAdvanceLayout, paragraph, (text) => text.lines.map((_, line) => text.lineEnd(line)))
  expect(found).toEqual(ends)
})
