import type {
  ReaderLinkPayload,
  ReaderParagraphFormat,
  ReaderTablePayload,
} from '../../../api/reader/chapter/paragraph-format'

/** What a block is measured and drawn as. */
export type ReaderBlockKind =
  | { readonly kind: 'internalJump'; readonly link: ReaderLinkPayload }
  | { readonly kind: 'externalMedia'; readonly link: ReaderLinkPayload }
  | { readonly kind: 'table'; readonly table: ReaderTablePayload }
  | { readonly kind: 'sourceLayout' }

/** A format can fit several kinds, such as a table with indents; the first one here counts. */
export function readerBlockKind(format: ReaderParagraphFormat): ReaderBlockKind | null {
  const { link, table } = format
  if (link && format.isInternalJump) return { kind: 'internalJump', link }
  if (link && format.isExternalMediaRef) return { kind: 'externalMedia', link }
  if (table && format.isTableBlock) return { kind: 'table', table }
  return format.isCustomLayout ? { kind: 'sourceLayout' } : null
}

/** Whether a jump shows its paragraph's text above the pill that leads away. */
export function readerInternalJumpShowsBody(body: string, { label }: ReaderLinkPayload): boolean {
  const text = body.trim()
  return text !== '' && !(text.startsWith('[') && text.endsWith(']')) && text !== label.trim()
}

/** Whether a table's paragraph has the table's text in another language, to be shown in its place. */
export function readerTableHasTranslatedBody({ headers, rows }: ReaderTablePayload, body: string): boolean {
  const source = [...headers, ...rows].map((row) => row.map(({ text }) => text.trim()).join(' | ')).join('\n')
  return body.trim() !== '' && body.trim() !== source.trim()
}
