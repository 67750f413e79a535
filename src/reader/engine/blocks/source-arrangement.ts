import type { ReaderSourceMediaPlacement } from '../../../api/reader/chapter/source-layout'
import { graphemesOf } from '../../../core/graphemes'
import type { TextPiece } from '../layout/text-paragraph'
import { readerPictureAspect } from '../pagination/illustration-height'
import { type ReaderFloatingMedia, readerFloatingMedia } from './floating-media'
import { type ReaderFlowLine, readerSourceFlow } from './source-flow'
import { readerMediaPlacements } from './source-media'
import type { ReaderSourceSetting } from './source-setting'
import { type ReaderVerticalCell, readerVerticalColumns } from './vertical-text-layout'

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

/** Characters in a column of vertical text where the source doesn't tell. */
const usualMeasure = 20

export function readerSourceArrangement(setting: ReaderSourceSetting): ReaderSourceArrangement {
  const { block, em, width, sourceLayout } = setting
  const { format, mediaRuns, blockText, inlineStyles } = block
  const { blockKind } = format
  const columns = sourceLayout?.columns ?? []
  const measure = sourceLayout?.measure ?? null
  const label = sourceLayout?.label ?? blockText
  if (hasReaderInlineMedia(setting)) return { kind: 'inlineMedia', pieces: readerInlineMediaPieces(setting) }
  const media = readerFloatingMedia(setting)
  if (media) return { kind: 'floatingMedia', media }
  if (blockKind === 'media_group' || (blockKind === 'formula' && mediaRuns.some(({ image }) => image))) {
    return { kind: 'media', placements: readerMediaPlacements(setting) }
  }
  if (blockKind === 'section_break' || blockKind === 'rule') return { kind: 'rule', label }
  if (blockKind === 'original_page') return { kind: 'originalPage', label }
  if (blockKind === 'vertical') {
    return { kind: 'vertical', columns: readerVerticalColumns(blockText, inlineStyles, measure ?? usualMeasure) }
  }
  if (blockKind === 'columns' && columns.length > 0) return { kind: 'columns', texts: columns }
  if (blockKind === 'formula' && columns.length === 2) {
    return { kind: 'fraction', over: columns[0]!, under: columns[1]! }
  }
  if (blockKind === 'preformatted') {
    return { kind: 'literal', text: literalText(setting), width: measure === null ? width : em * measure }
  }
  if (format.usesSourceTextFlow) return { kind: 'flow', lines: readerSourceFlow(setting) }
  return { kind: 'text', pieces: setting.sourcePieces(0, blockText.length) }
}

/** Where the source counted the characters of a line, the text is cut by their number. */
function literalText({ block, sourceLayout }: ReaderSourceSetting): string {
  const text = sourceLayout?.literalText ?? block.blockText
  const measure = sourceLayout?.role === 'fixed_characters' ? sourceLayout.measure : null
  if (!measure) return text
  return text
    .split(/\r\n|[\r\n]/)
    .map((line) => {
      const characters = graphemesOf(line)
      const chunks = Array.from({ length: Math.ceil(characters.length / measure) }, (_, index) =>
        characters.slice(index * measure, (index + 1) * measure).join(''),
      )
      return chunks.join('\n')
    })
    .join('\n')
}

/** Whether a block's pictures stand in its lines like words. */
const hasReaderInlineMedia = ({ block, sourceLayout }: ReaderSourceSetting): boolean =>
  block.format.blockKind === 'media_group' && sourceLayout?.role === 'inline'

/** Text and, for each picture, a box as high as the letters. */
const readerInlineMediaPieces = ({ block, em }: ReaderSourceSetting): readonly TextPiece[] =>
  block.mediaRuns.map(({ image, text }) =>
    image
      ? { width: em * Math.min(Math.max(readerPictureAspect(image), 0.5), 3), height: em, align: 'middle' }
      : { text },
  )
