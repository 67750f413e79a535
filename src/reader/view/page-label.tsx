import { VarnelReaderPageText } from '../../text/groups/reader/page-text'
import { useText } from '../../text/use-text'
import { isReaderScrollPage } from '../engine/body/body-slot'
import type { BookReader } from '../session/book-reader'
import { isLaidOut } from '../session/chapter-layout'
import styles from './reader-page.module.css'

/** Which page of its chapter is in view; none in a scroll, or while nobody knows how many there are. */
export function readerPageLabel({ core, isCovered }: BookReader): string | null {
  const text = useText(VarnelReaderPageText)
  const { slice, page, localIndex = 0 } = core.pages.location.value ?? {}
  const isKnown = slice && page && !isCovered && !isReaderScrollPage(page) && isLaidOut(slice.item, slice.pages)
  return isKnown ? text.chapterPage({ current: localIndex + 1, total: slice.pages.length }) : null
}

/** The same above the text, for who wants to see it all the time. */
export function ReaderPageLabel({ reader }: { readonly reader: BookReader }) {
  const label = readerPageLabel(reader)
  const isWanted = reader.panels.readingOptions.value.pinChapterPage
  return label && isWanted ? (
    <p class={styles.pageLabel} data-key="reader-page-label">
      {label}
    </p>
  ) : null
}
