import { isBackSwipe } from '../../../navigation/back-swipe'
import { followFinger } from '../../../platform/finger-drag'
import type { ReaderPager } from './reader-pager'

/** How far a finger pulls beyond the first or last page before it asks for what lies there, in pixels. */
const pullLength = 56

export interface PageDrag {
  /** 1 where the next page lies to the right, -1 where it lies to the left. */
  readonly side: 1 | -1
  /** Once for each drag. */
  onPullBefore(): void
  onPullBehind(): void
}

/** Lets a finger turn the pages inside an element. Returns a function that stops it. */
export function dragPages(element: HTMLElement, pager: ReaderPager, drag: PageDrag): () => void {
  let last = 0
  let before = 0
  let behind = 0
  let hasAsked = false

  return followFinger(element, {
    takes(start) {
      if (Math.abs(start.across) <= Math.abs(start.down)) return false
      // The way back to the page below runs as the interface does, not as the book.
      if (isBackSwipe(document.documentElement, start)) return false
      if (scrollsAcross(start.target, element, -start.across)) return false
      last = before = behind = 0
      hasAsked = false
      return pager.grab()
    },
    move(across) {
      const pixels = (last - across) * drag.side
      last = across
      const beyond = pager.drag(pixels / element.clientWidth) * element.clientWidth
      before += Math.max(-beyond, 0)
      behind += Math.max(beyond, 0)
      if (hasAsked || Math.max(before, behind) < pullLength) return
      hasAsked = true
      if (before >= pullLength) drag.onPullBefore()
      else drag.onPullBehind()
    },
    end: (speedAcross) => pager.release((-speedAcross * drag.side) / element.clientWidth),
    cancel: () => pager.release(0),
  })
}

/** Whether something between the finger and the pages, such as a wide table, has more to show on the side it is pulled to. */
function scrollsAcross(target: Element, pages: Element, distance: number): boolean {
  for (let element: Element | null = target; element && element !== pages; element = element.parentElement) {
    const { scrollLeft, scrollWidth, clientWidth } = element
    if (scrollWidth <= clientWidth || !/auto|scroll/.test(getComputedStyle(element).overflowX)) continue
    // Counted from the left in any writing: where it starts at the right, it is negative.
    const isMirrored = getComputedStyle(element).direction === 'rtl'
    const fromLeft = isMirrored ? scrollWidth - clientWidth + scrollLeft : scrollLeft
    const room = distance > 0 ? scrollWidth - clientWidth - fromLeft : fromLeft
    if (room > 1) return true
  }
  return false
}
