import { useLayoutEffect, useRef } from 'preact/hooks'
import { reducedMotion } from '../../platform/motion-preference'

/** Brings a tab to the middle of its scrolling row, as far as the row can scroll. */
function reveal(row: HTMLElement, index: number, isMoving: boolean) {
  const tab = row.querySelectorAll('[role=tab]')[index]
  if (!tab) return
  const [around, own] = [row.getBoundingClientRect(), tab.getBoundingClientRect()]
  row.scrollBy({
    left: own.left + own.width / 2 - around.left - around.width / 2,
    behavior: isMoving && !reducedMotion.peek() ? 'smooth' : 'instant',
  })
}

/** For the row that scrolls; it opens with the selected tab in view and follows each change. */
export function useRevealedTab(index: number) {
  const row = useRef<HTMLDivElement>(null)
  const isOpen = useRef(false)
  useLayoutEffect(() => {
    // A row opens at its first tab by itself.
    if (row.current && (isOpen.current || index > 0)) reveal(row.current, index, isOpen.current)
    isOpen.current = true
  }, [index])
  return row
}
