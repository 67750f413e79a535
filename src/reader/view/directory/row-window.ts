import type { RefObject } from 'preact'
import { useEffect, useLayoutEffect, useState } from 'preact/hooks'
import { inSpareFrame } from '../../../platform/spare-frames'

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
  // Those on either side can wait until the list has shown.
  const [hasTime, setHasTime] = useState(false)
  useEffect(() => inSpareFrame(() => setHasTime(true)), [])

  useLayoutEffect(() => {
    const list = scroller.current!
    const follow = () => setTop(wholeSteps(Math.max(list.scrollTop, 0) / rowHeight))
    list.addEventListener('scroll', follow, { passive: true })
    // It tells the first height too, before the list is seen: to ask for it here would have everything laid out at once.
    const observer = new ResizeObserver(() => setInView(list.clientHeight / rowHeight))
    observer.observe(list)
    return () => {
      list.removeEventListener('scroll', follow)
      observer.disconnect()
    }
  }, [rowHeight])

  const screen = Math.ceil(inView)
  const margin = hasTime ? screen : 0
  return { start: Math.max(0, top - margin), end: top + Math.max(step + screen, 12) + margin, inView }
}

/** Rows come and go by the four: so most moments of a scroll change nothing, and none has much to build. */
const step = 4
const wholeSteps = (row: number) => Math.floor(row / step) * step
