import { VarnelSemantics } from '../../../ui/theme/semantics'
import type { BrowserText } from '../layout/browser-text'
import type { ReaderTextSlice } from '../values/text-page'

/** Tells screen readers what the look of some words tells the eye: that they are stressed, or explained when tapped. */
export function nameRuns(text: BrowserText, { inlineStyles }: ReaderTextSlice) {
  const told = inlineStyles.filter(({ kind, value }) => kind === 'emphasis' || (kind === 'abbreviation' && value))
  if (told.length === 0) return
  for (const run of text.element.children) {
    const start = run.firstChild && text.offsetOf(run.firstChild, 0)
    const span = told.find(({ startOffset }) => startOffset === start)
    if (!span) continue
    run.role = span.kind === 'emphasis' ? 'emphasis' : 'button'
    if (span.value) run.ariaLabel = VarnelSemantics.pair(run.textContent, span.value)
  }
}
