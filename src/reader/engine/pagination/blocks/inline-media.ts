import type { TextPiece } from '../../layout/text-paragraph'
import { readerPictureAspect } from './source-media'
import type { ReaderSourceSetting } from './source-setting'

/** Whether a block's pictures stand in its lines like words. */
export const hasReaderInlineMedia = ({ block, sourceLayout }: ReaderSourceSetting): boolean =>
  block.format.blockKind === 'media_group' && sourceLayout?.role === 'inline'

/** Text and, for each picture, a box as high as the letters. */
export const readerInlineMediaPieces = ({ block, em }: ReaderSourceSetting): readonly TextPiece[] =>
  block.mediaRuns.map(({ image, text }) =>
    image
      ? { width: em * Math.min(Math.max(readerPictureAspect(image), 0.5), 3), height: em, align: 'middle' }
      : { text },
  )
