import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { TextAlign, TextDirection, TextStyle } from '../../look/text-style'

// Block kinds, some of them with the role that the source edition gave the paragraph.
const boldBlocks: ReadonlySet<string> = new Set([
  'speaker',
  'document heading',
  'author_matter preface',
  'author_matter afterword',
  'caption figure_number',
  'list_item term',
])
const italicBlocks: ReadonlySet<string> = new Set([
  'epigraph',
  'stage_direction',
  'verse_speech',
  'caption',
  'citation',
  'author_matter dedication',
  'author_matter epigraph',
])
const blockAlignments: ReadonlyMap<string, TextAlign> = new Map([
  ['verse', 'start'],
  ['verse_speech', 'start'],
  ['subhead', 'center'],
  ['document date', 'end'],
  ['document closing', 'end'],
  ['document signature', 'end'],
  ['document heading', 'center'],
  ['author_matter dedication', 'center'],
  ['citation title', 'start'],
  ['epigraph', 'end'],
  ['citation', 'end'],
  ['section_end', 'center'],
  ['caption', 'center'],
])
const alignments: readonly string[] = ['start', 'center', 'end', 'justify'] satisfies TextAlign[]

// By the level of a subhead, from 1.
const subheadSizes = [1.45, 1.26, 1.12]

const withRole = (format: ReaderParagraphFormat) => `${format.blockKind} ${format.sourceLayout?.role}`

const isAmong = (blocks: ReadonlySet<string>, format: ReaderParagraphFormat) =>
  blocks.has(format.blockKind) || blocks.has(withRole(format))

/** A heading, the name of a speaker or the like: a page doesn't end between it and what it announces. */
export const readerAnnouncesNext = (format: ReaderParagraphFormat | null): boolean =>
  format !== null && (format.isSubhead || isAmong(boldBlocks, format))

/** Whether a paragraph is bold from its first word to its last. */
export const isReaderTextBold = ({ body, inlineStyles }: ReaderChapterParagraph): boolean =>
  inlineStyles.some(
    ({ kind, startOffset, endOffset }) => kind === 'bold' && body.slice(startOffset, endOffset).trim() === body.trim(),
  )

/** The style of a paragraph's text: the reader's own, changed as the source edition set this kind of block. */
export function readerParagraphBaseStyle(
  style: TextStyle,
  format: ReaderParagraphFormat | null,
  hasReadings: boolean,
): TextStyle {
  const ownStyle = format ? blockStyle(style, format) : style
  // Lines with readings above their characters need room for them.
  return hasReadings && (ownStyle.lineHeight ?? 1.6) < 1.95 ? { ...ownStyle, lineHeight: 1.95 } : ownStyle
}

function blockStyle(style: TextStyle, format: ReaderParagraphFormat): TextStyle {
  if (format.blockKind === 'subhead') return subheadStyle(style, format.sourceLayout?.level ?? 0)
  if (isAmong(boldBlocks, format)) return { ...style, fontWeight: 600 }
  if (!isAmong(italicBlocks, format)) return style
  const italic = { ...style, italic: true, color: 'var(--reader-text-secondary)' }
  const leadsOn = format.blockKind === 'citation' && format.sourceLayout?.relatedParagraph != null
  return leadsOn ? { ...italic, underline: {} } : italic
}

function subheadStyle(style: TextStyle, level: number): TextStyle {
  const fontWeight = level < 5 ? 600 : 500
  if (level === 0) return { ...style, fontWeight }
  return { ...style, fontWeight, fontSize: (style.fontSize ?? 16) * (subheadSizes[level - 1] ?? 1) }
}

/** Whether the small letters that tell how a character is read stand above some. */
export const hasReaderReadings = (inlineStyles: readonly ReaderInlineStyleSpan[]): boolean =>
  inlineStyles.some(({ kind, rubyText }) => kind === 'ruby' || (kind === 'gaiji_note' && rubyText !== null))

export function readerParagraphTextAlign(format: ReaderParagraphFormat | null, fallback: TextAlign): TextAlign {
  if (!format) return fallback
  if (format.align !== null && alignments.includes(format.align)) return format.align as TextAlign
  return blockAlignments.get(withRole(format)) ?? blockAlignments.get(format.blockKind) ?? fallback
}

export function readerParagraphDirection(format: ReaderParagraphFormat | null, fallback: TextDirection): TextDirection {
  const direction = format?.sourceLayout?.direction
  return direction === 'rtl' || direction === 'ltr' ? direction : fallback
}
