import { afterEach, beforeAll, describe, expect, it } from 'vitest'
import { VarnelWebDeferredFonts } from '../../../ui/type/deferred-fonts'
import { ReaderReadingOptions } from '../../look/reading-options'
import { readerTextStyle } from '../../look/reading-text-style'
import type { TextStyle } from '../../look/text-style'
import { BrowserText } from './browser-text'
import { browserTextLayout } from './browser-text-layout'
import type { TextParagraph, TextPiece } from './text-paragraph'

const samples = {
  'zh-Hans':
    '渡口的灯在雾里亮了一整夜。船夫说，江水每年都要换一次颜色，春天是青的，到了秋天便成了茶色；可是没有人见过它在哪一天变。“你们总是来得太晚，”他笑着把缆绳收起来，“水只在没有人看的时候才变。”',
  en: 'The lamp at the ferry burned all night in the fog. The boatman said that the river changed its colour once a year, green in spring and brown as tea by autumn, yet nobody had ever seen the day on which it happened.',
  ar: 'ظلّ المصباح عند المعبر مضيئًا طوال الليل في الضباب. قال النوتيّ إنّ النهر يغيّر لونه مرّة كلّ عام، أخضر في الربيع وبنّيًّا كالشاي في الخريف، ومع ذلك لم يرَ أحد اليوم الذي يحدث فيه ذلك.',
  th: 'ตะเกียงที่ท่าเรือข้ามฟากสว่างอยู่ทั้งคืนในหมอก คนพายเรือบอกว่าแม่น้ำเปลี่ยนสีปีละครั้ง เขียวในฤดูใบไม้ผลิและน้ำตาลเหมือนชาเมื่อถึงฤดูใบไม้ร่วง แต่ไม่เคยมีใครเห็นวันที่มันเกิดขึ้น',
} as const

const paragraph = (tag: string, pieces: readonly TextPiece[], changes: Partial<TextParagraph> = {}): TextParagraph => ({
  pieces,
  style: readerTextStyle(ReaderReadingOptions.defaults, tag),
  direction: tag === 'ar' ? 'rtl' : 'ltr',
  align: 'start',
  width: 300,
  textScale: 1,
  ...changes,
})

const read = <T>(laidOut: TextParagraph, ask: (text: BrowserText) => T): T => {
  const batch = browserTextLayout.layOut([laidOut])
  try {
    return ask(batch.texts[0] as BrowserText)
  } finally {
    batch.release()
  }
}
const lineEnds = (text: BrowserText) => text.lines.map((_, line) => text.lineEnd(line))

function show(shown: TextParagraph): BrowserText {
  const text = new BrowserText(shown)
  document.body.append(text.element)
  return text
}

beforeAll(async () => {
  for (const [tag, text] of Object.entries(samples)) await VarnelWebDeferredFonts.ensureForLocaleTag(tag, text)
})
afterEach(() => document.body.replaceChildren())

describe.each(Object.entries(samples))('text in %s', (tag, sample) => {
  const pieces = [{ width: 32, height: 0, align: 'bottom' } as const, { text: `\u2060${sample}` }]

  it('is drawn, justified, with the lines that were counted', () => {
    const ends = read(paragraph(tag, pieces), lineEnds)
    expect(ends.length).toBeGreaterThan(3)
    const shown = show(paragraph(tag, pieces, { align: 'justify' }))
    const linesOfRanges = ends.map((end, line) => {
      const tops = shown.boxes(line === 0 ? 1 : ends[line - 1]!, end).map(({ top, bottom }) => (top + bottom) / 2)
      return [Math.min(...tops), Math.max(...tops)].map((y) => shown.lines.findLastIndex(({ top }) => top <= y))
    })
    expect(linesOfRanges).toEqual(ends.map((_, line) => [line, line]))
  })

  it('keeps its lines when a page ends in the middle of it', () => {
    const ends = read(paragraph(tag, pieces), lineEnds)
    const cut = ends[2]!
    const text = (pieces[1] as { text: string }).text
    const rest = read(paragraph(tag, [{ text: text.slice(cut - 1) }]), lineEnds)
    expect(rest.map((end) => end + cut)).toEqual(ends.slice(3))
  })

  it('finds the place under a finger', () => {
    const text = show(paragraph(tag, pieces))
    for (const offset of [2, 40, 90]) {
      const { left, top, bottom } = text.caret(offset)
      // Marks above and below a letter share its place.
      expect(text.caret(text.offsetAt(left, (top + bottom) / 2)).left).toBeCloseTo(left, 1)
    }
    const { left, width, baseline } = text.lines[1]!
    const lineEnd = text.offsetAt(tag === 'ar' ? left : left + width, baseline)
    expect(text.content.slice(lineEnd, text.lineEnd(1))).toMatch(/^ ?$/)
  })
})

describe('lines with something that stands out', () => {
  const large: TextStyle = { fontSize: 30 }
  const raised: TextStyle = { fontSize: 11, lineHeight: 1, baselineShift: 12 }
  it.each<[string, readonly TextPiece[]]>([
    ['larger words', [{ text: samples.en.slice(0, 60) }, { text: 'lamp light', style: large }, { text: samples.en }]],
    ['raised words', [{ text: samples.en }, { text: 'raised', style: raised }, { text: samples.en }]],
    ['a tall box', [{ text: samples.en }, { width: 40, height: 50, align: 'middle' }, { text: samples.en }]],
    [
      'a box on the baseline',
      [{ text: 'a' }, { width: 9, height: 50, baseline: 40, align: 'baseline' }, { text: 'b\nc' }],
    ],
    ['a box after the last word', [{ text: samples.en.slice(0, 44) }, { width: 280, height: 60, align: 'middle' }]],
  ])('are as high together as the paragraph: %s', (_, pieces) => {
    const shown = show(paragraph('en', pieces))
    expect(shown.height).toBeCloseTo(shown.element.getBoundingClientRect().height, 1)
    expect(new Set(shown.lines.map(({ height }) => height)).size).toBeGreaterThan(1)
  })
})

it('makes a line taller for large words of which it holds only the space before them', () => {
  const pieces = [
    { text: samples.en.slice(0, 44) },
    { text: ' lamp light', style: { fontSize: 40 } },
    { text: ' burned' },
  ]
  for (let width = 160; width < 360; width += 8) {
    const shown = show(paragraph('en', pieces, { width }))
    expect(Math.abs(shown.height - shown.element.getBoundingClientRect().height)).toBeLessThan(0.5)
  }
})

const indent = { width: 17, height: 0, align: 'bottom' } as const
const verse = [
  { text: '一更的灯，照客来，\n二更的灯，照客回。\n' },
  indent,
  { text: '\u2060三更有灯无人点，\n' },
  indent,
  { text: '\u2060摇到天明摇不开。' },
]

it.each<[string, string, readonly TextPiece[]]>([
  ['run against their paragraph’s direction', 'en', [{ text: samples.ar.repeat(4) }]],
  ['run against their paragraph’s direction', 'ar', [{ text: samples['zh-Hans'].repeat(4) }]],
  ['begin with marks on letters', 'th', [{ text: samples.th.repeat(4) }]],
  ['begin with an indent', 'zh-Hans', verse],
])('knows where lines end that %s (%s)', (_, tag, pieces) => {
  for (const width of [190, 220, 250, 280, 310]) {
    const text = show(paragraph(tag, pieces, { width }))
    const lineOf = (offset: number) => {
      const [box] = text.boxes(offset, offset + 1)
      return box && text.lines.findLastIndex(({ top }) => top <= (box.top + box.bottom) / 2)
    }
    const lines = Array.from(text.content, (_character, offset) => lineOf(offset))
    const starts = text.lines.slice(1).map((_line, index) => lines.indexOf(index + 1))
    const ends = starts.map((start) => (text.content[start - 1] === '\n' ? start - 1 : start))
    expect(lineEnds(text).slice(0, -1)).toEqual(ends)
  }
})

it('keeps the lines of ideographs that fill them exactly when marks part the text', () => {
  const text = samples['zh-Hans'].replaceAll(/[^\p{L}]/gu, '').slice(0, 80)
  const marked = text
    .match(/.{1,3}/g)!
    .map((part, index) => ({ text: part, style: index % 2 ? { color: 'red' } : null }))
  for (const pieces of [[{ text }], marked]) {
    expect(read(paragraph('zh-Hans', pieces, { width: 320 }), lineEnds)).toEqual([20, 40, 60, 80])
  }
})

it.each<[string, TextPiece]>([
  ['a badge', { width: 30, height: 10, align: 'middle' }],
  ['a call mark', { text: '①', isTied: true }],
])('keeps %s on the line of the word before it', (_, mark) => {
  for (const [text, lastLine] of [
    ['Where the river bends', 'Where the river '.length],
    ['江水每年换一次颜色', '江水每年换一次颜'.length],
  ] as const) {
    const pieces = [{ text }, mark]
    const width = read(paragraph('zh-Hans', pieces, { width: null }), (it) => it.width)
    expect(read(paragraph('zh-Hans', pieces, { width: width - 5 }), lineEnds)).toEqual([lastLine, text.length + 1])
  }
})

it('never leaves a French sign without its word', () => {
  const text = 'Vraiment ? « Oui », dit-il ; « regarde ! » Et voici : une remise de 15 % !'
  for (let width = 100; width < 300; width += 4) {
    const starts = read(paragraph('fr', [{ text }], { width }), lineEnds).map((end) => text.slice(end).trimStart())
    expect(starts.filter((start) => /^[;:!?»%]/.test(start))).toEqual([])
  }
})

it('counts empty lines and says where a line feed ended one', () => {
  const answer = read(paragraph('en', [{ text: 'one\n\ntwo' }]), (text) => [text.lines.length, ...lineEnds(text)])
  expect(answer).toEqual([3, 3, 4, 8])
})

it('breaks at a soft hyphen and shows it, also where a page ends there', () => {
  const text = 'an uncharacter\u00adistically'
  const [end, width] = read(paragraph('en', [{ text }], { width: 140 }), (it) => [it.lineEnd(0), it.lines[0]!.width])
  expect(end).toBe(text.indexOf('\u00ad') + 1)
  const page = show(paragraph('en', [{ text: text.slice(0, end) }], { width: 140 }))
  expect(page.element.textContent).toMatch(/-$/)
  expect(page.lines[0]!.width).toBeCloseTo(width, 0)
})

it('lays text without a width out in one line, and counts no more lines than asked', () => {
  const [free, limited] = [{ width: null }, { maxLines: 2 }].map((changes) =>
    read(paragraph('en', [{ text: samples.en }], changes), ({ lines, width, height }) => ({ lines, width, height })),
  )
  expect(free!.lines).toHaveLength(1)
  expect(free!.width).toBeGreaterThan(1000)
  expect(limited!.lines).toHaveLength(2)
  expect(limited!.height).toBe(2 * free!.height)
})
