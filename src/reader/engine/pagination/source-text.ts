/*
 * Builds the text a paragraph is laid out with, and keeps every range that belongs to it in step.
 * The body first gets its prefix of spaces, then white space at the beginning of lines is swapped
 * for indent text, and discretionary breaks go in last. Until that last step offsets count in the
 * prefixed text; then styles, markers and runs are moved together, so that what is returned always
 * counts in the returned text and not in the body.
 */
import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import { readerHyphenateSource } from '../typography/hyphenation'
import { readerIndentText } from '../typography/indent-text'
import { sliceReaderInlineStyles } from '../typography/inline-style-list'
import { readerClampedSourceInset, readerEm } from '../typography/paragraph-space'
import { ReaderDiscretionaryBreaks } from '../values/discretionary-breaks'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderIndentRun } from '../values/text-page'
import { readerRangedLink } from './paragraph-kind'

/** The call mark of a footnote inside the text. */
export interface ReaderMarkerRange {
  readonly start: number
  readonly end: number
}

/** A paragraph as it is laid out: white space that begins a line is a box, soft hyphens are in. */
export interface ReaderSourceText {
  readonly text: string
  readonly breaks: ReaderDiscretionaryBreaks
  readonly styles: readonly ReaderInlineStyleSpan[]
  readonly markers: readonly ReaderMarkerRange[]
  readonly runs: readonly ReaderIndentRun[]
}

/**
 * Needs at least one space to match, so a line without leading white space gets no run. Line
 * separators are left out, as they must stay in the text.
 */
const lineIndent = /(?<=^|\n)[^\S\r\n\u2028\u2029]+/g

/** `markers` count in the text with its prefix, before hyphens come in. */
export function readerSourceText(
  paragraph: ReaderChapterParagraph,
  format: ReaderParagraphFormat | null,
  metrics: ReaderTextMetrics,
  prefixLength: number,
  markers: readonly ReaderMarkerRange[],
): ReaderSourceText {
  const { body, inlineStyles } = paragraph
  // Prefix and white space that the body itself begins with become one run with one width: a
  // prefix of 2 before a body with 1 leading space gives a run from 0 to 3.
  const { text, runs } = indented(' '.repeat(prefixLength) + body, format?.sourceLayout?.firstIndent ?? null, metrics)
  const keepsWords = format?.preservesSpaces || format?.isVerse
  // Hyphenation reads the bare body but is told the prefix length, because the breaks are applied
  // to the prefixed text below.
  const breaks = keepsWords
    ? ReaderDiscretionaryBreaks.none
    : readerHyphenateSource(body, inlineStyles, prefixLength, longestGermanWord(metrics))
  const link = readerRangedLink(format, body)
  const linked: readonly ReaderInlineStyleSpan[] = link
    ? [
        ...inlineStyles,
        {
          startOffset: link.sourceStartOffset!,
          endOffset: link.sourceEndOffset!,
          kind: 'source_link',
          rubyText: null,
          value: null,
        },
      ]
    : inlineStyles
  // The link counts in the body like the other styles, so it has to be in the list before this
  // shift: with a prefix of 2, a span from 0 to 3 becomes 2 to 5.
  const styles = sliceReaderInlineStyles(linked, { start: 0, end: body.length, shift: prefixLength })
  if (breaks.length === 0) return { text, breaks, styles, markers, runs }

  const display = (offset: number) => ReaderDiscretionaryBreaks.displayOffset(breaks, offset)
  const moved = <T extends { start: number; end: number }>(range: T): T => ({
    ...range,
    start: display(range.start),
    end: display(range.end),
  })
  return {
    text: ReaderDiscretionaryBreaks.applyTo(breaks, text),
    breaks,
    styles: styles.map((span) => ({
      ...span,
      startOffset: display(span.startOffset),
      endOffset: display(span.endOffset),
    })),
    markers: markers.map(moved),
    runs: runs.map(moved),
  }
}

/** A word of more letters may have no room in any line. */
const longestGermanWord = ({ baseStyle, textScale, width }: ReaderTextMetrics): number =>
  /^de\b/.test(baseStyle.locale ?? '') ? width / (0.6 * readerEm(baseStyle, textScale)) : Number.POSITIVE_INFINITY

/**
 * Runs are recorded as a side effect of the replacement. Their ends assume that the indent text is
 * as long as the space it replaces; otherwise all later offsets would slip.
 */
function indented(text: string, firstIndent: number | null, metrics: ReaderTextMetrics) {
  const em = readerEm(metrics.baseStyle, metrics.textScale)
  const usual = metrics.readingOptions.firstLineIndent ? 2 * em : 0
  const runs: ReaderIndentRun[] = []
  // Most paragraphs are one line of the source, with white space only in front.
  const end = text.includes('\n') ? text.length : text.search(/\S|$/)
  const replaced = text.slice(0, end).replace(lineIndent, (space: string, start: number) => {
    // A first indent of 0 still counts as given; only null falls back to the usual width. With an
    // em of 10, a first indent of 3 asks for 30 before clamping, while later lines get 20 or 0.
    const isFirst = start === 0 && firstIndent !== null
    const width = isFirst ? readerClampedSourceInset(em * firstIndent, metrics.width) : usual
    runs.push({ start, end: start + space.length, width })
    return readerIndentText(space.length)
  })
  return { text: replaced + text.slice(end), runs }
}
