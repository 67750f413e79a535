/*
 * Splits a block into a box, holding a picture or an enlarged first letter, the text beside that
 * box and the text that goes on below it. Both cases settle the size of the box first and then
 * share one step, which lays the text out in the narrower room and cuts it after the first line
 * that reaches the lower edge of the box. Measuring and drawing can both start from the resulting
 * pieces and sizes. A block that fits neither case gives null.
 */
import type { ReaderIllustration } from '../../../api/reader/chapter/illustration'
import { firstGrapheme } from '../../../core/graphemes'
import { measureText } from '../layout/text-layout'
import type { TextPiece } from '../layout/text-paragraph'
import { readerPictureAspect } from '../pagination/illustration-height'
import { afterLineFeed } from '../pagination/slice-start'
import { readerSourceLineHeight } from '../typography/paragraph-space'
import type { ReaderSourceSetting } from './source-setting'

/** A picture or a large first letter with text beside it, and the rest of the text below. */
export interface ReaderFloatingMedia extends TextAround {
  /** Either a picture or a letter. */
  readonly image: ReaderIllustration | null
  readonly initial: readonly TextPiece[] | null
  readonly width: number
  readonly height: number
  readonly isAtEnd: boolean
}

interface TextAround {
  readonly beside: readonly TextPiece[]
  readonly besideWidth: number
  readonly after: readonly TextPiece[]
}

/** Between the picture and the text beside it. */
export const readerFloatingGap = 8
/**
 * The box takes at most this share of the width: 126 pixels out of 300.
 */
const mostOfWidth = 0.42

export function readerFloatingMedia(setting: ReaderSourceSetting): ReaderFloatingMedia | null {
  const { blockKind } = setting.block.format
  if (blockKind === 'text_drop_cap') return dropCap(setting)
  return blockKind === 'media_group' ? floatedImage(setting) : null
}

function dropCap(setting: ReaderSourceSetting): ReaderFloatingMedia | null {
  const { block, style, layout } = setting
  // One visible character can span several code units, so the offsets below go by `letter.length`
  // and not by 1.
  const letter = firstGrapheme(block.blockText)
  if (letter === '') return null
  const large = { ...style, fontSize: 3 * (style.fontSize ?? 16), lineHeight: 1, fontWeight: 600 }
  const paragraph = setting.paragraph([{ text: letter }], setting.width, large)
  const size = measureText(layout, paragraph, ({ width, height }) => ({ width, height }))
  const width = Math.min(setting.width * mostOfWidth, size.width)
  // `textAround` counts from behind the letter, `sourcePieces` from the start of the block. After
  // a letter of length 1, the range 0 to 40 becomes 1 to 41.
  const rest = (start: number, end: number) => setting.sourcePieces(letter.length + start, letter.length + end)
  return {
    image: null,
    initial: [{ text: letter, style: large }],
    width,
    height: size.height,
    isAtEnd: false,
    ...textAround(setting, { width, height: size.height }, block.blockText.slice(letter.length), rest),
  }
}

function floatedImage(setting: ReaderSourceSetting): ReaderFloatingMedia | null {
  const { block, baseStyle, em, textScale, sourceLayout } = setting
  const role = sourceLayout?.role
  const images = block.mediaRuns.flatMap((run) => (run.image ? [run.image] : []))
  const [image] = images
  // With several pictures there is no single box for text to run past; null lets
  // `readerSourceArrangement` go on to its other kinds.
  if (!image || images.length > 1) return null
  if (role !== 'float_start' && role !== 'float_end' && role !== 'drop_cap') return null
  const aspect = readerPictureAspect(image)
  const size = role === 'drop_cap' ? 3 * readerSourceLineHeight(baseStyle, textScale) : 9 * em
  const width = Math.min(setting.width * mostOfWidth, size * aspect)
  // Taken from the capped width, so the picture keeps its shape. With an `em` of 16, an aspect of
  // 2 and a width of 300, 288 is cut to 126 and the height becomes 63.
  const height = width / aspect
  const text = block.mediaRuns.map((run) => run.text).join('')
  return {
    image,
    initial: null,
    width,
    height,
    isAtEnd: role === 'float_end',
    ...textAround(setting, { width, height }, text, (start, end) => [{ text: text.slice(start, end) }]),
  }
}

/** Parts a text where it has passed the box that it stands beside. */
function textAround(
  setting: ReaderSourceSetting,
  box: { readonly width: number; readonly height: number },
  text: string,
  piecesOf: (start: number, end: number) => readonly TextPiece[],
): TextAround {
  const besideWidth = Math.max(1, setting.width - box.width - readerFloatingGap)
  const paragraph = setting.paragraph(piecesOf(0, text.length), besideWidth)
  const end = measureText(setting.layout, paragraph, (laidOut) => {
    // Lines are a fraction of a pixel lower than reckoned: three of them do pass a box of three lines.
    const line = laidOut.lines.findIndex(({ top, height }) => top + height >= box.height - 1)
    // If no line reaches the edge, the whole text stays beside the box and the range for `after`
    // is empty.
    return line < 0 ? text.length : afterLineFeed(text, laidOut.lineEnd(line))
  })
  return { beside: piecesOf(0, end), besideWidth, after: piecesOf(end, text.length) }
}
