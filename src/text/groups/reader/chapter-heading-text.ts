import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelReaderChapterHeadingText extends texts('reader.chapterHeading', {
  headerImageLabel: plain,
  ordinal: format('chapter'),
}) {}
