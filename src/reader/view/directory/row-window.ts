import type { RefObject } from 'preact'
import { useLayoutEffect, useState } from 'preact/hooks'

interface RowWindow {
  readonly start: number
  readonly end: number
  /** How many rows fit into the view; 0 before it is measured. */
  readonly inView: number
}

/**
 * Which rows of a long list have to exist: those in view and a screen's worth on either side. All rows are equally high,
 * so a list of thousands costs no more than one of fifty.
 */
export function useRowWindow(scroller: RefObject<HTMLElement | null>, rowHeight: number, firstRow: number): RowWindow {
  const [top, setTop] = useState(firstRow)
  const [inView, setInView] = useState(0)

  useLayoutEffect(() => {
    const list = scroller.current!
    const follow = () => setTop(Math.floor(Math.max(list.scrollTop, 0) / rowHeight))
    const measure = () => setInView(list.clientHeight / rowHeight)
    measure()
    list.addEventListener('scroll', follow, { passive: true })
    const observer = new ResizeObserver(measure)
    observer.observe(list)
    return () => {
      list.removeEventListener('scroll', follow)
      observer.disconnect()
    }
  }, [rowHeight])

  // Rows come and go by the eight, so that most steps of a scroll change nothing.
  const margin = Math.max(Math.ceil(inView), 12)
  const start = Math.max(0, Math.floor((top - margin) / 8) * 8)
  return { start, end: Math.ceil((top + inView + margin) / 8) * 8, inView }
}
