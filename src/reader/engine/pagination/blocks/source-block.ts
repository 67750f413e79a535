/*
 * Measures blocks that keep the arrangement of their source edition, and holds the texts, labels
 * and widths that `source-arrangement.ts` draws on as well. `readerSourceBlockHeight` builds one
 * setting from block, surroundings and layout, and the later steps read from it. The height is the
 * space before, the content and the space after, except for a blank break, which has no content to
 * measure.
 */
import { ReaderParagraphFormat } from '../../../../api/reader/chapter/paragraph-format'
import type { TextLayout } from '../../layout/text-layout'
import { readerSourceLineHeight } from '../../typography/paragraph-space'
import { graphemesOf } from '../graphemes'
import { readerFloatingMedia } from './floating-media'
import { hasReaderInlineMedia, readerInlineMediaPieces } from './inline-media'
import { readerSourceFlow } from './source-flow'
import { readerMediaPlacements, readerMediaStackHeight } from './source-media'
import { type ReaderBlockSurroundings, type ReaderSourceBlock, ReaderSourceSetting } from './source-setting'
import { readerVerticalColumns } from './vertical-text'

/** The band in which a thin line stands. */
export const readerRuleBand = 16

/**
 * The measure for vertical text whose source layout gives none.
 */
const usualMeasure = 20

/** A cell of vertical text is square. */
export const readerVerticalCellSize = ({ em }: ReaderSourceSetting): number => 1.4 * em

export const readerVerticalText = ({ block, sourceLayout }: ReaderSourceSetting) =>
  readerVerticalColumns(block.blockText, block.inlineStyles, sourceLayout?.measure ?? usualMeasure)

/** What a rule, a section break or a page number of the source shows. */
export const readerSourceLabel = ({ block, sourceLayout }: ReaderSourceSetting): string =>
  sourceLayout?.label ?? block.blockText

/** Columns that stand side by side are never too narrow to read; they scroll sideways. */
export const readerSourceColumnWidth = ({ em, width }: ReaderSourceSetting): number => Math.max(10 * em, width / 2 - 8)

/** The width of text that keeps its lines. */
export const readerLiteralWidth = ({ em, width, sourceLayout }: ReaderSourceSetting): number =>
  sourceLayout?.measure ? em * sourceLayout.measure : width

/** Text that keeps its lines; where the source counted characters, it is cut by their number. */
export function readerLiteralText({ block, sourceLayout }: ReaderSourceSetting): string {
  const text = sourceLayout?.literalText ?? block.blockText
  // Other roles keep their lines uncut even if they have a measure, which then counts only for the
  // width.
  const measure = sourceLayout?.role === 'fixed_characters' ? sourceLayout.measure : null
  if (!measure) return text
  return text
    .split(/\r\n|[\r\n]/)
    .map((line) => {
      const characters = graphemesOf(line)
      // Cutting by graphemes keeps a letter and its combining marks together. A line of 45 with a
      // measure of 20 gives chunks of 20, 20 and 5; an empty line gives no chunks and joins to an
      // empty string, so it is kept.
      const chunks = Array.from({ length: Math.ceil(characters.length / measure) }, (_, index) =>
        characters.slice(index * measure, (index + 1) * measure).join(''),
      )
      return chunks.join('\n')
    })
    .join('\n')
}

/**
 * Spaces count in lines of the base style, not of the block's own: with a line of 30, a
 * `spaceBefore` of 2 is 60.
 */
export function readerSourceBlockSpace({ baseStyle, textScale, sourceLayout }: ReaderSourceSetting) {
  const line = readerSourceLineHeight(baseStyle, textScale)
  return { before: line * (sourceLayout?.spaceBefore ?? 0), after: line * (sourceLayout?.spaceAfter ?? 0) }
}

/** A section break that is nothing but room. */
export const isReaderBlankBlock = ({ block, sourceLayout }: ReaderSourceSetting): boolean =>
  block.format.blockKind === 'section_break' && sourceLayout?.role === 'blank'

/** The height of a block that keeps the arrangement of its source edition. */
export function readerSourceBlockHeight(
  block: ReaderSourceBlock,
  surroundings: ReaderBlockSurroundings,
  layout: TextLayout,
): number {
  const setting = new ReaderSourceSetting(block, surroundings, layout)
  const { before, after } = readerSourceBlockSpace(setting)
  if (isReaderBlankBlock(setting)) {
    // The sum is taken before `||`, so only a break with no space on either side falls back to one
    // line, which keeps it from vanishing.
    return before + after || readerSourceLineHeight(setting.baseStyle, setting.textScale)
  }
  return before + contentHeight(setting) + after
}

/**
 * The order of the tests is that of `readerSourceArrangement`, so that the height belongs to what
 * is drawn.
 */
function contentHeight(setting: ReaderSourceSetting): number {
  const { block, width, sourceLayout } = setting
  const { blockKind } = block.format
  const textHeight = (text: string, room = width) => setting.heightOf([{ text }], room)
  const columns = sourceLayout?.columns ?? []

  if (hasReaderInlineMedia(setting)) return setting.heightOf(readerInlineMediaPieces(setting), width)
  const floating = readerFloatingMedia(setting)
  if (floating) {
    // Picture and text beside it share their room, so the taller one counts, and the text after
    // them is added. A picture of 120 with 90 beside it and 60 after takes 180; with 150 beside
    // it, 210.
    const beside = setting.heightOf(floating.beside, floating.besideWidth)
    return Math.max(floating.height, beside) + setting.heightOf(floating.after, width)
  }
  if (blockKind === 'media_group' || (blockKind === 'formula' && block.mediaRuns.some(({ image }) => image))) {
    return readerMediaStackHeight(setting, readerMediaPlacements(setting), width)
  }
  switch (blockKind) {
    case 'section_break':
    case 'rule':
      // A label without height leaves the thin line, which needs its band of 16.
      return textHeight(readerSourceLabel(setting)) || readerRuleBand
    case 'original_page':
      return textHeight(readerSourceLabel(setting))
    case 'vertical':
      // The longest column sets the height: 12 cells at an `em` of 20 take 12 × 28 = 336. The
      // leading 0 covers text without columns, where the maximum would be -Infinity.
      return (
        Math.max(0, ...readerVerticalText(setting).map((column) => column.length)) * readerVerticalCellSize(setting)
      )
    case 'preformatted':
      return textHeight(readerLiteralText(setting), readerLiteralWidth(setting))
    case 'columns':
      // Leaving the switch here leads to the flow or running text below, as in the arrangement.
      if (columns.length === 0) break
      return Math.max(...columns.map((column) => textHeight(column, readerSourceColumnWidth(setting))))
    case 'formula':
      if (columns.length !== 2) break
      return readerRuleBand + textHeight(columns[0]!) + textHeight(columns[1]!)
  }
  if (ReaderParagraphFormat.usesSourceTextFlow(block.format)) {
    return readerSourceFlow(setting).reduce((sum, { height }) => sum + height, 0)
  }
  return setting.heightOf(setting.sourcePieces(0, block.blockText.length), width)
}
