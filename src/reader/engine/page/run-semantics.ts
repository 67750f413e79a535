import type { BrowserText } from '../layout/browser-text'
import type { ReaderTextSlice } from '../values/text-page'

/** Tells screen readers what the look of some words tells the eye: that they are stressed. */
export function nameRuns(text: BrowserText, { inlineStyles }: ReaderTextSlice) {
  const stressed = inlineStyles.filter(({ kind }) => kind === 'emphasis')
  if (stressed.length === 0) return
  for (const run of text.element.children) {
    const start = run.firstChild && text.offsetOf(run.firstChild, 0)
    if (stressed.some(({ startOffset }) => startOffset === start)) run.role = 'emphasis'
  }
}
