import { describe, expect, it } from 'vitest'
import { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import { readerInlineMetricStyleFor } from './inline-metric-style'
import { keepReaderWarichuTogether, sliceReaderInlineStyles } from './inline-style-list'
import { readerSourceDisplayText } from './source-display-text'
import { readerWarichuText } from './warichu'

/** "typeface:serif" from 0 on. */
const spans = (...kinds: string[]) =>
  kinds.map((it) => {
    const [kind, value] = it.split(':')
    return ReaderInlineStyleSpan({ start_offset: 0, end_offset: 9, kind, value })
  })

describe('a run’s style', () => {
  it.each([
    [['italic', 'bold'], { italic: true, fontWeight: 700 }],
    [['relative_size:0.5', 'relative_size:3'], { fontSize: 10 }],
    [['tracking:-0.2'], { letterSpacing: -4 }],
    [['tracking:0.6'], null],
    [['tracking:wide'], null],
    [['color:#1A2B3C'], { color: '#1A2B3C' }],
    [['color:#1A2B3C80'], null],
    [['color:red;background:url(//x)'], null],
    [['typeface:monospace'], { fontFamily: 'monospace, Text' }],
    [['typeface:serif', 'typeface:fantasy'], null],
    [['typeface:constructor'], null],
    [['small_caps'], { smallCapitals: true }],
    [['letterform:no_ligature', 'typeface:monospace'], { fontFeatures: ['"liga" 0'], fontFamily: 'monospace, Text' }],
    [['letterform:constructor', 'typeface:monospace'], { fontFeatures: ['"liga" 1'], fontFamily: 'monospace, Text' }],
    [['language:zh_TW'], { locale: 'zh-Hant-TW' }],
    [['language:fr', 'language: '], null],
    [['ruby', 'tcy', 'unheard_of'], null],
  ])('of %o', (kinds, expected) => {
    expect(readerInlineMetricStyleFor(spans(...kinds), { fontSize: 20, fontFamily: 'Text' })).toEqual(expected)
  })

  it('makes small figures only of what has none in Unicode', () => {
    const style = (text: string) => readerInlineMetricStyleFor(spans('sup'), { fontSize: 20 }, text)
    expect(style('th')).toEqual({ fontFeatures: ['"sups" 1'], fontSize: 15 })
    expect(style('2')).toBeNull()
  })
})

it.each([
  ['2', ['sup'], '²'],
  ['(n+1)', ['sup'], '(n+1)'],
  ['10', ['sub'], '₁₀'],
  ['H2O', ['sub'], 'H2O'],
  ['Straße', ['caps:upper'], 'Straße'],
  ['Strand', ['caps:upper'], 'STRAND'],
  ['Strand', ['caps:lower', 'caps:title'], 'strand'],
  ['a b-c', ['no_break', 'sup'], 'a\u00a0b\u2011c'],
])('%s under %o is drawn as %s', (text, kinds, expected) => {
  expect(readerSourceDisplayText(text, spans(...kinds))).toBe(expected)
})

it.each([
  ['上段／下段', '上段\n下段'],
  ['上\n中\n下', '上\n中 下'],
  ['割注文字', '割注\n文字'],
  ['五个字的注', '五个字\n的注'],
  ['👩‍👧👩‍👧', '👩‍👧\n👩‍👧'],
])('a note %j stands in the line as %j', (note, expected) => {
  expect(readerWarichuText(note)).toBe(expected)
})

describe('a list of spans', () => {
  const span = (start_offset: number, end_offset: number, kind = 'bold', value?: string) =>
    ReaderInlineStyleSpan({ start_offset, end_offset, kind, value })

  it.each([
    [span(3, 9), { start: 5, end: 20, shift: 0 }, [[0, 4]]],
    [span(3, 9), { start: 0, end: 20, shift: 2 }, [[5, 11]]],
    [span(3, 9), { start: 0, end: 5, shift: 0 }, [[3, 5]]],
    [span(0, 5), { start: 5, end: 20, shift: 0 }, []],
  ])('is cut to a piece of the text: %o in %o', (whole, piece, expected) => {
    const slices = sliceReaderInlineStyles([whole], piece)
    expect(slices.map((it) => [it.startOffset, it.endOffset])).toEqual(expected)
  })

  it('never cuts through a two-line note', () => {
    const cuts = new Set([9, 10, 11, 19, 20, 31])
    keepReaderWarichuTogether(cuts, [span(10, 20, 'warichu', 'note'), span(30, 40, 'warichu')])
    expect([...cuts]).toEqual([9, 10, 20, 31])
  })
})
