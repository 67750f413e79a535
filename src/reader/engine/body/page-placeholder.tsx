import { useRef } from 'preact/hooks'
import { readerMarginWidths } from '../../look/reading-options'
import { readerTextVerticalPadding } from './body-metrics'
import { ReaderPageSkeleton } from './page-skeleton'
import type { ReaderBodyProps } from './reader-body'
import { isScrolledTo, useScrollEnds } from './scroll-ends'
import styles from './scroll-slot.module.css'

interface PlaceholderProps {
  readonly body: Pick<ReaderBodyProps, 'readingOptions' | 'onPreviousPage' | 'onNextPage'>
}

/** Stands in the place of a page that isn't laid out yet, with the same room around it. */
export function ReaderPagePlaceholder({ body }: PlaceholderProps) {
  const padding = `${readerTextVerticalPadding}px ${readerMarginWidths[body.readingOptions.margin]}px`
  return (
    <div style={{ padding }}>
      <ReaderPageSkeleton />
    </div>
  )
}

/** The same for a chapter that will be a scroll: nobody has to wait for it to go on to the next one. */
export function ReaderScrollPlaceholder({ body }: PlaceholderProps) {
  const scroller = useRef<HTMLDivElement>(null)
  const pressKey = useScrollEnds(scroller, (end) => isScrolledTo(end, scroller.current!), body)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keys scroll it, as they do everywhere.
    <div ref={scroller} class={styles.scroller} onKeyDown={pressKey}>
      <ReaderPagePlaceholder body={body} />
    </div>
  )
}
