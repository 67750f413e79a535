import { isJsonObject, jsonText } from '../../../core/json'
import {
  type Field,
  flag,
  intOrNull,
  intWithin,
  type ModelOf,
  model,
  objectOrNull,
  text,
  trimmed,
  trimmedOrNull,
} from '../../../core/model'
import { ReaderSourceLayout } from './source-layout'

const TableCell = model({
  text: text('text'),
  colspan: intWithin('colspan', 1, 32),
  rowspan: intWithin('rowspan', 1, 200),
  align: trimmedOrNull('align'),
  isHeader: flag('is_header'),
})
export interface ReaderTableCell extends ModelOf<typeof TableCell> {}

/** A row is never empty. A plain text or number stands for a cell without anything else to say. */
const rows =
  (key: string): Field<readonly (readonly ReaderTableCell[])[]> =>
  ({ [key]: value }) => {
    const cellOf = (cell: unknown) => TableCell(isJsonObject(cell) ? cell : { text: jsonText(cell) })
    return (Array.isArray(value) ? value : [])
      .filter(Array.isArray)
      .map((row) => row.filter((cell) => cell != null).map(cellOf))
      .filter((row) => row.length > 0)
  }

export const ReaderTablePayload = model({
  /** Rows above the body, in which every cell is a header. */
  headers: rows('headers'),
  rows: rows('rows'),
  caption: trimmedOrNull('caption'),
})
export interface ReaderTablePayload extends ModelOf<typeof ReaderTablePayload> {}

const LinkPayload = model({
  label: trimmed('label'),
  url: trimmedOrNull('url'),
  targetChapterId: trimmedOrNull('target_chapter_id'),
  targetChapterNo: intOrNull('target_chapter_no'),
  targetParagraphIndex: intOrNull('target_paragraph_index'),
  sourceStartOffset: intOrNull('source_start_offset'),
  sourceEndOffset: intOrNull('source_end_offset'),
  targetSourceOffset: intOrNull('target_source_offset'),
})
/** Where a block of links leads: out to an address, or to a place in another chapter. */
export interface ReaderLinkPayload extends ModelOf<typeof LinkPayload> {}

const block = {
  blockKind: trimmed('block_kind'),
  indentLevel: intWithin('indent_level', 0, 4),
  align: trimmedOrNull('align'),
  table: objectOrNull('table', ReaderTablePayload),
  link: objectOrNull('link', LinkPayload),
  sourceLayout: objectOrNull('source_layout', ReaderSourceLayout),
}
const Block = model(block)
type Block = ModelOf<typeof Block>

const isKind =
  (...kinds: readonly string[]) =>
  ({ blockKind }: Block) =>
    kinds.includes(blockKind)

const isSourceOnlyKind = isKind('columns', 'preformatted', 'original_page', 'formula', 'vertical')
const isCustomKind = isKind('section_break', 'rule', 'media_group', 'text_drop_cap')

const isTableBlock = (format: Block) =>
  isKind('table', 'seating_chart')(format) &&
  format.table !== null &&
  format.table.headers.length + format.table.rows.length > 0

const isExternalMediaRef = ({ blockKind, link }: Block) => blockKind === 'external_media_ref' && Boolean(link?.url)

const isInternalJump = ({ blockKind, link }: Block) =>
  blockKind === 'internal_jump' && link !== null && (link.targetChapterId !== null || link.targetChapterNo !== null)

const usesSourceTextFlow = ({ sourceLayout: layout }: Block) =>
  layout !== null && ((layout.hangingIndent ?? 0) > 0 || (layout.firstIndent ?? 0) < 0 || layout.lineIndents.length > 0)

const isCustomLayout = (format: Block) => isSourceOnlyKind(format) || isCustomKind(format) || usesSourceTextFlow(format)

/** What kind of block a paragraph is in the source edition, and how that block is set. */
export const ReaderParagraphFormat = model(block, {
  isInlineGlyph: isKind('inline_glyph'),
  isSubhead: isKind('subhead'),
  isVerse: isKind('verse', 'verse_speech'),
  isQuoteOrDocument: isKind('blockquote', 'document'),
  preservesSpaces: ({ blockKind, sourceLayout }) =>
    blockKind === 'preformatted' || (sourceLayout?.preserveSpace ?? false),
  isTableBlock,
  isExternalMediaRef,
  isInternalJump,
  /** Text whose lines begin where the source edition began them. */
  usesSourceTextFlow,
  isCustomLayout,
  /** Drawn as a block of its own instead of flowing text. */
  isSpecialWidgetBlock: (format) =>
    isTableBlock(format) || isExternalMediaRef(format) || isInternalJump(format) || isCustomLayout(format),
  /** Makes sense for the untranslated text only: a translation wouldn't fit the arrangement. */
  isSourceOnly: (format) => format.sourceLayout?.role === 'blank' || isSourceOnlyKind(format),
})
export interface ReaderParagraphFormat extends ModelOf<typeof ReaderParagraphFormat> {}
