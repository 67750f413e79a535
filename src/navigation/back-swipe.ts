import { type DragStart, followFinger } from '../platform/finger-drag'

const edgeWidth = 20
/** Page widths a second that count as a flick. */
const flickSpeed = 1

export interface BackSwipe {
  /** Whether a swipe may begin now. */
  mayStart(): boolean
  /** How far the page has been pulled away, 0 to 1. */
  move(distance: number): void
  end(away: boolean): void
}

const directionOf = (page: Element) => (getComputedStyle(page).direction === 'rtl' ? -1 : 1)

/** Whether a finger starts at the page's leading edge and pulls it aside: whatever else follows fingers leaves it alone. */
export function isBackSwipe(page: Element, { x, across, down }: DragStart): boolean {
  const direction = directionOf(page)
  const fromEdge = direction === 1 ? x : window.innerWidth - x
  return fromEdge <= edgeWidth && across * direction > Math.abs(down)
}

/** Returns a function that stops listening. */
export function listenToBackSwipes(page: HTMLElement, swipe: BackSwipe): () => void {
  let distance = 0
  const direction = () => directionOf(page)

  return followFinger(page, {
    takes: (start) => isBackSwipe(page, start) && swipe.mayStart(),
    move(across) {
      distance = Math.min(1, Math.max(0, (across * direction()) / page.clientWidth))
      swipe.move(distance)
    },
    end(speedAcross) {
      const speed = (speedAcross * direction()) / page.clientWidth
      swipe.end(Math.abs(speed) >= flickSpeed ? speed > 0 : distance > 0.5)
    },
    cancel: () => swipe.end(false),
  })
}
