import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import styles from './note-scroll.module.css'

/** Scrolls what doesn't fit. The thumb always shows then: phones hide theirs, and the text would seem to end there. */
export function NoteScroll({ children }: { readonly children: ComponentChildren }) {
  const scroller = useRef<HTMLDivElement>(null)
  const thumb = useRef<HTMLSpanElement>(null)

  const place = () => {
    const { clientHeight, scrollHeight, scrollTop } = scroller.current!
    const { style } = thumb.current!
    style.display = scrollHeight > clientHeight + 1 ? 'block' : 'none'
    style.insetBlockStart = `${(scrollTop / scrollHeight) * 100}%`
    style.height = `${(clientHeight / scrollHeight) * 100}%`
  }

  useLayoutEffect(() => {
    const observer = new ResizeObserver(place)
    observer.observe(scroller.current!)
    observer.observe(scroller.current!.firstElementChild!)
    return () => observer.disconnect()
  }, [])

  return (
    <>
      <div ref={scroller} class={styles.scroller} onScroll={place}>
        {children}
      </div>
      <span class={styles.track}>
        <span ref={thumb} class={styles.thumb} />
      </span>
    </>
  )
}
