import { choice, openChoice } from '../../choice'
import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

const discussionStatuses = [
  'notOpen',
  'pending',
  'open',
  'rejected',
  'pausedNotPublic',
  'closedByOwner',
  'closedByOperator',
] as const
type DiscussionStatus = (typeof discussionStatuses)[number]

const nextSteps = {
  pending: 'pending',
  rejected: 'reapply',
  closedByOperator: 'reapply',
  pausedNotPublic: 'paused',
  open: null,
  closedByOwner: null,
} as const

/** Asking to open a booklist's discussion, and how that stands. */
export class VarnelBooklistDiscussionOpeningText extends texts('pages.booklistDetail.discussionOpening', {
  /** "12 books of 10, done": one line for each thing a booklist needs first. */
  thresholdLine: at(
    'threshold',
    choice(['items', 'subscribers', 'shares'], { of: format('current', 'target', 'progress') }),
  ),
  title: plain,
  apply: plain,
  applyFailed: plain,
  reapply: plain,
  loadFailed: plain,
  retry: plain,
  note: format('note'),
  thresholdMet: at('threshold.met'),
  thresholdGap: at('threshold.gap', format('count')),
  status: choice(discussionStatuses),
  hint: choice(['notPublic', 'notOpen', 'pending', 'reapply', 'paused']),
  rejectReason: openChoice({ otherwise: 'other' }),
  closeReason: openChoice({ otherwise: 'other' }),
}) {
  threshold(kind: 'items' | 'subscribers' | 'shares', current: number, target: number, isMet: boolean): string {
    const progress = isMet ? this.thresholdMet : this.thresholdGap({ count: target - current })
    return this.thresholdLine(kind, { current, target, progress })
  }

  /** What its owner can do next; null when there is nothing to do. */
  hintFor(status: DiscussionStatus, isBlockedAsPrivate: boolean): string | null {
    if (status === 'notOpen') return this.hint(isBlockedAsPrivate ? 'notPublic' : 'notOpen')
    const hint = nextSteps[status]
    return hint ? this.hint(hint) : null
  }
}
