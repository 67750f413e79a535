import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import { readerNumericScript } from './numeric-script'

/**
 * The characters that a run is drawn with. They are always as many as in the source, so that offsets hold: where a
 * change of case would add one (ß becomes SS), the run stays as it is.
 */
export function readerSourceDisplayText(text: string, spans: readonly ReaderInlineStyleSpan[]): string {
  const display = displayText(text, spans)
  return display.length === text.length ? display : text
}

function displayText(text: string, spans: readonly ReaderInlineStyleSpan[]): string {
  const has = (kind: string) => spans.some((span) => span.kind === kind)
  const letterCase = spans.findLast(({ kind, value }) => kind === 'caps' && (value === 'upper' || value === 'lower'))
  if (letterCase) return letterCase.value === 'upper' ? text.toUpperCase() : text.toLowerCase()
  if (has('no_break')) return text.replaceAll(' ', '\u00a0').replaceAll('-', '\u2011')
  if (has('sup')) return readerNumericScript(text, 'sup')
  return has('sub') ? readerNumericScript(text, 'sub') : text
}
