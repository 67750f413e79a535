import type { ReaderShownText } from './shown-text'
import type { ReaderSliceMark } from './slice-marks'

const waiting = new Map<ReaderShownText, readonly ReaderSliceMark[]>()

/**
 * Paints marks on a text before the next frame. The texts of a page wait for each other: all are read before the first
 * one is changed, or the browser would lay the page out once for each.
 */
export function paintMarks(text: ReaderShownText, marks: readonly ReaderSliceMark[]) {
  if (waiting.size === 0) queueMicrotask(paintWaiting)
  waiting.set(text, marks)
}

function paintWaiting() {
  const texts = [...waiting].filter(([text]) => text.host.isConnected)
  waiting.clear()
  for (const paint of texts.map(([text, marks]) => text.prepare(marks))) paint?.()
}
