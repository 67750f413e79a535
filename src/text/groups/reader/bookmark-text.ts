import { plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelReaderBookmarkText extends texts('reader.bookmark', {
  add: plain,
  remove: plain,
  added: plain,
  removed: plain,
  failed: plain,
}) {}
