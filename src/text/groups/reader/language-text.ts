import { plain } from '../../text-kinds'
import { texts } from '../../texts'

/** The choice among a book's languages. */
export class VarnelReaderLanguageText extends texts('reader.language', {
  current: plain,
  semanticLabel: plain,
}) {}
