import { textScale } from '../../../platform/screen'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import type { ReaderAnnotationOptions } from '../../look/annotation-options'
import { type ReaderReadingOptions, readerMarginWidths } from '../../look/reading-options'
import { readerTextStyle } from '../../look/reading-text-style'
import { measureReaderChapterEndBarHeight } from '../pagination/chapter-heading-height'
import type { ReaderTextMetrics } from '../values/text-metrics'

/** What stays free above and below the text of each page. */
export const readerTextVerticalPadding = 24

export interface ReaderBodyLook {
  readonly readingOptions: ReaderReadingOptions
  readonly annotationOptions: ReaderAnnotationOptions
  /** Language of the text, where it is known to be one. */
  readonly readingLocale?: string | null
  /** The face that the reader fetched and chose. */
  readonly downloadedFamily?: string | null
  /** Below a chapter's last line there will be a bar. */
  readonly reservesChapterEndBar: boolean
}

export interface BodySize {
  readonly width: number
  readonly height: number
}

/** What chapters are to be laid out for. Reads signals: what depends on it is drawn again when the device changes. */
export function readerBodyMetrics({ width, height }: BodySize, look: ReaderBodyLook): ReaderTextMetrics {
  const { readingOptions, annotationOptions, readingLocale = null, downloadedFamily = null } = look
  const pageHeight = Math.round(height - 2 * readerTextVerticalPadding)
  return {
    width: width - 2 * readerMarginWidths[readingOptions.margin],
    firstPageHeight: pageHeight,
    pageHeight,
    baseStyle: readerTextStyle(readingOptions, readingLocale, downloadedFamily),
    textScale: textScale.value,
    textDirection: VarnelTypographyState.locale.value.direction,
    textAlign: 'start',
    annotationOptions,
    readingOptions,
    chapterEndMinHeight: look.reservesChapterEndBar ? measureReaderChapterEndBarHeight(textScale.value) : 0,
  }
}
