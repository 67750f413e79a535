import { followFinger } from '../platform/finger-drag'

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

/** A finger that starts at the page's leading edge and pulls it aside. Answers how to stop listening. */
export function listenToBackSwipes(page: HTMLElement, swipe: BackSwipe): () => void {
  let distance = 0
  const direction = () => (getComputedStyle(page).direction === 'rtl' ? -1 : 1)
  const fromEdge = (x: number) => (direction() === 1 ? x : window.innerWidth - x)

  return followFinger(page, {
    takes: ({ x, across, down }) =>
      fromEdge(x) <= edgeWidth && across * direction() > Math.abs(down) && swipe.mayStart(),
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
