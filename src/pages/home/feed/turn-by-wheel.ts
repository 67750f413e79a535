/** Turns of a wheel that follow each other more slowly, in milliseconds, are not one movement. */
const wheelRest = 160
/** It takes so many pixels to tell which way two fingers on a trackpad go. */
const slop = 4

interface WheelTurn {
  readonly isVertical: boolean
  readonly onTurn: (step: 1 | -1) => void
}

/** Lets a wheel or a trackpad turn pages that lie below or beside each other, one for each movement. */
export function turnByWheel(element: HTMLElement, { isVertical, onTurn }: WheelTurn): () => void {
  let last = Number.NEGATIVE_INFINITY
  let across = 0
  let down = 0
  /** What began with another page, or with scrolling something on a page, does nothing else while it runs out. */
  let isOver = false
  const turn = (event: WheelEvent) => {
    const target = event.target as Element
    // The card of a note would stay behind over another text.
    if (event.ctrlKey || target.closest('[popover]')) return
    if (event.timeStamp - last > wheelRest) {
      across = down = 0
      isOver = false
    }
    last = event.timeStamp
    if (isOver) return
    across += event.deltaX
    down += event.deltaY
    const [along, aside] = isVertical ? [down, across] : [across, down]
    if (Math.max(Math.abs(along), Math.abs(aside)) < slop) return
    isOver = true
    if (Math.abs(along) <= Math.abs(aside)) return
    if (!isVertical || !canScroll(target, along)) onTurn(along > 0 ? 1 : -1)
  }
  element.addEventListener('wheel', turn, { passive: true })
  return () => element.removeEventListener('wheel', turn)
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
