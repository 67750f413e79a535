import type { RefObject } from 'preact'
import { useEffect, useLayoutEffect, useState } from 'preact/hooks'
import { textScale } from '../../../platform/screen'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import type { ReaderAnnotationOptions } from '../../look/annotation-options'
import { type ReaderReadingOptions, readerMarginWidths } from '../../look/reading-options'
import { readerTextStyle } from '../../look/reading-text-style'
import { measureReaderChapterEndBarHeight } from '../page/chapter-heading-height'
import type { ReaderTextMetrics } from '../values/text-metrics'

/** Longer lines, in letters as wide as they are high, lose the eye on its way back. */
const longestLine = 38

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

/** Tells after each drawing what chapters are to be laid out for in an element: most often the same as before. */
export function useReaderBodyMetrics(
  body: RefObject<HTMLElement | null>,
  look: ReaderBodyLook,
  report: (metrics: ReaderTextMetrics) => void,
) {
  const [size, setSize] = useState<DOMRectReadOnly | null>(null)
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => setSize(entry!.contentRect))
    observer.observe(body.current!)
    return () => observer.disconnect()
  }, [])
  const metrics = size && metricsFor(size, look)
  useEffect(() => {
    if (metrics) report(metrics)
  })
}

/** Reads signals, so that a change of the device's text size or language draws the body again. */
function metricsFor({ width, height }: DOMRectReadOnly, look: ReaderBodyLook): ReaderTextMetrics {
  const { readingOptions, annotationOptions, readingLocale = null, downloadedFamily = null } = look
  const pageHeight = Math.round(height - 2 * readerTextVerticalPadding)
  return {
    width: Math.min(
      width - 2 * readerMarginWidths[readingOptions.margin],
      longestLine * readingOptions.fontSize * textScale.value,
    ),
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
