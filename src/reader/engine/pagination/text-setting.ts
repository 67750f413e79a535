import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import type { LaidOutText, TextLayout } from '../layout/text-layout'
import type { TextParagraph } from '../layout/text-paragraph'
import { measureReaderCommentBubble } from '../page/comment-bubble-size'
import { measureReaderFootnoteBadges, readerFootnoteMarkerStyle } from '../page/footnote-badge-size'
import { readerClampedSourceInset, readerParagraphStartInset } from '../typography/paragraph-space'
import {
  hasReaderReadings,
  readerParagraphBaseStyle,
  readerParagraphDirection,
  readerParagraphTextAlign,
} from '../typography/paragraph-style'
import type { ReaderTextLayoutSpec, ReaderTextMetrics } from '../values/text-metrics'
import { type ReaderChapterIndex, readerIndentLength } from './chapter-index'
import { readerPrefixLength } from './paragraph-kind'
import { type ReaderSourceText, readerSourceText } from './source-text'
import { readerTextPieces } from './text-pieces'

/** A paragraph's text, or the part of it that stands on one page, with all that its lines depend on. */
export interface ReaderTextToSet {
  readonly format: ReaderParagraphFormat | null
  readonly source: ReaderSourceText
  /** Somewhere in the paragraph readings stand above characters. */
  readonly hasReadings: boolean
  /** Shown behind the last character. */
  readonly footnotes: readonly ReaderFootnote[]
  /** 0 without a bubble behind the text. */
  readonly commentCount: number
}

/** How far a paragraph's lines stand in from the column's start. */
export const readerTextInset = (
  format: ReaderParagraphFormat | null,
  { style, textScale, width }: ReaderTextLayoutSpec,
  layout: TextLayout,
): number => readerClampedSourceInset(readerParagraphStartInset(format, style, textScale, layout), width)

/**
 * Sets a text for measuring and for drawing alike: the pages hold together only while both get the same lines from the
 * same values.
 */
export function setReaderText(
  { format, source, hasReadings, footnotes, commentCount }: ReaderTextToSet,
  spec: ReaderTextLayoutSpec,
  layout: TextLayout,
): TextParagraph {
  const { textScale, textDirection } = spec
  const width = Math.max(1, spec.width - readerTextInset(format, spec, layout))
  const style = readerParagraphBaseStyle(spec.style, format, hasReadings)
  const direction = readerParagraphDirection(format, textDirection)
  const markerStyle = readerFootnoteMarkerStyle(spec.style, 'var(--reader-note-mark)', textScale)
  const pieces = readerTextPieces(source, { paragraphStyle: style, markerStyle, direction, textScale, width, layout })
  const badges = measureReaderFootnoteBadges(footnotes, spec.style, textDirection, textScale, layout)
  const bubbles = commentCount > 0 ? [measureReaderCommentBubble(commentCount, textDirection, textScale, layout)] : []
  const align = readerParagraphTextAlign(format, spec.textAlign)
  return { pieces: [...pieces, ...badges, ...bubbles], style, direction, align, width, textScale }
}

/** A text paragraph of a chapter with the text that is drawn for it. */
export interface ReaderDisplayedText extends ReaderTextToSet {
  readonly paragraph: ReaderChapterParagraph
  /** Characters of indent in front of the body. */
  readonly prefixLength: number
}

export interface ReaderBrokenText extends ReaderDisplayedText {
  readonly setting: TextParagraph
  readonly laidOut: LaidOutText
}

export function readerDisplayedText(
  paragraph: ReaderChapterParagraph,
  format: ReaderParagraphFormat | null,
  index: ReaderChapterIndex,
  metrics: ReaderTextMetrics,
): ReaderDisplayedText {
  const { paragraphIndex, inlineStyles, commentCount } = paragraph
  const prefixLength = readerPrefixLength(format, readerIndentLength(metrics))
  const markers = index.markers.get(paragraphIndex) ?? []
  return {
    paragraph,
    format,
    prefixLength,
    source: readerSourceText(paragraph, format, metrics, prefixLength, markers),
    hasReadings: hasReaderReadings(inlineStyles),
    footnotes: index.trailingFootnotes.get(paragraphIndex) ?? [],
    commentCount,
  }
}

/** Where lines break doesn't depend on how they are aligned, and a line at the start shows its own width. */
export const readerUnaligned = (setting: TextParagraph): TextParagraph => ({ ...setting, align: 'start' })
