import { describe, expect, it } from 'vitest'
import { ReaderPalette } from './reader-palette'
import { ReaderReadingOptions as Options } from './reading-options'

const { defaults } = Options

it.each([
  [undefined, {}],
  [[], {}],
  [{ font_size: 40 }, { fontSize: 26 }],
  [{ font_size: '18' }, {}],
  [{ color_theme: 'Night', margin: 'toString' }, {}],
  [
    { color_theme: 'night', background_index: 7 },
    { colorTheme: 'night', backgroundIndex: 4 },
  ],
  [{ background_index: 2.9 }, { backgroundIndex: 2 }],
  [{ pin_chapter_page: false, first_line_indent: null }, { pinChapterPage: false }],
  [{ downloaded_font_key: 12 }, {}],
])('reads %o', (json, expected) => {
  expect(Options.fromJson(json)).toEqual({ ...defaults, ...expected })
})

it('keeps every setting', () => {
  const changed: Options = {
    fontSize: 18.5,
    fontFamily: 'sans',
    downloadedFontKey: 'literata_1',
    margin: 'large',
    lineSpacing: 'step105',
    firstLineIndent: false,
    pageTurn: 'scroll',
    colorTheme: 'sage',
    backgroundIndex: 3,
    showTermMarks: false,
    pinChapterPage: false,
    showExplainMarks: false,
  }
  expect(Options.fromJson(JSON.parse(JSON.stringify(Options.toJson(changed))))).toEqual(changed)
})

describe('a change', () => {
  const chosen: Options = { ...defaults, backgroundIndex: 3, downloadedFontKey: 'literata_1' }

  it.each([
    [{ colorTheme: 'sage' }, { backgroundIndex: 0 }],
    [{ colorTheme: 'paper' }, { backgroundIndex: 3 }],
    [{ backgroundIndex: 9 }, { backgroundIndex: 4 }],
    [{ fontFamily: 'sans' }, { downloadedFontKey: null }],
    [{ fontFamily: 'serif', downloadedFontKey: 'wenkai_2' }, { downloadedFontKey: 'wenkai_2' }],
    [{ fontSize: 30 }, { fontSize: 26, downloadedFontKey: 'literata_1' }],
  ] as const)('of %o takes along %o', (change, expected) => {
    expect(Options.with(chosen, change)).toMatchObject(expected)
  })
})

it('marks terms so that they are seen on every background', () => {
  const mark = (colorTheme: Options['colorTheme'], backgroundIndex: number) =>
    ReaderPalette.properties(ReaderPalette.of({ colorTheme, backgroundIndex }))['--reader-term-mark']
  expect(mark('paper', 0)).toBe('#b85a28')
  expect(mark('sage', 4)).toBe('#8e3f16')
  expect(mark('night', 4)).toBe('#f0a972de')
})
