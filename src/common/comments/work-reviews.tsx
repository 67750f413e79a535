import { VarnelReaderParagraphCommentText } from '../../text/groups/reader/paragraph-comment-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { CommentList } from './comment-list'
import { CommentScroller } from './comment-scroller'
import type { ReviewsInSheet } from './reader-paragraph-comment-sheet'

interface WorkReviewsProps {
  readonly reviews: ReviewsInSheet
  readonly focusedId?: string | null
}

/** What readers say of the whole work, and the way to write a review. */
export function WorkReviews({ reviews, focusedId }: WorkReviewsProps) {
  const { session, onWrite, onEdit, onEditSubmission } = reviews
  const text = useText(VarnelReaderParagraphCommentText)
  return (
    <>
      <CommentScroller>
        <CommentList
          session={session}
          text={{ loadFailed: text.reviewLoadFailed, retry: text.retry, empty: text.reviewEmpty }}
          rowOf={(review) => ({
            pendingReplyCount: session.pendingRepliesTo(review.reviewId),
            onReply: () => void session.openReplies(review, true),
            onOpenReplies: () => void session.openReplies(review),
            onEdit: () => onEdit(review),
          })}
          onEditSubmission={onEditSubmission}
          tellsFailures
          focusedId={focusedId}
        />
      </CommentScroller>
      <VarnelButton label={text.writeReview} size="large" onPressed={onWrite} data-key="write-review" />
    </>
  )
}
