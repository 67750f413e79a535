import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { uiTextStyle } from '../../look/design-text-style'
import type { TextDirection, TextStyle } from '../../look/text-style'
import { measureSingleLines } from '../layout/single-lines'
import type { TextLayout } from '../layout/text-layout'
import type { InlineBox } from '../layout/text-paragraph'
import { readerFootnoteRange } from '../pagination/chapter-index'

const brackets = ['[]', '()', '（）', '〔〕', '【】']

/** What a footnote's badge shows: its marker in brackets, unless it brings its own. */
export function readerFootnoteBadgeLabel(marker: string): string {
  const text = marker.trim()
  if (text === '') return '[*]'
  const hasBrackets = brackets.some(([open, close]) => text.startsWith(open!) && text.endsWith(close!))
  return hasBrackets ? text : `[${text}]`
}

/**
 * The style of badges and of call marks inside the text. They look raised, but what is drawn is the shadow of letters
 * that stand unseen on the line: so a mark never makes its line taller. Measuring needs no colour.
 */
export function readerFootnoteMarkerStyle(style: TextStyle, color?: string, textScale = 1): TextStyle {
  const base = uiTextStyle('text6', 500)
  const fontSize = 0.68 * (style.fontSize ?? 14)
  const marker = {
    ...base,
    fontSize,
    lineHeight: style.lineHeight ?? base.lineHeight,
    locale: style.locale ?? base.locale,
  }
  const rise = 0.42 * fontSize * textScale
  return color === undefined ? marker : { ...marker, color: 'transparent', shadow: `0 ${-rise}px ${color}` }
}

/** The room that badges take: in the text behind a paragraph, or in the row below a block. */
export const measureReaderFootnoteBadges = (
  footnotes: readonly ReaderFootnote[],
  style: TextStyle,
  direction: TextDirection,
  textScale: number,
  layout: TextLayout,
): readonly InlineBox[] =>
  measureSingleLines(
    footnotes.map((footnote) => readerFootnoteBadgeLabel(footnote.displayMarker)),
    readerFootnoteMarkerStyle(style),
    direction,
    layout,
  ).map(({ width, height, baseline }) => ({
    width: (width + 4) * textScale,
    height: height * textScale,
    baseline: baseline * textScale,
    align: 'baseline',
  }))

/** Where in its paragraph a jump to a footnote lands; `length` is that of the paragraph's body, when it is there. */
export const readerFootnoteAnchorChar = (footnote: ReaderFootnote, length: number | null): number =>
  length === null
    ? (footnote.startOffset ?? 0)
    : (readerFootnoteRange(footnote, length)?.start ?? Math.max(length - 1, 0))
