const waiting = new Set<() => void>()
let isPlanned = false
let claimedUntil = 0

/** Leaves the frames of so many milliseconds to something that moves. */
export function claimFrames(milliseconds: number) {
  claimedUntil = Math.max(claimedUntil, performance.now() + milliseconds)
}

/**
 * Does something that nobody waits for, such as drawing a page that may come into view later. Only one such piece is done in
 * a frame, and none in the frame in which it is asked for, which has its own work, or while something moves: the finger must
 * never feel them.
 * Returns a function that calls it off.
 */
export function inSpareFrame(piece: () => void): () => void {
  waiting.add(piece)
  plan()
  return () => void waiting.delete(piece)
}

function plan() {
  if (isPlanned) return
  isPlanned = true
  void afterFrame().then(doNext)
}

function doNext() {
  isPlanned = false
  const [piece] = waiting
  if (!piece) return
  plan()
  if (performance.now() < claimedUntil) return
  waiting.delete(piece)
  piece()
}

/** A hidden page draws no frames, but what it shows is still wanted when it comes back. */
export const nextFrame = () =>
  new Promise<unknown>((resolve) => (document.hidden ? setTimeout(resolve) : requestAnimationFrame(resolve)))

/** Once the next frame is drawn: what is built then leaves the one after it only the showing. */
const afterFrame = () => nextFrame().then(() => new Promise((resolve) => setTimeout(resolve)))
