/*
 * Reckons the height of a block that keeps the arrangement of its source. It builds a setting from
 * the block and its surroundings, lets the arrangement decide what the block is, and adds the
 * content's height to the room before and after. Some sizes are exported so that drawing can use
 * the same ones.
 */
import type { TextLayout } from '../layout/text-layout'
import { readerSourceLineHeight } from '../typography/paragraph-space'
import { readerSourceArrangement } from './source-arrangement'
import { readerMediaStackHeight } from './source-media'
import { type ReaderBlockSurroundings, type ReaderSourceBlock, ReaderSourceSetting } from './source-setting'

/** The band in which a thin line stands. */
export const readerRuleBand = 16

/** A cell of vertical text is square. */
export const readerVerticalCellSize = ({ em }: ReaderSourceSetting): number => 1.4 * em

/** Columns that stand side by side are never too narrow to read; they scroll sideways. */
export const readerSourceColumnWidth = ({ em, width }: ReaderSourceSetting): number => Math.max(10 * em, width / 2 - 8)

/**
 * The source gives its spaces in lines: with a line of 24 pixels, a `spaceBefore` of 1.5 makes 36.
 * A missing value counts as 0.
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
    // The sum is formed before `||` applies, so a blank break without any space of its own still
    // takes one line.
    return before + after || readerSourceLineHeight(setting.baseStyle, setting.textScale)
  }
  return before + contentHeight(setting) + after
}

/**
 * Each case has to add up what its arrangement is drawn with; a new kind of arrangement needs a
 * case here.
 */
function contentHeight(setting: ReaderSourceSetting): number {
  const { width } = setting
  const textHeight = (text: string, room = width) => setting.heightOf([{ text }], room)
  const arrangement = readerSourceArrangement(setting)
  switch (arrangement.kind) {
    case 'text':
    case 'inlineMedia':
      return setting.heightOf(arrangement.pieces, width)
    case 'flow':
      return arrangement.lines.reduce((sum, { height }) => sum + height, 0)
    case 'literal':
      return textHeight(arrangement.text, arrangement.width)
    case 'floatingMedia': {
      const { height, beside, besideWidth, after } = arrangement.media
      // The higher of box and text counts: a picture of 120 beside text of 96, with 48 below,
      // gives 168.
      return Math.max(height, setting.heightOf(beside, besideWidth)) + setting.heightOf(after, width)
    }
    case 'media':
      return readerMediaStackHeight(setting, arrangement.placements, width)
    case 'rule':
      // A label that measures 0 leaves the band of 16.
      return textHeight(arrangement.label) || readerRuleBand
    case 'originalPage':
      return textHeight(arrangement.label)
    case 'vertical':
      // The longest column decides. With an `em` of 20, twelve cells take 12 * 28 = 336; the
      // leading 0 covers a block without columns.
      return Math.max(0, ...arrangement.columns.map(({ length }) => length)) * readerVerticalCellSize(setting)
    case 'columns':
      // This kind is only chosen with at least one text, as `Math.max` of nothing would be
      // -Infinity.
      return Math.max(...arrangement.texts.map((text) => textHeight(text, readerSourceColumnWidth(setting))))
    case 'fraction':
      return textHeight(arrangement.over) + readerRuleBand + textHeight(arrangement.under)
  }
}
