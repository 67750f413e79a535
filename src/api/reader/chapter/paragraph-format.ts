import { jsonInt, jsonMap, jsonObjectOrNull, jsonString, jsonTrimmedOrNull } from '../../../core/json'
import { ReaderLinkPayload } from './link-payload'
import { ReaderSourceLayout } from './source-layout'
import { ReaderTablePayload } from './table-payload'

/** What kind of block a paragraph is in the source edition, and how that block is set. */
export interface ReaderParagraphFormat {
  readonly blockKind: string
  /** 0 to 4. */
  readonly indentLevel: number
  readonly align: string | null
  readonly table: ReaderTablePayload | null
  readonly link: ReaderLinkPayload | null
  readonly sourceLayout: ReaderSourceLayout | null
  /** The format as it came, for telling whether two are the same; empty in formats made here. */
  readonly sourceJson: string
}

type Format = ReaderParagraphFormat | null

const sourceOnlyKinds: ReadonlySet<string> = new Set([
  'columns',
  'preformatted',
  'original_page',
  'formula',
  'vertical',
])
const customKinds: ReadonlySet<string> = new Set([
  ...sourceOnlyKinds,
  'section_break',
  'rule',
  'media_group',
  'text_drop_cap',
])

const isKind = (format: Format, ...kinds: readonly string[]) => format !== null && kinds.includes(format.blockKind)

/** A paragraph without a format is ordinary text, so every question below may be asked of none. */
export const ReaderParagraphFormat = {
  fromJson(json: unknown): ReaderParagraphFormat {
    const map = jsonMap(json)
    return {
      blockKind: jsonString(map, 'block_kind').trim(),
      indentLevel: Math.min(Math.max(jsonInt(map, 'indent_level'), 0), 4),
      align: jsonTrimmedOrNull(map, 'align'),
      table: jsonObjectOrNull(map, 'table', ReaderTablePayload.fromJson),
      link: jsonObjectOrNull(map, 'link', ReaderLinkPayload.fromJson),
      sourceLayout: jsonObjectOrNull(map, 'source_layout', ReaderSourceLayout.fromJson),
      sourceJson: JSON.stringify(map),
    }
  },

  isInlineGlyph: (format: Format) => isKind(format, 'inline_glyph'),
  isSubhead: (format: Format) => isKind(format, 'subhead'),
  isEpigraph: (format: Format) => isKind(format, 'epigraph'),
  isVerse: (format: Format) => isKind(format, 'verse', 'verse_speech'),
  isQuoteOrDocument: (format: Format) => isKind(format, 'blockquote', 'document'),
  preservesSpaces: (format: Format) => isKind(format, 'preformatted') || (format?.sourceLayout?.preserveSpace ?? false),

  isTableBlock: (format: Format): format is ReaderParagraphFormat & { table: ReaderTablePayload } =>
    isKind(format, 'table', 'seating_chart') && !!format?.table && !ReaderTablePayload.isEmpty(format.table),
  isExternalMediaRef: (format: Format): format is ReaderParagraphFormat & { link: ReaderLinkPayload } =>
    isKind(format, 'external_media_ref') && !!format?.link?.url,
  isInternalJump: (format: Format): format is ReaderParagraphFormat & { link: ReaderLinkPayload } =>
    isKind(format, 'internal_jump') && (!!format?.link?.targetChapterId || format?.link?.targetChapterNo != null),

  /** Text whose lines begin where the source edition began them. */
  usesSourceTextFlow(format: Format): boolean {
    const layout = format?.sourceLayout
    return (
      !!layout && ((layout.hangingIndent ?? 0) > 0 || (layout.firstIndent ?? 0) < 0 || layout.lineIndents.length > 0)
    )
  },

  isCustomLayout: (format: Format) =>
    format !== null && (customKinds.has(format.blockKind) || ReaderParagraphFormat.usesSourceTextFlow(format)),

  /** Drawn as a block of its own instead of flowing text. */
  isSpecialWidgetBlock: (format: Format): format is ReaderParagraphFormat =>
    ReaderParagraphFormat.isTableBlock(format) ||
    ReaderParagraphFormat.isExternalMediaRef(format) ||
    ReaderParagraphFormat.isInternalJump(format) ||
    ReaderParagraphFormat.isCustomLayout(format),

  /** Makes sense for the untranslated text only: a translation wouldn't fit the arrangement. */
  isSourceOnly: (format: Format) =>
    format !== null && (format.sourceLayout?.role === 'blank' || sourceOnlyKinds.has(format.blockKind)),

  /** The format for a paragraph whose text was replaced. */
  withoutSourceLayout(format: Format): ReaderParagraphFormat | null {
    if (ReaderParagraphFormat.isSourceOnly(format)) return null
    return format?.sourceLayout ? { ...format, sourceLayout: null, sourceJson: '' } : format
  },
}
