import { type Json, jsonMap, jsonWord } from '../../core/json'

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

/** How the reader wants to read; one value for all books. */
export interface ReaderReadingOptions {
  /** 14 to 26. */
  readonly fontSize: number
  readonly fontFamily: ReaderFontFamily
  /** A downloaded face that replaces the family's own. */
  readonly downloadedFontKey: string | null
  readonly margin: ReaderMarginScale
  readonly lineSpacing: ReaderLineSpacing
  readonly firstLineIndent: boolean
  readonly pageTurn: ReaderPageTurn
  readonly colorTheme: ReaderColorTheme
  /** 0 to 4: one of the theme's backgrounds. */
  readonly backgroundIndex: number
  readonly showTermMarks: boolean
  readonly pinChapterPage: boolean
  readonly showExplainMarks: boolean
}

const keys = <T extends string>(record: Readonly<Record<T, unknown>>) =>
  Object.fromEntries(Object.keys(record).map((key) => [key, key])) as Readonly<Record<T, T>>

const clampFontSize = (size: number) => Math.min(Math.max(size, 14), 26)
const clampBackground = (index: number) => Math.min(Math.max(Math.trunc(index), 0), 4)
const numberIn = (map: Json, key: string, fallback: number) =>
  typeof map[key] === 'number' ? (map[key] as number) : fallback

const defaults: ReaderReadingOptions = {
  fontSize: 16,
  fontFamily: 'serif',
  downloadedFontKey: null,
  margin: 'medium',
  lineSpacing: 'normal',
  firstLineIndent: true,
  pageTurn: 'slide',
  colorTheme: 'paper',
  backgroundIndex: 0,
  showTermMarks: true,
  pinChapterPage: true,
  showExplainMarks: true,
}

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

  /** Reads what was stored; each setting that can't be read is at its default. */
  fromJson(json: unknown): ReaderReadingOptions {
    const map = jsonMap(json)
    return {
      fontSize: clampFontSize(numberIn(map, 'font_size', defaults.fontSize)),
      fontFamily: jsonWord(map, 'font_family', ReaderFontFamily, defaults.fontFamily),
      downloadedFontKey: typeof map.downloaded_font_key === 'string' ? map.downloaded_font_key : null,
      margin: jsonWord(map, 'margin', keys(readerMarginWidths), defaults.margin),
      lineSpacing: jsonWord(map, 'line_spacing', keys(readerLineSpacingFactors), defaults.lineSpacing),
      firstLineIndent: map.first_line_indent !== false,
      pageTurn: jsonWord(map, 'page_turn', ReaderPageTurn, defaults.pageTurn),
      colorTheme: jsonWord(map, 'color_theme', ReaderColorTheme, defaults.colorTheme),
      backgroundIndex: clampBackground(numberIn(map, 'background_index', defaults.backgroundIndex)),
      showTermMarks: map.show_term_marks !== false,
      pinChapterPage: map.pin_chapter_page !== false,
      showExplainMarks: map.show_explain_marks !== false,
    }
  },
}
