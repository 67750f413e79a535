import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import { type ReaderLinkPayload, ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import { firstGrapheme } from '../../../core/graphemes'
import { readerParagraphUsesAutoIndent } from '../typography/paragraph-space'

/** A link that covers only a part of its paragraph, which then stays ordinary text. */
export function readerRangedLink(format: ReaderParagraphFormat | null, body: string): ReaderLinkPayload | null {
  const link = format?.isInternalJump || format?.isExternalMediaRef ? format.link : null
  if (!link) return null
  const { sourceStartOffset: start, sourceEndOffset: end } = link
  return start !== null && end !== null && 0 <= start && start < end && end <= body.length ? link : null
}

/** Measured and drawn as one block, never cut into lines. */
export const isReaderIndependentBlock = (
  format: ReaderParagraphFormat | null,
  body: string,
): format is ReaderParagraphFormat => format?.isSpecialWidgetBlock === true && readerRangedLink(format, body) === null

/** The format that a paragraph is set by: plain text whose first letter is a drop cap becomes a block of that kind. */
export function readerSourceBlockFormat(paragraph: ReaderChapterParagraph): ReaderParagraphFormat | null {
  const { format, body, inlineStyles } = paragraph
  const isPlain = format === null || format.blockKind === 'paragraph'
  const dropCap = isPlain && inlineStyles.find(({ kind, startOffset }) => kind === 'drop_cap' && startOffset === 0)
  if (!dropCap || body === '' || dropCap.endOffset !== firstGrapheme(body).length) return format
  const changes = { blockKind: 'text_drop_cap', indentLevel: 0, table: null, link: null }
  return ReaderParagraphFormat.with(format ?? ReaderParagraphFormat({}), changes)
}

/** Whether a paragraph is a table, a link or a set piece, and no running text. */
export const isReaderBlock = (paragraph: ReaderChapterParagraph): boolean =>
  isReaderIndependentBlock(readerSourceBlockFormat(paragraph), paragraph.body)

/** How many characters of first-line indent come before a paragraph's text; `indentLength` is what the reader wants. */
export function readerPrefixLength(format: ReaderParagraphFormat | null, indentLength: number): number {
  if ((format?.sourceLayout?.firstIndent ?? 0) > 0) return 1
  return readerParagraphUsesAutoIndent(format) ? indentLength : 0
}
