/** How far a finger pulls beyond an end before it asks for what lies there, in pixels. */
const pullLength = 64
/** Turns of a wheel that follow each other more slowly, in milliseconds, are not one movement. */
const wheelRest = 200

export interface ScrollEnds {
  /** Whether there is nothing more to scroll to: 1 below, -1 above. */
  isAt(end: 1 | -1): boolean
  onPull(end: 1 | -1): void
}

/**
 * Notices when a reader goes on pulling where a chapter ends. The browser scrolls by itself and doesn't tell what was left
 * over: that is the way of the finger without the way of the text. Returns a function that stops it.
 */
export function listenToEndPulls(scroller: HTMLElement, ends: ScrollEnds): () => void {
  const listeners = new AbortController()
  const options = { passive: true, signal: listeners.signal }
  let finger: number | null = null
  let origin = 0
  /** What was left over when the text moved last. */
  let used = 0
  let hasAsked = false

  const sideOf = (pixels: number) => (pixels < 0 ? -1 : 1)
  const pull = (pixels: number) => {
    if (hasAsked || Math.abs(pixels) < pullLength) return
    hasAsked = true
    ends.onPull(sideOf(pixels))
  }

  const follow = (event: TouchEvent) => {
    const touch = [...event.changedTouches].find(({ identifier }) => identifier === finger)
    if (!touch) return
    const leftOver = origin - touch.clientY - scroller.scrollTop
    if (!ends.isAt(sideOf(leftOver - used))) used = leftOver
    else pull(leftOver - used)
  }
  scroller.addEventListener(
    'touchstart',
    ({ touches }) => {
      finger = touches.length === 1 ? touches[0]!.identifier : null
      origin = touches[0]!.clientY + scroller.scrollTop
      used = 0
      hasAsked = false
    },
    options,
  )
  scroller.addEventListener('touchmove', follow, options)
  scroller.addEventListener('touchend', follow, options)

  let lastTurn = Number.NEGATIVE_INFINITY
  let turned = 0
  scroller.addEventListener(
    'wheel',
    ({ deltaY, timeStamp }) => {
      const isNew = timeStamp - lastTurn > wheelRest
      lastTurn = timeStamp
      if (isNew) {
        turned = 0
        // A wheel that still runs out when the end is reached asks for nothing.
        hasAsked = !ends.isAt(sideOf(deltaY))
      }
      turned += deltaY
      pull(turned)
    },
    options,
  )
  return () => listeners.abort()
}
