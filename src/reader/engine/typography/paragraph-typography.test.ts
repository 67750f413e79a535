import { describe, expect, it } from 'vitest'
import { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import { fixedAdvanceLayout } from '../layout/fixed-advance-layout'
import {
  readerClampedSourceInset,
  readerParagraphGap,
  readerParagraphStartInset,
  readerParagraphUsesAutoIndent,
} from './paragraph-space'
import { readerParagraphBaseStyle, readerParagraphTextAlign } from './paragraph-style'

/** "list_item ordered" with a source layout's other fields. */
const format = (kind: string, layout: object = {}, more: object = {}) => {
  const [block_kind, role] = kind.split(' ')
  return ReaderParagraphFormat({ block_kind, source_layout: { role, ...layout }, ...more })
}

describe('the style of a paragraph', () => {
  it.each([
    ['subhead', {}, { fontWeight: 600 }],
    ['subhead', { level: 1 }, { fontWeight: 600, fontSize: 29 }],
    ['subhead', { level: 4 }, { fontWeight: 600, fontSize: 20 }],
    ['subhead', { level: 5 }, { fontWeight: 500, fontSize: 20 }],
    ['speaker', {}, { fontWeight: 600 }],
    ['caption', {}, { italic: true }],
    ['caption figure_number', {}, { fontWeight: 600 }],
    ['list_item term', {}, { fontWeight: 600 }],
    ['author_matter dedication', {}, { italic: true }],
    ['citation', {}, { italic: true }],
    ['citation', { related_paragraph: 4 }, { italic: true, underline: {} }],
    ['verse', {}, {}],
    ['paragraph', {}, {}],
  ])('%s %o', (kind, layout, expected) => {
    const { color, ...style } = readerParagraphBaseStyle({ fontSize: 20 }, format(kind, layout), false)
    expect(style).toEqual({ fontSize: 20, ...expected })
    expect(color !== undefined).toBe('italic' in expected)
  })

  it('opens its lines for readings above the characters', () => {
    const lineHeight = (given?: number) => readerParagraphBaseStyle({ lineHeight: given }, null, true).lineHeight
    expect([undefined, 1.5, 2].map(lineHeight)).toEqual([1.95, 1.95, 2])
  })
})

it.each([
  ['verse', undefined, 'start'],
  ['verse', 'center', 'center'],
  ['verse', 'left', 'start'],
  ['document signature', undefined, 'end'],
  ['document', undefined, 'justify'],
  ['citation title', undefined, 'start'],
  ['citation', undefined, 'end'],
  ['section_end', undefined, 'center'],
  ['constructor', undefined, 'justify'],
])('%s with the alignment %s is set %s', (kind, align, expected) => {
  expect(readerParagraphTextAlign(format(kind, {}, { align }), 'justify')).toBe(expected)
})

it.each([
  ['frame', { start_indent: 3 }, 0, 8],
  ['paragraph', { start_indent: 1.5 }, 0, 30],
  ['verse', {}, 2, 55],
  ['blockquote', {}, 0, 16],
  ['blockquote', { level: 3 }, 0, 48],
  ['list_item ordered', { label: '12.' }, 1, 58],
  ['list_item definition', { start_indent: 0.5 }, 1, 50],
  ['list_item', { level: 2 }, 1, 40],
  ['caption', {}, 4, 0],
])('%s with %o on level %i stands in by %i', (kind, layout, indent_level, expected) => {
  const paragraph = format(kind, layout, { indent_level })
  expect(readerParagraphStartInset(paragraph, { fontSize: 16 }, 1.25, fixedAdvanceLayout)).toBe(expected)
})

it('stands in by half of the column at most', () => {
  expect([80, -4].map((inset) => readerClampedSourceInset(inset, 100))).toEqual([50, 0])
})

it.each([
  ['paragraph', {}, true],
  ['paragraph', { first_indent: 0 }, false],
  ['stage_direction', {}, true],
  ['stage_direction aside', {}, false],
  ['frame final', {}, true],
  ['section_end', {}, false],
  ['list_item', {}, false],
  ['rule', {}, false],
])('%s with %o begins with the reader’s indent: %s', (kind, layout, expected) => {
  expect(readerParagraphUsesAutoIndent(format(kind, layout))).toBe(expected)
})

it('keeps verses, and the pieces of one paragraph, closer together', () => {
  const verse = format('verse_speech')
  const gap = (above: ReaderParagraphFormat | null, below: ReaderParagraphFormat | null, index = 1) =>
    readerParagraphGap({ format: below, paragraphIndex: index }, { format: above, paragraphIndex: 0 })
  expect([gap(null, null), gap(null, verse), gap(verse, verse), gap(verse, verse, 0)]).toEqual([20, 20, 10, 8])
})
