import { compact } from '../../placeholders'
import { format } from '../../text-kinds'
import { texts } from '../../texts'

/** What a button with a number says of it. Apart from the Me tab's other texts, since home has such a button too. */
export class VarnelUnreadText extends texts('pages.profile.header', {
  unreadSemanticLabel: format(compact('count')),
}) {}
