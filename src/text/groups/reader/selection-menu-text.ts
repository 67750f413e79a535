import { plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelReaderSelectionMenuText extends texts('reader.selectionMenu', {
  comment: plain,
  correction: plain,
  more: plain,
  note: plain,
  report: plain,
  share: plain,
}) {}
