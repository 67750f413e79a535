import { computed, signal } from '@preact/signals'
import type { ReaderCommentSubmission, ReaderWorkReview } from '../../api/comments/comment'
import type { ReaderWorkReviewListResponse } from '../../api/works/reader-work-api'
import type { Read } from '../../core/latest'
import type { PageController } from '../../navigation/page-controller'
import { backendMessageOr } from '../../net/backend-api-error'
import type { Failure } from '../../platform/failure'
import type { TakenText } from './comment-session'
import { lifeWithin, submissionList } from './listed-comments'
import { type ReviewSource, reviewsOfWork } from './review-source'
import { ThreadedCommentSession } from './threaded-comment-session'
import type { CommentText } from './written-comment'

/** Several pages may show the reviews of one work, and should agree on them. */
const openSessions = new Set<ReaderWorkReviewSession>()

/**
 * What readers say of one work, as far as the server's first page goes. The controller of the page that shows the reviews
 * makes it; it ends with the page. Reviews are written in the rating sheet: whoever opens that refreshes `comments` after it.
 */
export class ReaderWorkReviewSession extends ThreadedCommentSession<ReaderWorkReview> {
  private readonly answer = signal<ReaderWorkReviewListResponse | null>(null)

  constructor(
    owner: PageController,
    /** Or that of a book of the reader's own. */
    readonly workId: string,
    readonly reviews: ReviewSource = reviewsOfWork(workId),
  ) {
    const life = lifeWithin(owner)
    super(life, {
      source: reviews.actions,
      about: `review.${workId}`,
      idOf: ({ reviewId }) => reviewId,
      read: () => this.remember(reviews.list()),
      submissions: submissionList(life, reviews.submissions),
    })
    openSessions.add(this)
    life.onClose(() => openSessions.delete(this))
  }

  /** All reviews of the work, with those that are not listed. */
  readonly reviewCount = computed(() => {
    const { total = 0, items = [] } = this.answer.value ?? {}
    return Math.max(0, total - items.length) + this.comments.items.value.length
  })

  /** The reader's own stars, from 1 to 5. */
  readonly myRating = computed(() => this.answer.value?.myRating ?? null)

  /** The reader's own review, which may be missing from the list. */
  readonly myReview = computed(() => {
    const review = this.answer.value?.myReview
    return review ? (this.byId(review.reviewId) ?? review) : null
  })

  protected override holds({ parentId }: ReaderCommentSubmission): boolean {
    return parentId === null
  }

  protected override place(): Partial<ReaderCommentSubmission> {
    return {}
  }

  protected override async send(text: CommentText): Promise<TakenText> {
    if (!text.answers) throw new Error('Reviews are written in the rating sheet')
    return this.sendReply(text, text.answers)
  }

  protected override explainUnliked(failure: Failure): string {
    return backendMessageOr(failure, super.explainUnliked(failure))
  }

  protected override change(id: string, change: (review: ReaderWorkReview) => ReaderWorkReview): void {
    for (const session of this.sameWork()) session.comments.update(id, change)
  }

  protected override forget(id: string): void {
    const isPublic = this.byId(id) !== null || this.myReview.peek()?.reviewId === id
    for (const session of this.sameWork()) session.forgetHere(id)
    if (isPublic) this.reviews.onCounted?.(-1)
  }

  private forgetHere(id: string): void {
    const answer = this.answer.peek()
    if (answer?.myReview?.reviewId === id) {
      const isListed = answer.items.some(({ reviewId }) => reviewId === id)
      this.answer.value = { ...answer, myReview: null, total: answer.total - (isListed ? 0 : 1) }
    }
    super.forget(id)
  }

  private sameWork = () => [...openSessions].filter(({ workId }) => workId === this.workId)

  /** The server's answer says more than the list does. */
  private remember(read: Read<ReaderWorkReviewListResponse>): Read<readonly ReaderWorkReview[]> {
    const ask = async (isCurrent?: () => boolean) => {
      const answer = await read.ask(isCurrent)
      if (isCurrent?.() !== false) this.answer.value = answer
      return answer.items
    }
    return { kept: () => null, ask }
  }
}
