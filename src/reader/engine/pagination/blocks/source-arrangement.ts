/*
 * Decides how a block of the source edition is drawn and hands out the pieces, lines, cells or
 * labels for it, in a union told apart by `kind`. The decision runs from the special to the
 * general: pictures first, then blocks with an arrangement of their own, and running text for what
 * is left. `contentHeight` in `source-block.ts` makes the same tests in the same order and with
 * the same helpers. A change here needs its match there, or a block gets more or less room than it
 * fills.
 */
import { ReaderParagraphFormat } from '../../../../api/reader/chapter/paragraph-format'
import type { ReaderSourceMediaPlacement } from '../../../../api/reader/chapter/source-media-placement'
import type { TextPiece } from '../../layout/text-paragraph'
import { type ReaderFloatingMedia, readerFloatingMedia } from './floating-media'
import { hasReaderInlineMedia, readerInlineMediaPieces } from './inline-media'
import { readerLiteralText, readerLiteralWidth, readerSourceLabel, readerVerticalText } from './source-block'
import { type ReaderFlowLine, readerSourceFlow } from './source-flow'
import { readerMediaPlacements } from './source-media'
import type { ReaderSourceSetting } from './source-setting'
import type { ReaderVerticalCell } from './vertical-text'

/** How a block of the source edition is arranged: what is measured is what is drawn. */
export type ReaderSourceArrangement =
  /** Running text. */
  | { readonly kind: 'text'; readonly pieces: readonly TextPiece[] }
  /** Text whose lines stand in as they did in the source. */
  | { readonly kind: 'flow'; readonly lines: readonly ReaderFlowLine[] }
  /** Text that keeps its lines. */
  | { readonly kind: 'literal'; readonly text: string; readonly width: number }
  | { readonly kind: 'inlineMedia'; readonly pieces: readonly TextPiece[] }
  | { readonly kind: 'floatingMedia'; readonly media: ReaderFloatingMedia }
  | { readonly kind: 'media'; readonly placements: readonly ReaderSourceMediaPlacement[] }
  /** A thin line, or the sign in its place. */
  | { readonly kind: 'rule'; readonly label: string }
  /** A page number of the source. */
  | { readonly kind: 'originalPage'; readonly label: string }
  | { readonly kind: 'vertical'; readonly columns: readonly (readonly ReaderVerticalCell[])[] }
  | { readonly kind: 'columns'; readonly texts: readonly string[] }
  | { readonly kind: 'fraction'; readonly over: string; readonly under: string }

export function readerSourceArrangement(setting: ReaderSourceSetting): ReaderSourceArrangement {
  const { format, mediaRuns, blockText } = setting.block
  const { blockKind } = format
  const columns = format.sourceLayout?.columns ?? []
  // An inline group is a `media_group` too, so it has to be caught before the test for placed
  // pictures below, which would take it.
  if (hasReaderInlineMedia(setting)) return { kind: 'inlineMedia', pieces: readerInlineMediaPieces(setting) }
  const media = readerFloatingMedia(setting)
  if (media) return { kind: 'floatingMedia', media }
  if (blockKind === 'media_group' || (blockKind === 'formula' && mediaRuns.some(({ image }) => image))) {
    return { kind: 'media', placements: readerMediaPlacements(setting) }
  }
  if (blockKind === 'section_break' || blockKind === 'rule') return { kind: 'rule', label: readerSourceLabel(setting) }
  if (blockKind === 'original_page') return { kind: 'originalPage', label: readerSourceLabel(setting) }
  if (blockKind === 'vertical') return { kind: 'vertical', columns: readerVerticalText(setting) }
  // With no columns listed, the block falls through and its own text is shown.
  if (blockKind === 'columns' && columns.length > 0) return { kind: 'columns', texts: columns }
  // A picture formula has already returned above. Of the others, only one with exactly two columns
  // is a fraction; one with three, say, goes on to the flow or running text.
  if (blockKind === 'formula' && columns.length === 2) {
    return { kind: 'fraction', over: columns[0]!, under: columns[1]! }
  }
  if (blockKind === 'preformatted') {
    return { kind: 'literal', text: readerLiteralText(setting), width: readerLiteralWidth(setting) }
  }
  if (ReaderParagraphFormat.usesSourceTextFlow(format)) return { kind: 'flow', lines: readerSourceFlow(setting) }
  return { kind: 'text', pieces: setting.sourcePieces(0, blockText.length) }
}
