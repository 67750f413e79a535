import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { TextStyle } from '../../look/text-style'
import { measureSingleLines } from '../layout/single-lines'
import type { TextLayout } from '../layout/text-layout'
import { readerParagraphTextAlign } from './paragraph-style'

/** The size of a style's letters as they are drawn: the unit in which source editions give their lengths. */
export const readerEm = (style: TextStyle, textScale: number): number => (style.fontSize ?? 16) * textScale

export const readerSourceLineHeight = (style: TextStyle, textScale: number): number =>
  readerEm(style, textScale) * (style.lineHeight ?? 1.6)

/** What is printed in front of a list item, such as "12." */
export function readerSourceListMarker(format: ReaderParagraphFormat | null): string | null {
  const role = format?.blockKind === 'list_item' ? format.sourceLayout?.role : null
  return role === 'ordered' || role === 'unordered' ? format!.sourceLayout!.label : null
}

/** How far a paragraph's lines stand in from the column's start. */
export function readerParagraphStartInset(
  format: ReaderParagraphFormat | null,
  style: TextStyle,
  textScale: number,
  layout: TextLayout,
): number {
  if (!format) return 0
  const { blockKind, indentLevel, sourceLayout } = format
  const em = readerEm(style, textScale)
  const startIndent = sourceLayout?.startIndent ?? null
  if (blockKind === 'frame') return 8
  if (blockKind === 'list_item') {
    const depth = Math.max(indentLevel, sourceLayout?.level ?? 0) + (startIndent ?? 0)
    const marker = readerSourceListMarker(format)
    if (marker !== null) return markerWidth(marker, style, textScale, layout) + 8 + em * depth
    return em * (sourceLayout?.role === 'definition' ? depth + 1 : depth)
  }
  if (startIndent !== null) return em * startIndent
  if (format.isVerse) return em * (indentLevel * 0.75 + 1.25)
  if (format.isQuoteOrDocument) return 16 * Math.max(1, sourceLayout?.level ?? 0)
  return 0
}

const markerWidth = (marker: string, style: TextStyle, textScale: number, layout: TextLayout) =>
  measureSingleLines([marker], style, 'ltr', layout)[0]!.width * textScale

/** An inset never takes more than half of the room there is. */
export const readerClampedSourceInset = (inset: number, availableWidth: number): number =>
  Math.max(0, Math.min(inset, availableWidth / 2))

// Blocks of a play or a book's apparatus, which begin as the source edition says once it says anything.
const indentedWithoutRole = ['citation', 'speaker', 'speech', 'stage_direction', 'author_matter']

/** Whether the reader's wish for first-line indents applies to a paragraph. */
export function readerParagraphUsesAutoIndent(format: ReaderParagraphFormat | null): boolean {
  if (!format) return true
  const { blockKind, sourceLayout } = format
  const isSetApart =
    format.isVerse ||
    format.isQuoteOrDocument ||
    format.isSpecialWidgetBlock ||
    format.preservesSpaces ||
    ['subhead', 'epigraph', 'inline_glyph', 'list_item', 'caption'].includes(blockKind)
  if (isSetApart || (sourceLayout && sourceLayout.firstIndent !== null)) return false
  // With an indent, a line in the middle would stand beside it.
  if (readerParagraphTextAlign(format, 'start') === 'center') return false
  return !sourceLayout?.role || !indentedWithoutRole.includes(blockKind)
}

interface PlacedFormat {
  readonly format: ReaderParagraphFormat | null
  readonly paragraphIndex: number | null
}

/** The gap between a paragraph and the one above it. */
export function readerParagraphGap(paragraph: PlacedFormat, previous: PlacedFormat): number {
  // Pieces of one paragraph of the source share its index.
  if (paragraph.paragraphIndex !== null && paragraph.paragraphIndex === previous.paragraphIndex) return 8
  return paragraph.format?.isVerse && previous.format?.isVerse ? 10 : 20
}
