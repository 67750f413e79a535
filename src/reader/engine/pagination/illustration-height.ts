import type { ReaderIllustration } from '../../../api/reader/chapter/illustration'

/** Width by height; a picture of unknown size counts as upright. */
export const readerPictureAspect = ({ width, height }: ReaderIllustration): number =>
  width > 0 && height > 0 ? width / height : 0.75

/** The height of a line of pictures that stand for letters. */
const glyphHeight = 56

/** How tall a picture is drawn in a column; `maxHeight` of 0 sets no limit. */
export function readerIllustrationHeight(
  illustration: ReaderIllustration,
  isInlineGlyph: boolean,
  maxHeight: number,
  width: number,
): number {
  if (width <= 0) return 0
  const limit = maxHeight > 0 ? maxHeight : Number.POSITIVE_INFINITY
  if (isInlineGlyph) return Math.min(illustration.height || glyphHeight, limit, glyphHeight)
  return Math.min(width / readerPictureAspect(illustration), limit)
}
