import type { ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import { find } from '../../../core/registry'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { i18nService } from '../../../text/i18n-service'
import { uiTextStyle } from '../../look/design-text-style'
import type { TextDirection } from '../../look/text-style'
import { linePlay } from '../layout/text-css'
import { measureTexts, type TextLayout } from '../layout/text-layout'
import { readerSourceLineHeight } from '../typography/paragraph-space'

/** Insets of a card between paragraphs, and the gap between its lines. */
export const readerNoteCardSpace = { sides: 12, ends: 8, gap: 4 } as const

/** The heights of notes that stand as cards between paragraphs, in a column of this width. */
export function measureReaderNoteHeights(
  notes: readonly ReaderInlineAnnotation[],
  direction: TextDirection,
  textScale: number,
  width: number,
  layout: TextLayout,
): readonly number[] {
  if (notes.length === 0) return []
  const { sides, ends, gap } = readerNoteCardSpace
  const text = new VarnelReaderPageText(find(i18nService).catalog.peek())
  const style = uiTextStyle('text4', 400)
  // Cards are drawn by plain elements, whose lines have no play.
  const room = Math.max(1, width - 2 * sides) - linePlay
  const setting = { style, direction, align: 'start', width: room, textScale } as const
  const parts = notes.map((note) => {
    const source = note.sourceCounterpart
    return [
      ...(source === null ? [] : [text.noteSource({ text: source })]),
      ...(note.summary === '' ? [] : [note.summary]),
    ]
  })
  const paragraphs = parts.flat().map((part) => ({ ...setting, pieces: [{ text: part }] }))
  const frame = readerSourceLineHeight(uiTextStyle('text5', 700), textScale) + 2 * ends
  return measureTexts(layout, paragraphs, (texts) => {
    let next = 0
    return parts.map((lines) => lines.reduce((height) => height + gap + texts[next++]!.height, frame))
  })
}
