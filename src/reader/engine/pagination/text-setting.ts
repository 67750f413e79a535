import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { TextAlign, TextStyle } from '../../look/text-style'
import type { LaidOutText, TextLayout } from '../layout/text-layout'
import type { InlineBox, TextParagraph } from '../layout/text-paragraph'
import { readerClampedSourceInset, readerParagraphStartInset } from '../typography/paragraph-space'
import {
  readerParagraphBaseStyle,
  readerParagraphDirection,
  readerParagraphTextAlign,
} from '../typography/paragraph-style'
import type { ReaderTextMetrics } from '../values/text-metrics'
import { type ReaderChapterIndex, readerIndentLength } from './chapter-index'
import { measureReaderCommentBubble } from './comment-bubble'
import { measureReaderFootnoteBadges, readerFootnoteMarkerStyle } from './footnote-badge'
import { readerPrefixLength } from './paragraph-kind'
import { type ReaderSourceText, readerSourceText } from './source-text'
import { readerTextPieces } from './text-pieces'

/** A text paragraph with the text that is drawn for it. */
export interface ReaderDisplayedText {
  readonly paragraph: ReaderChapterParagraph
  readonly format: ReaderParagraphFormat | null
  readonly source: ReaderSourceText
  /** Characters of indent in front of the body. */
  readonly prefixLength: number
}

/** All that its lines depend on. */
export interface ReaderTextSetting extends ReaderDisplayedText {
  readonly align: TextAlign
  readonly style: TextStyle
  /** Room for its lines. */
  readonly width: number
  /** Badges and the comment bubble, which stand behind the last character. */
  readonly trailing: readonly InlineBox[]
  readonly toLayOut: TextParagraph
}

export interface ReaderBrokenText extends ReaderTextSetting {
  readonly laidOut: LaidOutText
}

export function readerDisplayedText(
  paragraph: ReaderChapterParagraph,
  format: ReaderParagraphFormat | null,
  index: ReaderChapterIndex,
  metrics: ReaderTextMetrics,
): ReaderDisplayedText {
  const prefixLength = readerPrefixLength(format, readerIndentLength(metrics))
  const markers = index.markers.get(paragraph.paragraphIndex) ?? []
  const source = readerSourceText(paragraph, format, metrics, prefixLength, markers)
  return { paragraph, format, source, prefixLength }
}

export function readerTextSetting(
  text: ReaderDisplayedText,
  index: ReaderChapterIndex,
  metrics: ReaderTextMetrics,
  layout: TextLayout,
): ReaderTextSetting {
  const { format, source } = text
  const { paragraphIndex, commentCount, inlineStyles } = text.paragraph
  const { baseStyle, textScale, textDirection } = metrics
  const inset = readerParagraphStartInset(format, baseStyle, textScale, layout)
  const width = Math.max(1, metrics.width - readerClampedSourceInset(inset, metrics.width))
  const style = readerParagraphBaseStyle(baseStyle, format, inlineStyles)
  const direction = readerParagraphDirection(format, textDirection)
  const footnotes = index.trailingFootnotes.get(paragraphIndex) ?? []
  const trailing = [
    ...measureReaderFootnoteBadges(footnotes, baseStyle, textDirection, textScale, layout),
    ...(commentCount > 0 ? [measureReaderCommentBubble(commentCount, textDirection, textScale, layout)] : []),
  ]
  const markerStyle = readerFootnoteMarkerStyle(baseStyle)
  const pieces = readerTextPieces(source, { paragraphStyle: style, markerStyle, direction, textScale, width, layout })
  return {
    ...text,
    align: readerParagraphTextAlign(format, metrics.textAlign),
    style,
    width,
    trailing,
    // Where lines break doesn't depend on how they are aligned, and a line at the start shows its own width.
    toLayOut: { pieces: [...pieces, ...trailing], style, direction, align: 'start', width, textScale },
  }
}
