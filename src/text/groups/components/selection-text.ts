import { plain } from '../../text-kinds'
import { texts } from '../../texts'

/** The menu over selected text. */
export class VarnelSelectionText extends texts('components.selection', {
  copy: plain,
  cut: plain,
  paste: plain,
  selectAll: plain,
}) {}
