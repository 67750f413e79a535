/*
 * Reckons a block's height without drawing it, from its format, its text and the reader's text
 * metrics. The format is sorted into a kind first, and each kind then adds up measured text,
 * single line heights and fixed spaces from one shared table. Blocks of the source layout go to a
 * reckoning of their own. The components that draw links take their insets from the same table, so
 * a number changed there moves the measured and the drawn block together.
 */
import { serifTextStyle, uiTextStyle } from '../../look/design-text-style'
import type { TextStyle } from '../../look/text-style'
import { measureText, type TextLayout } from '../layout/text-layout'
import { readerSourceLineHeight } from '../typography/paragraph-space'
import type { ReaderTextMetrics } from '../values/text-metrics'
import { readerBlockKind, readerInternalJumpShowsBody, readerTableHasTranslatedBody } from './block-kind'
import { readerSourceBlockHeight } from './source-block-height'
import type { ReaderSourceBlock } from './source-setting'
import { layOutReaderTable } from './table-layout'

/** Insets, gaps and rows that the cards of blocks are drawn with. */
export const readerBlockSpace = {
  cardSides: 16,
  cardEnds: 12,
  border: 1,
  /** Between the lines of a card. */
  gap: 8,
  /** The row that switches a table between source and translation. */
  toggle: 28,
  pillEnds: 8,
  /** Between a jump's text and its pill. */
  abovePill: 12,
} as const

/** The height that a page keeps for a block. Tables and arrangements of the source edition scroll beyond `maxHeight`. */
export function measureReaderTypographyBlockHeight(
  block: ReaderSourceBlock,
  metrics: ReaderTextMetrics,
  maxHeight: number,
  layout: TextLayout,
): number {
  const { width, textScale, textDirection, baseStyle } = metrics
  const { locale } = baseStyle
  const { cardSides, cardEnds, border, gap, toggle, pillEnds, abovePill } = readerBlockSpace
  const found = readerBlockKind(block.format)
  // Without room, or for a format of no special kind, the answer is 0 and nothing gets laid out.
  if (width <= 0 || !found) return 0
  if (found.kind === 'sourceLayout') return Math.min(maxHeight, readerSourceBlockHeight(block, metrics, layout))

  // The insets can exceed a narrow width: 20 - 2 * 16 is -12, and the floor of 1 keeps the room
  // positive.
  const innerWidth = Math.max(1, width - 2 * cardSides)
  const frame = 2 * cardEnds + 2 * border
  const lineOf = (style: TextStyle) => readerSourceLineHeight(style, textScale)
  const heightOf = (text: string, style: TextStyle, room: number, maxLines?: number) => {
    const setting = { style, direction: textDirection, align: 'start', width: room, textScale, maxLines } as const
    return measureText(layout, { ...setting, pieces: [{ text }] }, ({ height }) => height)
  }
  const body = block.blockText.trim()
  switch (found.kind) {
    case 'internalJump': {
      const pill = lineOf(uiTextStyle('text5', 500)) + 2 * pillEnds + 2 * border
      if (!readerInternalJumpShowsBody(body, found.link)) return pill
      return heightOf(body, baseStyle, width) + abovePill + pill
    }
    case 'externalMedia': {
      // The limit of two lines has to match the card that is drawn, or a long label would be
      // measured higher than it shows.
      const label = heightOf(found.link.label.trim() || body, serifTextStyle('text5', 400, locale), innerWidth, 2)
      return label + gap + lineOf(uiTextStyle('text5', 500)) + frame
    }
    case 'table': {
      const { offsets } = layOutReaderTable(found.table, { textDirection, textScale, locale }, innerWidth, layout)
      const caption = found.table.caption === null ? 0 : lineOf(serifTextStyle('text5', 400, locale)) + gap
      // Switching takes 28 + 8 = 36 pixels above the table, counted before the sum is held to
      // `maxHeight`.
      const toggleRow = readerTableHasTranslatedBody(found.table, body) ? toggle + gap : 0
      return Math.min(maxHeight, toggleRow + caption + offsets.at(-1)! + frame)
    }
  }
}
