import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import type { TextStyle } from '../../look/text-style'
import type { TextPiece, TextRun } from '../layout/text-paragraph'
import { wordJoiner } from './indent-text'
import { readerSourceDisplayText } from './source-display-text'
import { type ReaderWarichuSurroundings, readerWarichuBox } from './warichu'

/**
 * What stands in a line for a run of a paragraph's text, always as many characters as the run has: its text; the text
 * smaller and raised or lowered; or a note's box, followed by characters that take no room.
 */
export function readerRunPieces(
  text: string,
  spans: readonly ReaderInlineStyleSpan[],
  surroundings: ReaderWarichuSurroundings,
): readonly TextPiece[] {
  const note = spans.findLast(({ kind, value }) => kind === 'warichu' && value !== null)
  if (note) {
    const box = readerWarichuBox(note.value!, surroundings)
    return text.length > 1 ? [box, { text: wordJoiner.repeat(text.length - 1) }] : [box]
  }
  return [readerTextRun(text, spans, surroundings)]
}

/** The same for text without notes in it. */
export function readerTextRun(
  text: string,
  spans: readonly ReaderInlineStyleSpan[],
  { runStyle, paragraphStyle }: Pick<ReaderWarichuSurroundings, 'runStyle' | 'paragraphStyle'>,
): TextRun {
  const script = spans.findLast(({ kind }) => kind === 'sup' || kind === 'sub')
  if (!script) return { text: readerSourceDisplayText(text, spans), style: runStyle }
  return { text, style: scriptStyle(script.kind === 'sup', paragraphStyle.fontSize ?? 16, runStyle) }
}

function scriptStyle(isRaised: boolean, size: number, runStyle: TextStyle | null): TextStyle {
  const { fontFeatures = [], ...style } = runStyle ?? {}
  return {
    ...style,
    fontSize: 0.7 * size,
    lineHeight: 1,
    baselineShift: (isRaised ? 0.3 : -0.18) * size,
    // The face's own small figures would be made small twice.
    fontFeatures: fontFeatures.filter((feature) => feature !== '"sups" 1' && feature !== '"subs" 1'),
  }
}
