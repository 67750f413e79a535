import type { ComponentChildren } from 'preact'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { useText } from '../../../text/use-text'
import type { ReaderTextPage } from '../values/text-page'
import styles from './paged-slot.module.css'
import type { ReaderBodyProps } from './reader-body'

interface ReaderPagedSlotProps {
  readonly page: ReaderTextPage
  readonly index: number
  readonly body: Pick<ReaderBodyProps, 'pageAt' | 'onPreviousPage' | 'onNextPage'>
  readonly children: ComponentChildren
}

/** A page as tall as the screen. */
export function ReaderPagedSlot({ page, index, body, children }: ReaderPagedSlotProps) {
  const { pageAt, onPreviousPage, onNextPage } = body
  return (
    <div class={styles.page}>
      <div class={styles.text} style={{ width: `${page.layoutSpec.width}px` }}>
        <Step to={readerPageNumber(pageAt, index - 1)} onGo={onPreviousPage} />
        {children}
        <Step to={readerPageNumber(pageAt, index + 1)} onGo={onNextPage} />
      </div>
    </div>
  )
}

function Step({ to, onGo }: { readonly to: ReaderPageNumber | null; readonly onGo: () => void }) {
  const text = useText(VarnelReaderPageText)
  return (
    to && (
      <button type="button" class={styles.step} tabIndex={-1} onClick={onGo}>
        {text.chapterPage(to)}
      </button>
    )
  )
}

/** A page's place in its chapter, counted from 1. */
interface ReaderPageNumber {
  readonly current: number
  readonly total: number
}

export function readerPageNumber(
  pageAt: (index: number) => ReaderTextPage | null,
  index: number,
): ReaderPageNumber | null {
  const page = pageAt(index)
  if (!page) return null
  let total = page.index + 1
  while (pageAt(index - page.index + total)?.chapterId === page.chapterId) total++
  return { current: page.index + 1, total }
}
