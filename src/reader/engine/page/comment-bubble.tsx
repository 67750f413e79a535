import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import { VarnelFormat } from '../../../text/format'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { useText } from '../../../text/use-text'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import styles from './trailing-boxes.module.css'

interface ReaderParagraphCommentBubbleProps {
  readonly badge: ReaderParagraphCommentBadge
  readonly count: number
  /** Without it the bubble only tells the number. */
  readonly onTap?: (badge: ReaderParagraphCommentBadge) => void
}

/** How many comments readers left on a paragraph, behind its last words. */
export function ReaderParagraphCommentBubble({ badge, count, onTap }: ReaderParagraphCommentBubbleProps) {
  const text = useText(VarnelReaderPageText)
  const content = (
    <span class={styles.capsule} aria-hidden="true">
      <VarnelIcon name="comment" size={12} color="var(--reader-text-secondary)" />
      {VarnelFormat.count(count)}
    </span>
  )
  const attributes = {
    class: styles.bubble,
    'aria-label': text.comments(count),
    'data-key': `reader-comment-bubble-${badge.paragraphIndex}`,
  }
  return onTap ? (
    <button {...attributes} type="button" onClick={() => onTap(badge)}>
      {content}
    </button>
  ) : (
    <span {...attributes} role="img">
      {content}
    </span>
  )
}
