import type { ReaderShownText } from './shown-text'
import type { ReaderSliceMark } from './slice-marks'
import type { TappableKinds } from './tapped-mark'

const waiting = new Map<ReaderShownText, () => (() => void) | null>()

/**
 * Paints marks on a text before the next frame. The texts of a page wait for each other: all are read before the first
 * one is changed, or the browser would lay the page out once for each.
 */
export function paintMarks(text: ReaderShownText, marks: readonly ReaderSliceMark[], kinds: TappableKinds) {
  if (waiting.size === 0) queueMicrotask(paintWaiting)
  waiting.set(text, () => text.prepare(marks, kinds))
}

function paintWaiting() {
  const texts = [...waiting].filter(([text]) => text.host.isConnected)
  waiting.clear()
  for (const paint of texts.map(([, prepare]) => prepare())) paint?.()
}
