import { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'

export type ReaderBlockKind = 'internalJump' | 'externalMedia' | 'table' | 'sourceLayout'

/**
 * What a block is drawn as, and therefore measured as: the first that fits. A table whose lines also have indents is a
 * table. None for a format that flows as text.
 */
export function readerBlockKind(format: ReaderParagraphFormat | null): ReaderBlockKind | null {
  if (ReaderParagraphFormat.isInternalJump(format)) return 'internalJump'
  if (ReaderParagraphFormat.isExternalMediaRef(format)) return 'externalMedia'
  if (ReaderParagraphFormat.isTableBlock(format)) return 'table'
  return ReaderParagraphFormat.isCustomLayout(format) ? 'sourceLayout' : null
}
