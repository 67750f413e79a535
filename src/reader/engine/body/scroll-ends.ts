import type { RefObject } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { listenToEndPulls } from './end-pulls'
import { type ReaderPageTurns, readerKeyStep } from './page-keys'

/** Whether an element shows its first (-1) or last (1) pixels. */
export const isScrolledTo = (end: 1 | -1, { scrollTop, scrollHeight, clientHeight }: Element): boolean =>
  (end < 0 ? scrollTop : scrollHeight - clientHeight - scrollTop) <= 1

/** Whoever pulls on where a scroll ends asks for what lies beyond. Returns a listener for keys. */
export function useScrollEnds(
  scroller: RefObject<HTMLElement | null>,
  isAt: (end: 1 | -1) => boolean,
  turns: ReaderPageTurns,
): (event: KeyboardEvent) => void {
  const latest = useRef({ isAt, turns })
  latest.current = { isAt, turns }
  const goBeyond = (end: 1 | -1) => {
    const { onNextPage, onPreviousPage } = latest.current.turns
    if (end > 0) onNextPage()
    else onPreviousPage()
  }
  useLayoutEffect(
    () => listenToEndPulls(scroller.current!, { isAt: (end) => latest.current.isAt(end), onPull: goBeyond }),
    [],
  )
  return (event) => {
    // Held down, a key stops at the end.
    const step = event.repeat ? 0 : readerKeyStep(event, null)
    if (step !== 0 && isAt(step)) goBeyond(step)
  }
}
