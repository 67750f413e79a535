import { almostAll } from './reader-place'

/**
 * Which chapter a share of the whole work falls into, and how far into it. Nothing lies behind the last chapter that can be
 * reached (-1 for none).
 */
export function resolveReaderProgressTarget(chapterCount: number, lastReachable: number, ratio: number) {
  if (chapterCount < 1) return { index: 0, fraction: 0 }
  const last = Math.min(Math.max(lastReachable, 0), chapterCount - 1)
  const chapters = Math.min(Math.max(ratio * chapterCount, 0), last + 1)
  if (chapters >= last + almostAll) return { index: last, fraction: 1 }
  // A boundary between chapters belongs to the later one, also after rounding.
  const index = Math.floor(chapters + 1e-9)
  return { index, fraction: Math.max(chapters - index, 0) }
}
