import type { ReaderIllustration } from '../../../api/reader/chapter/illustration'

/** The height of a line of pictures that stand for letters. */
const glyphHeight = 56

/** How tall a picture is drawn in a column; `maxHeight` of 0 sets no limit. */
export function readerIllustrationHeight(
  { width: pixelWidth, height: pixelHeight }: ReaderIllustration,
  isInlineGlyph: boolean,
  maxHeight: number,
  width: number,
): number {
  if (width <= 0) return 0
  const limit = maxHeight > 0 ? maxHeight : Number.POSITIVE_INFINITY
  if (isInlineGlyph) return Math.min(pixelHeight >= 1 ? pixelHeight : glyphHeight, limit, glyphHeight)
  const aspect = pixelWidth >= 1 && pixelHeight >= 1 ? pixelWidth / pixelHeight : 0.75
  return Math.min(width / aspect, limit)
}
