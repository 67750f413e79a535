import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import type { ReaderAnnotationOptions } from '../../look/annotation-options'
import type { ReaderReadingOptions } from '../../look/reading-options'
import type { TextAlign, TextDirection, TextStyle } from '../../look/text-style'
import { readerIndentText } from '../typography/indent-text'

/** All that one layout of a chapter depends on, beside the chapter. Lengths are in pixels. */
export interface ReaderTextMetrics {
  readonly width: number
  /** Room for text on a chapter's first page, and on every other one. */
  readonly firstPageHeight: number
  readonly pageHeight: number
  readonly baseStyle: TextStyle
  /** The device's text scale. */
  readonly textScale: number
  readonly textDirection: TextDirection
  readonly textAlign: TextAlign
  readonly annotationOptions: ReaderAnnotationOptions
  readonly readingOptions: ReaderReadingOptions
  /** What must stay free below a chapter's last line for the bar that ends it. */
  readonly chapterEndMinHeight: number
}

/** What the pages of one layout share when they are drawn. */
export interface ReaderTextLayoutSpec {
  readonly width: number
  readonly textScale: number
  readonly style: TextStyle
  readonly textDirection: TextDirection
  readonly textAlign: TextAlign
  /** Stands in front of a paragraph with a first-line indent; empty when the reader wants none. */
  readonly indentPrefix: string
  readonly annotationOptions: ReaderAnnotationOptions
}

// What moves lines. Colours and marks are painted over the same layout.
const styleFields = [
  'fontSize',
  'lineHeight',
  'fontFamily',
  'fontWeight',
  'italic',
  'letterSpacing',
  'fontFeatures',
  'locale',
  'baselineShift',
] satisfies readonly (keyof TextStyle)[]

export const ReaderTextMetrics = {
  /** The metrics for a chapter in a language of its own; the same ones when that changes nothing. */
  forLocale(metrics: ReaderTextMetrics, tag: string | null): ReaderTextMetrics {
    if (!tag?.trim()) return metrics
    const { locale, direction: textDirection, lineHeightClass } = VarnelTypographyLocale.resolveTag(tag)
    // Chinese and Korean pages are set in blocks; Japanese and all that has spaces between words reads better ragged.
    const textAlign = lineHeightClass === 'cjk' && !/^ja\b/.test(locale) ? 'justify' : 'start'
    const isSame =
      textDirection === metrics.textDirection && textAlign === metrics.textAlign && locale === metrics.baseStyle.locale
    return isSame ? metrics : { ...metrics, textDirection, textAlign, baseStyle: { ...metrics.baseStyle, locale } }
  },

  /** Whether there is room to lay anything out. */
  isUsable: (metrics: ReaderTextMetrics): boolean =>
    metrics.width > 0 && metrics.firstPageHeight > 0 && metrics.pageHeight > 0,

  heightForPage: (metrics: ReaderTextMetrics, pageIndex: number): number =>
    pageIndex === 0 ? metrics.firstPageHeight : metrics.pageHeight,

  withChapterEndMinHeight: (metrics: ReaderTextMetrics, chapterEndMinHeight: number): ReaderTextMetrics =>
    chapterEndMinHeight === metrics.chapterEndMinHeight ? metrics : { ...metrics, chapterEndMinHeight },

  layoutSpec: (metrics: ReaderTextMetrics): ReaderTextLayoutSpec => ({
    width: metrics.width,
    textScale: metrics.textScale,
    style: metrics.baseStyle,
    textDirection: metrics.textDirection,
    textAlign: metrics.textAlign,
    indentPrefix: metrics.readingOptions.firstLineIndent ? readerIndentText(2) : '',
    annotationOptions: metrics.annotationOptions,
  }),

  /** The same text for two metrics exactly when they lay out the same pages. */
  key(metrics: ReaderTextMetrics): string {
    const { readingOptions: options, baseStyle } = metrics
    return [
      metrics.width,
      metrics.firstPageHeight,
      metrics.pageHeight,
      JSON.stringify(baseStyle, styleFields),
      metrics.textDirection,
      metrics.textAlign,
      metrics.annotationOptions.mentionDisplay,
      options.fontSize,
      options.fontFamily,
      options.margin,
      options.lineSpacing,
      options.firstLineIndent,
      options.pageTurn,
      metrics.textScale * (baseStyle.fontSize ?? 16),
      metrics.chapterEndMinHeight,
    ].join('|')
  },

  equals: (a: ReaderTextMetrics, b: ReaderTextMetrics): boolean =>
    a === b || ReaderTextMetrics.key(a) === ReaderTextMetrics.key(b),
}
