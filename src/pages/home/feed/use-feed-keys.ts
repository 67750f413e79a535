import type { RefObject } from 'preact'
import { useLayoutEffect } from 'preact/hooks'
import type { ReaderPager } from '../../../reader/engine/body/reader-pager'

/** Turns of a wheel that follow each other more slowly, in milliseconds, are not one movement. */
const wheelRest = 160
const steps: Readonly<Record<string, 1 | -1>> = { ArrowDown: 1, PageDown: 1, ArrowUp: -1, PageUp: -1 }

/** Lets a wheel and the keys up and down bring the next card, one for each movement. */
export function useFeedKeys(root: RefObject<HTMLElement | null>, pager: ReaderPager, count: () => number) {
  useLayoutEffect(() => {
    const listeners = new AbortController()
    const { signal } = listeners
    const go = (step: number) => {
      const index = pager.index.peek() + step
      if (index >= 0 && index < count()) void pager.turnTo(index)
    }

    let lastTurn = Number.NEGATIVE_INFINITY
    const wheel = (event: WheelEvent) => {
      const { deltaX, deltaY, timeStamp, ctrlKey } = event
      const target = event.target as Element
      // The card of a note would stay behind over another text.
      const isTaken = target.closest('[popover]') || canScroll(target, deltaY)
      if (ctrlKey || Math.abs(deltaX) > Math.abs(deltaY) || isTaken) return
      const isNew = timeStamp - lastTurn > wheelRest
      lastTurn = timeStamp
      if (isNew) go(Math.sign(deltaY))
    }
    root.current!.addEventListener('wheel', wheel, { passive: true, signal })

    // Before the text hears of them, for which they would be its next page.
    const press = (event: KeyboardEvent) => {
      const step = steps[event.key]
      const target = event.target as Element
      const isElsewhere =
        root.current!.closest('[inert]') || !(target.contains(root.current) || root.current!.contains(target))
      const isTaken = target.closest('input, textarea, [popover]')
      if (!step || isElsewhere || isTaken || event.ctrlKey || event.altKey || event.metaKey) return
      event.preventDefault()
      event.stopPropagation()
      go(step)
    }
    document.addEventListener('keydown', press, { capture: true, signal })
    return () => listeners.abort()
  }, [pager, count])
}

/** Whether something under the mouse scrolls on by itself. */
function canScroll(target: Element, distance: number): boolean {
  for (let element: Element | null = target; element; element = element.parentElement) {
    const { scrollTop, scrollHeight, clientHeight } = element
    if (scrollHeight <= clientHeight || !/auto|scroll/.test(getComputedStyle(element).overflowY)) continue
    if (distance > 0 ? scrollTop + clientHeight < scrollHeight - 1 : scrollTop > 0) return true
  }
  return false
}
