const edgeWidth = 20
const slop = 8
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
  let start: { x: number; y: number; id: number } | null = null
  let pulling = false
  let last = { distance: 0, time: 0, speed: 0 }

  const direction = () => (getComputedStyle(page).direction === 'rtl' ? -1 : 1)
  const distanceFromEdge = (x: number) => (direction() === 1 ? x : window.innerWidth - x)

  const onStart = (event: TouchEvent) => {
    const touch = event.touches[0]
    if (event.touches.length !== 1 || !touch || distanceFromEdge(touch.clientX) > edgeWidth || !swipe.mayStart()) return
    start = { x: touch.clientX, y: touch.clientY, id: touch.identifier }
    last = { distance: 0, time: event.timeStamp, speed: 0 }
  }

  const onMove = (event: TouchEvent) => {
    const touch = [...event.touches].find((each) => each.identifier === start?.id)
    if (!start || !touch) return
    const across = (touch.clientX - start.x) * direction()
    if (!pulling) {
      if (Math.abs(touch.clientY - start.y) > slop) start = null
      if (!start || across < slop) return
      pulling = true
    }
    event.preventDefault()
    const distance = Math.min(1, Math.max(0, across / page.clientWidth))
    const elapsed = Math.max(1, event.timeStamp - last.time)
    last = { distance, time: event.timeStamp, speed: ((distance - last.distance) / elapsed) * 1000 }
    swipe.move(distance)
  }

  const onEnd = (event: TouchEvent) => {
    if (pulling) {
      const rested = event.timeStamp - last.time > 100
      const speed = rested ? 0 : last.speed
      const flicked = Math.abs(speed) >= flickSpeed
      swipe.end(event.type === 'touchend' && (flicked ? speed > 0 : last.distance > 0.5))
    }
    start = null
    pulling = false
  }

  page.addEventListener('touchstart', onStart, { passive: true })
  page.addEventListener('touchmove', onMove, { passive: false })
  page.addEventListener('touchend', onEnd)
  page.addEventListener('touchcancel', onEnd)
  return () => {
    page.removeEventListener('touchstart', onStart)
    page.removeEventListener('touchmove', onMove)
    page.removeEventListener('touchend', onEnd)
    page.removeEventListener('touchcancel', onEnd)
  }
}
