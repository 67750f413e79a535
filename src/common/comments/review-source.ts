import type { CommentReviewState, ReaderCommentSubmission } from '../../api/comments/comment'
import { readerRatingApi } from '../../api/ratings/reader-rating-api'
import { type ReaderWorkApi, type ReaderWorkReviewListResponse, readerWorkApi } from '../../api/works/reader-work-api'
import { Behavior } from '../../core/behavior'
import type { Read } from '../../core/latest'
import { find } from '../../core/registry'
import { ContentTextLimits } from '../../text/content-text-limits'
import { workCommentCountSession } from '../works/work-comment-counts'
import { type CommentReplySource, workReviewSource } from './comment-reply-source'

/** How the server is asked for the reviews of one kind of book, and told of new ones. */
export interface ReviewSource {
  /** What can be done with one of them. */
  readonly actions: CommentReplySource
  readonly list: () => Read<ReaderWorkReviewListResponse>
  readonly submissions: () => Read<readonly ReaderCommentSubmission[]>
  /** From 1 to 5 stars. */
  readonly rate: (stars: number) => Promise<void>
  readonly create: (body: string) => Promise<CommentReviewState>
  /** Others see one review more, or one fewer. */
  readonly onCounted?: (change: 1 | -1) => void
}

const firstPage = 20

export const reviewsOfWork = (workId: string, api: ReaderWorkApi = find(readerWorkApi)): ReviewSource => ({
  actions: workReviewSource(api, workId),
  list: () => api.workReviews(workId, firstPage),
  submissions: () => api.commentSubmissions({ targetType: 'work_comment', workId }),
  rate: async (score) => {
    await find(readerRatingApi).rate(workId, score)
    Behavior.track('rating_submit', { workId, properties: { score } })
  },
  create: async (body) => {
    const state = await api.createReview(workId, body)
    const chars = ContentTextLimits.length(body)
    Behavior.track('comment_post', { workId, properties: { target_type: 'work_review', chars } })
    return state
  },
  onCounted: (change) => {
    const counts = find(workCommentCountSession)
    if (change > 0) counts.increment(workId)
    else counts.decrement(workId)
  },
})
