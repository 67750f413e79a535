import type { ReaderCommentSubmission } from '../../api/comments/comment'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { useText } from '../../text/use-text'
import { VarnelCommentItem } from './varnel-comment-item'
import { VarnelCommentPost } from './varnel-comment-post'

interface CommentSubmissionItemProps {
  readonly submission: ReaderCommentSubmission
  /** Looks like a post of a discussion rather than like a comment. */
  readonly isPost?: boolean
  readonly onEdit?: () => void
  readonly onDelete?: () => void
}

/** What the reader wrote and others don't see yet, with how it stands. */
export function CommentSubmissionItem({ submission, isPost, onEdit, onDelete }: CommentSubmissionItemProps) {
  const text = useText(VarnelCommentItemText)
  const { id, body, sourceLocale, createdAt, editable } = submission
  const Item = isPost ? VarnelCommentPost : VarnelCommentItem
  return (
    <Item
      authorName={text.badgeSelf}
      body={body}
      sourceLocale={sourceLocale}
      createdAt={createdAt}
      {...standing(submission, text)}
      onEdit={editable ? onEdit : undefined}
      onDelete={onDelete}
      data-key={`comment-submission-${id}`}
    />
  )
}

function standing({ state, isEdit, reviewReasonCategory }: ReaderCommentSubmission, text: VarnelCommentItemText) {
  if (state === 'pending') {
    return isEdit
      ? { badge: text.editPendingBadge, notice: text.editPendingNotice }
      : { badge: text.reviewPending, notice: text.reviewPendingNotice }
  }
  const isAgainstRules = reviewReasonCategory === 'policy_violation'
  return isEdit
    ? {
        badge: text.editRejectedBadge,
        notice: isAgainstRules ? text.editRejectedPolicyNotice : text.editRejectedNotice,
      }
    : {
        badge: text.reviewRejected,
        notice: isAgainstRules ? text.reviewRejectedPolicyNotice : text.reviewRejectedNotice,
      }
}
