import { choice } from '../../choice'
import { at, format, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** Where an author's work stands, as the server and the review of it say. */
export const workStatuses = ['draft', 'approved', 'published', 'archived', 'deleted', 'rejected', 'reviewing'] as const

export class VarnelMyWorksPageText extends texts('pages.profileMyWorks', {
  chapters: plural('count'),
  itemSemanticLabel: format('title', 'status', 'chapters'),
  statusLabel: at('status', choice(workStatuses, { otherwise: null })),
}) {}
