import { type Json, jsonMap } from '../../core/json'
import { type ModelOf, model, unlessFalse, word } from '../../core/model'

export const ReaderFontFamily = { serif: 'serif', sans: 'sans' } as const
export type ReaderFontFamily = (typeof ReaderFontFamily)[keyof typeof ReaderFontFamily]

export const ReaderPageTurn = { slide: 'slide', scroll: 'scroll' } as const
export type ReaderPageTurn = (typeof ReaderPageTurn)[keyof typeof ReaderPageTurn]

export const ReaderColorTheme = { plain: 'plain', paper: 'paper', sage: 'sage', night: 'night' } as const
export type ReaderColorTheme = (typeof ReaderColorTheme)[keyof typeof ReaderColorTheme]

/** The page's margin on the left and on the right, in pixels. */
export const readerMarginWidths = { narrow: 12, small: 16, medium: 20, wide: 24, large: 32 } as const
export type ReaderMarginScale = keyof typeof readerMarginWidths

/** What the line height of the reading text is multiplied by. */
export const readerLineSpacingFactors = {
  tight: 0.85,
  step090: 0.9,
  step095: 0.95,
  normal: 1,
  step105: 1.05,
  step110: 1.1,
  step115: 1.15,
  loose: 1.2,
  step125: 1.25,
  step130: 1.3,
} as const
export type ReaderLineSpacing = keyof typeof readerLineSpacingFactors

const keys = <Key extends string>(record: Readonly<Record<Key, unknown>>) => Object.keys(record) as Key[]

const clampFontSize = (size: number) => Math.min(Math.max(size, 14), 26)
const clampBackground = (index: number) => Math.min(Math.max(Math.trunc(index), 0), 4)
const numberOr = (value: unknown, fallback: number) => (typeof value === 'number' ? value : fallback)

/** As they are stored; each that can't be read is at its default. */
const Options = model({
  /** 14 to 26. */
  fontSize: ({ font_size }) => clampFontSize(numberOr(font_size, 16)),
  fontFamily: word('font_family', ReaderFontFamily, 'serif'),
  /** A downloaded face that replaces the family's own. */
  downloadedFontKey: ({ downloaded_font_key: key }) => (typeof key === 'string' ? key : null),
  margin: word('margin', keys(readerMarginWidths), 'medium'),
  lineSpacing: word('line_spacing', keys(readerLineSpacingFactors), 'normal'),
  firstLineIndent: unlessFalse('first_line_indent'),
  pageTurn: word('page_turn', ReaderPageTurn, 'slide'),
  colorTheme: word('color_theme', ReaderColorTheme, 'paper'),
  /** 0 to 4: one of the theme's backgrounds. */
  backgroundIndex: ({ background_index }) => clampBackground(numberOr(background_index, 0)),
  showTermMarks: unlessFalse('show_term_marks'),
  pinChapterPage: unlessFalse('pin_chapter_page'),
  showExplainMarks: unlessFalse('show_explain_marks'),
})
/** How the reader wants to read; one value for all books. */
export interface ReaderReadingOptions extends ModelOf<typeof Options> {}

const defaults: ReaderReadingOptions = Options({})

export const ReaderReadingOptions = {
  defaults,

  /** Settings with some of them changed, and what a change takes with it. */
  with(options: ReaderReadingOptions, changes: Partial<ReaderReadingOptions>): ReaderReadingOptions {
    const next = { ...options, ...changes }
    // A family chosen by itself means its own face; a theme begins with its first background.
    if (changes.fontFamily !== undefined && changes.downloadedFontKey === undefined) next.downloadedFontKey = null
    if (next.colorTheme !== options.colorTheme && changes.backgroundIndex === undefined) next.backgroundIndex = 0
    return {
      ...next,
      fontSize: clampFontSize(next.fontSize),
      backgroundIndex: clampBackground(next.backgroundIndex),
    }
  },

  equals: (a: ReaderReadingOptions, b: ReaderReadingOptions): boolean =>
    (Object.keys(defaults) as (keyof ReaderReadingOptions)[]).every((key) => a[key] === b[key]),

  toJson: (options: ReaderReadingOptions): Json => ({
    font_size: options.fontSize,
    font_family: options.fontFamily,
    ...(options.downloadedFontKey === null ? {} : { downloaded_font_key: options.downloadedFontKey }),
    margin: options.margin,
    line_spacing: options.lineSpacing,
    first_line_indent: options.firstLineIndent,
    page_turn: options.pageTurn,
    color_theme: options.colorTheme,
    background_index: options.backgroundIndex,
    pin_chapter_page: options.pinChapterPage,
    show_term_marks: options.showTermMarks,
    show_explain_marks: options.showExplainMarks,
  }),

  fromJson: (json: unknown): ReaderReadingOptions => Options(jsonMap(json)),
}
