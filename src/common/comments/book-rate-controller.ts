import { computed, signal } from '@preact/signals'
import type { CommentReviewState } from '../../api/comments/comment'
import { readerRatingApi } from '../../api/ratings/reader-rating-api'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { Behavior } from '../../core/behavior'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { backendMessageOr } from '../../net/backend-api-error'
import { asFailure, type Failure } from '../../platform/failure'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { workCommentCountSession } from '../works/work-comment-counts'

export const maxReviewLength = 5000

/** A review of the reader's own, or one that still waits to be checked. */
export interface OwnReview {
  readonly id: string
  /** In the reader's own words. */
  readonly body: string
  /** Whether others see it as it is, an earlier version of it, or nothing yet. */
  readonly standing: 'published' | 'changed' | 'new'
}

export interface KnownRating {
  readonly stars?: number
  readonly review?: OwnReview
}

/**
 * The stars that a reader gives a work, and why. Opened without a review it first asks whether there is one, so that no
 * second one is written.
 */
export class BookRateController extends PageController {
  readonly stars = signal(0)
  readonly text = signal('')
  readonly review = signal<OwnReview | null>(null)
  readonly isPublishing = signal(false)
  readonly error = signal<VarnelInlineError | null>(null)
  private readonly api = find(readerWorkApi)
  private readonly lookups = this.latest()
  private readonly isFirstLookup = signal(true)
  /** Whether the server has told what there is; after a lost answer nobody knows. */
  private isSure = false
  private hasPickedStars = false
  private hasWritten = false

  constructor(
    private readonly workId: string,
    { stars = 0, review }: KnownRating = {},
  ) {
    super()
    this.stars.value = Math.min(5, Math.max(0, stars))
    this.text.value = review?.body ?? ''
    this.review.value = review ?? null
    this.isFirstLookup.value = !review
    void this.lookUp().then(() => {
      this.isFirstLookup.value = false
      const { value } = this.lookups.failure
      if (value) this.fail('回查已有评分或书评失败', value)
    })
  }

  readonly length = computed(() => ContentTextLimits.length(this.text.value))

  readonly canPublish = computed(() => {
    if (this.isPublishing.value || this.isFirstLookup.value || this.length.value > maxReviewLength) return false
    const hasText = this.text.value.trim() !== ''
    return hasText || (!this.review.value && this.stars.value > 0)
  })

  pickStars = (stars: number): void => {
    if (stars === this.stars.peek()) return
    this.hasPickedStars = true
    this.stars.value = stars
    this.error.value = null
  }

  /** The field tells that the reader has typed. */
  onWritten = (): void => {
    this.hasWritten = true
    this.error.value = null
  }

  /** Returns how the review stands; "none" for stars alone, and null when not all of it arrived. */
  publish = async (): Promise<CommentReviewState | 'none' | null> => {
    if (!this.canPublish.peek()) return null
    this.isPublishing.value = true
    this.error.value = null
    try {
      const score = this.stars.peek()
      if (score > 0) {
        await find(readerRatingApi).rate(this.workId, score)
        Behavior.track('rating_submit', { workId: this.workId, properties: { score } })
      }
      const body = this.text.peek().trim()
      return body === '' ? 'none' : await this.send(body)
    } catch (thrown) {
      this.fail('发布评分或书评失败', asFailure(thrown))
      return null
    } finally {
      this.isPublishing.value = false
    }
  }

  private async send(body: string): Promise<CommentReviewState> {
    if (!this.review.peek() && !this.isSure) await this.lookUp({ orFail: true })
    const review = this.review.peek()
    // Other stars for the same words are no change of the review.
    if (review?.standing === 'published' && review.body.trim() === body) return 'published'
    const state = review ? (await this.api.updateReview(review.id, body)).state : await this.create(body)
    const isNew = !review || review.standing === 'new'
    if (state === 'published' && isNew) find(workCommentCountSession).increment(this.workId)
    return state
  }

  private async create(body: string): Promise<CommentReviewState> {
    this.isSure = false
    const state = await this.api.createReview(this.workId, body)
    this.isSure = true
    const chars = ContentTextLimits.length(body)
    Behavior.track('comment_post', { workId: this.workId, properties: { target_type: 'work_review', chars } })
    return state
  }

  private async lookUp({ orFail = false } = {}): Promise<void> {
    const { workId } = this
    const ask = () =>
      Promise.all([
        this.api.workReviews(workId, 20).ask(),
        this.api.commentSubmissions({ targetType: 'work_comment', workId }).ask(),
      ])
    await this.lookups.run(ask, ([{ myRating, myReview }, submissions]) => {
      if (!this.hasPickedStars && this.stars.peek() === 0) this.stars.value = Math.min(5, myRating ?? 0)
      const waiting = submissions.find(({ parentId, editable }) => parentId === null && editable)
      const published = myReview?.reviewId ? myReview : null
      const body = waiting?.body ?? published?.sourceBody ?? published?.body ?? ''
      const id = waiting?.id ?? published?.reviewId
      const isPublic = published !== null || waiting?.isEdit === true
      if (id && !this.review.peek()) {
        this.review.value = { id, body, standing: !isPublic ? 'new' : waiting ? 'changed' : 'published' }
      }
      this.isSure = true
      if (!this.hasWritten && this.text.peek() === '') this.text.value = body
    })
    const failure = this.lookups.failure.peek()
    if (orFail && failure) throw failure
  }

  private fail(what: string, failure: Failure): void {
    developerLog('BookRateController', what, failure)
    this.error.value = backendMessageOr(failure, '') || (() => textNow(VarnelErrorText).requestFailed)
  }
}
