const slop = 8
/** Only what a finger did last tells how fast it left, in milliseconds. */
const speedWindow = 100

export interface DragStart {
  readonly target: Element
  /** Where the finger came down, and how far it has gone since, in pixels. */
  readonly x: number
  readonly across: number
  readonly down: number
}

export interface FingerDrag {
  /** Asked once for each finger, as soon as it is clear where it goes; a drag that is not taken scrolls as usual. */
  takes(start: DragStart): boolean
  move(across: number, down: number): void
  /** Speeds in pixels a second. */
  end(speedAcross: number, speedDown: number): void
  /** The device took the finger for something else. */
  cancel(): void
}

const clampToSlop = (distance: number) => Math.min(slop, Math.max(-slop, distance))

interface Point {
  readonly x: number
  readonly y: number
  readonly time: number
}

/** Follows one finger at a time over an element. Returns a function that stops listening. */
export function followFinger(element: HTMLElement, drag: FingerDrag): () => void {
  let finger: number | null = null
  let isTaken = false
  let origin: Point = { x: 0, y: 0, time: 0 }
  let trail: Point[] = []
  let onTarget = new AbortController()

  const find = (touches: TouchList) => [...touches].find((touch) => touch.identifier === finger)
  const pointOf = (touch: Touch, event: TouchEvent): Point => ({
    x: touch.clientX,
    y: touch.clientY,
    time: event.timeStamp,
  })

  const onStart = (event: TouchEvent) => {
    const touch = event.touches[0]
    if (event.touches.length !== 1 || !touch) return
    if (isTaken) drag.cancel()
    finger = touch.identifier
    isTaken = false
    origin = pointOf(touch, event)
    listenToLost(event.target as Element)
  }

  /** What a finger came down on hears of it to the end. Once that is drawn anew, nothing above it does. */
  const listenToLost = (target: Element) => {
    onTarget.abort()
    onTarget = new AbortController()
    const { signal } = onTarget
    const whenLost = (react: (event: TouchEvent) => void) => (event: Event) => {
      if (!element.contains(target)) react(event as TouchEvent)
    }
    target.addEventListener('touchmove', whenLost(onMove), { passive: false, signal })
    for (const end of ['touchend', 'touchcancel']) target.addEventListener(end, whenLost(onEnd), { signal })
  }

  const onMove = (event: TouchEvent) => {
    const touch = find(event.touches)
    if (!touch) return
    const point = pointOf(touch, event)
    if (!isTaken) {
      const across = point.x - origin.x
      const down = point.y - origin.y
      if (Math.max(Math.abs(across), Math.abs(down)) < slop) return
      const isFree = event.cancelable && !event.defaultPrevented
      if (!isFree || !drag.takes({ target: event.target as Element, x: origin.x, across, down })) {
        finger = null
        return
      }
      isTaken = true
      // The distance that it took to tell is not made up for, so that nothing jumps.
      origin = { x: origin.x + clampToSlop(across), y: origin.y + clampToSlop(down), time: origin.time }
      trail = []
    }
    event.preventDefault()
    trail = [...trail.filter((past) => point.time - past.time <= speedWindow), point]
    drag.move(point.x - origin.x, point.y - origin.y)
  }

  const onEnd = (event: TouchEvent) => {
    if (!find(event.changedTouches)) return
    finger = null
    if (!isTaken) return
    isTaken = false
    if (event.type === 'touchcancel') return drag.cancel()
    const recent = trail.filter((past) => event.timeStamp - past.time <= speedWindow)
    const [first, last] = [recent[0], recent.at(-1)]
    const seconds = first && last ? (last.time - first.time) / 1000 : 0
    if (!first || !last || seconds === 0) drag.end(0, 0)
    else drag.end((last.x - first.x) / seconds, (last.y - first.y) / seconds)
  }

  element.addEventListener('touchstart', onStart, { passive: true })
  element.addEventListener('touchmove', onMove, { passive: false })
  element.addEventListener('touchend', onEnd)
  element.addEventListener('touchcancel', onEnd)
  return () => {
    onTarget.abort()
    element.removeEventListener('touchstart', onStart)
    element.removeEventListener('touchmove', onMove)
    element.removeEventListener('touchend', onEnd)
    element.removeEventListener('touchcancel', onEnd)
  }
}
