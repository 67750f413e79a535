import { useRef } from 'preact/hooks'
import { type PlaceholderProps, ReaderPagePlaceholder } from './page-placeholder'
import { isScrolledTo, useScrollEnds } from './scroll-ends'
import styles from './scroll-slot.module.css'

/** Stands in the place of a chapter that will be a scroll: nobody has to wait for it to go on to the next one. */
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
