import { choice } from '../../choice'
import { at, format, plural } from '../../text-kinds'
import { texts } from '../../texts'
import { workStatuses } from './work-statuses'

export class VarnelMyWorksPageText extends texts('pages.profileMyWorks', {
  chapters: plural('count'),
  itemSemanticLabel: format('title', 'status', 'chapters'),
  statusLabel: at('status', choice(workStatuses, { otherwise: null })),
}) {}
