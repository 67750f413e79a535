import { choice } from '../../choice'
import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Reports and blocked people. */
export class SafetyText extends texts('safety', {
  title: plain,
  back: plain,
  refresh: plain,
  report: plain,
  reason: plain,
  details: plain,
  submit: plain,
  submitted: plain,
  failed: plain,
  unknown: plain,
  records: plain,
  emptyReports: plain,
  block: plain,
  unblock: plain,
  blockDescription: plain,
  blocked: plain,
  emptyBlocked: plain,
  account: format('id'),
  /** What is reported; comments come in many kinds. */
  target: choice(
    {
      work: 'work',
      user: 'user',
      collection: 'collection',
      essay: 'essay',
      collection_discussion_post: 'discussionPost',
      direct_message: 'directMessage',
    },
    { otherwise: 'comment' },
  ),
  reasonLabel: at(
    '*',
    choice(['sexual_content', 'violence', 'harassment', 'hate', 'child_safety', 'copyright', 'spam', 'other']),
  ),
  /** Where a report stands. */
  state: at(
    '*',
    /** `open`: a report that has arrived and that nobody has looked at yet. */
    choice(['open', 'reviewing', 'resolved', 'dismissed', 'content_removed', 'user_disabled'], {
      otherwise: 'statusUnknown',
    }),
  ),
}) {}
