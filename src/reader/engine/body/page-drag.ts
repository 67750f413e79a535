import { isBackSwipe } from '../../../navigation/back-swipe'
import { followFinger } from '../../../platform/finger-drag'
import type { ReaderPager } from './reader-pager'

/** How far a finger pulls beyond the first or last page before it asks for what lies there, in pixels. */
const pullLength = 56

export interface PageDrag {
  /** 1 where the next page lies to the right or below, -1 where it lies to the left. */
  readonly side: 1 | -1
  readonly isVertical: boolean
  /** Once for each drag. */
  onPullBefore(): void
  onPullBehind(): void
}

/** Lets a finger turn the pages inside an element. Returns a function that stops it. */
export function dragPages(element: HTMLElement, pager: ReaderPager, drag: PageDrag): () => void {
  const { isVertical, side } = drag
  let pageLength = 0
  let last = 0
  let before = 0
  let behind = 0
  let hasAsked = false

  return followFinger(element, {
    takes({ target, across, down, x }) {
      const [along, aside] = isVertical ? [down, across] : [across, down]
      if (Math.abs(along) <= Math.abs(aside)) return false
      // The way back to the page below runs as the interface does, not as the book.
      if (isBackSwipe(document.documentElement, { target, across, down, x })) return false
      // Pulled down at their top, pages are asked for newer ones, by whoever shows them.
      if (isVertical && along > 0 && pager.index.peek() === 0 && !pager.isMoving.peek()) return false
      if (scrollsAlong(target, element, -along, isVertical)) return false
      last = before = behind = 0
      hasAsked = false
      // Read once: while pages move, each look would have the browser lay them out.
      pageLength = isVertical ? element.clientHeight : element.clientWidth
      return pager.grab()
    },
    move(across, down) {
      const along = isVertical ? down : across
      const pixels = (last - along) * side
      last = along
      const beyond = pager.drag(pixels / pageLength) * pageLength
      before += Math.max(-beyond, 0)
      behind += Math.max(beyond, 0)
      if (hasAsked || Math.max(before, behind) < pullLength) return
      hasAsked = true
      if (before >= pullLength) drag.onPullBefore()
      else drag.onPullBehind()
    },
    end: (speedAcross, speedDown) => pager.release((-(isVertical ? speedDown : speedAcross) * side) / pageLength),
    cancel: () => pager.release(0),
  })
}

/** Whether something between the finger and the pages, such as a wide table, has more to show on the side it is pulled to. */
function scrollsAlong(target: Element, pages: Element, distance: number, isVertical: boolean): boolean {
  for (let element: Element | null = target; element && element !== pages; element = element.parentElement) {
    const room = isVertical ? roomBelow(element, distance > 0) : roomBeside(element, distance > 0)
    if (room > 1) return true
  }
  return false
}

/** How far an element scrolls on, or back, in pixels. */
function roomBelow(element: Element, isOnwards: boolean): number {
  const { scrollTop, scrollHeight, clientHeight } = element
  if (scrollHeight <= clientHeight || !/auto|scroll/.test(getComputedStyle(element).overflowY)) return 0
  return isOnwards ? scrollHeight - clientHeight - scrollTop : scrollTop
}

function roomBeside(element: Element, isToTheRight: boolean): number {
  const { scrollLeft, scrollWidth, clientWidth } = element
  if (scrollWidth <= clientWidth || !/auto|scroll/.test(getComputedStyle(element).overflowX)) return 0
  // Counted from the left in any writing: where it starts at the right, it is negative.
  const isMirrored = getComputedStyle(element).direction === 'rtl'
  const fromLeft = isMirrored ? scrollWidth - clientWidth + scrollLeft : scrollLeft
  return isToTheRight ? scrollWidth - clientWidth - fromLeft : fromLeft
}
