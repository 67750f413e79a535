const waiting = new Set<() => void>()
let isPlanned = false

/**
 * Does something that nobody waits for, such as drawing a page that may come into view later. Only one such piece is done in
 * a frame, and none in the frame in which it is asked for, which has its own work: the finger must never feel them.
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
  requestAnimationFrame(() => requestAnimationFrame(doNext))
}

function doNext() {
  isPlanned = false
  const [piece] = waiting
  if (!piece) return
  waiting.delete(piece)
  if (waiting.size > 0) plan()
  piece()
}
