import { choice } from '../../choice'
import { at, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelMyWorksPageText extends texts('pages.profileMyWorks', {
  title: plain,
  back: plain,
  chapters: plural('count'),
  itemSemanticLabel: format('title', 'status', 'chapters'),
  statusLabel: at(
    'status',
    choice(['draft', 'approved', 'published', 'archived', 'deleted', 'rejected', 'reviewing'], { otherwise: null }),
  ),
}) {}
