import type { TextLayout } from '../layout/text-layout'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderTextPage } from '../values/text-page'
import type { ReaderChapterText } from './chapter-text'
import { ReaderIncrementalChapterPaginator } from './incremental-paginator'
import { readerScrollPage } from './scroll-page'

export const ReaderPaginator = {
  /** All pages of a chapter; one tall page when the reader scrolls. */
  layout: (chapter: ReaderChapterText, metrics: ReaderTextMetrics, layout: TextLayout): readonly ReaderTextPage[] =>
    metrics.readingOptions.pageTurn === 'scroll'
      ? [readerScrollPage(chapter, metrics, layout)]
      : ReaderPaginator.paginate(chapter, metrics, layout),

  /** At most so many pages of a chapter; none when there is no room for any. */
  paginate(
    chapter: ReaderChapterText,
    metrics: ReaderTextMetrics,
    layout: TextLayout,
    maxPages?: number,
  ): readonly ReaderTextPage[] {
    const paginator = new ReaderIncrementalChapterPaginator(chapter, metrics, layout, maxPages)
    paginator.step(Number.POSITIVE_INFINITY)
    return paginator.pages
  },
}
