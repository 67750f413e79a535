import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import { ReaderBody, type ReaderBodyProps } from '../../engine/body/reader-body'
import type { BookReader } from '../../session/book-reader'

/** What belongs to the words of one kind of book. The same functions each time: see `ReaderBodyProps`. */
export type BookTextLookups = Omit<ReaderBodyProps, keyof ReturnType<typeof bodyOf>>

interface BookTextProps {
  readonly reader: BookReader
  readonly lookups: BookTextLookups
}

/** The text of any book, page by page or as a scroll. */
export const BookText = ({ reader, lookups }: BookTextProps) => <ReaderBody {...lookups} {...bodyOf(reader)} />

function bodyOf({ core, panels, turns }: BookReader) {
  const { pages } = core
  const chapter = core.chapter.value
  return {
    pager: pages.pager,
    selection: pages.selection,
    pageCount: pages.count.value,
    pageAt: pages.pageAt,
    readingOptions: panels.readingOptions.value,
    annotationOptions: panels.annotationOptions.value,
    readingDirection: chapter && VarnelTypographyLocale.directionOfTag(chapter.locale),
    downloadedFamily: pages.layout.downloadedFamily.value,
    scrollJump: pages.scrollJump.value,
    onMetrics: pages.updateMetrics,
    onPageChanged: turns.changePage,
    onPreviousPage: turns.previous,
    onNextPage: turns.next,
    onToggleChrome: panels.toggleChrome,
    onScrollAnchor: pages.scrollTo,
  }
}
