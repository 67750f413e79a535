import { computed, type Signal, signal } from '@preact/signals'
import type { CommentReviewState } from '../../api/comments/comment'
import { developerLog } from '../../core/developer-log'
import { PageController } from '../../navigation/page-controller'
import { insistently } from '../../net/sent'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow } from '../../text/use-text'
import { Sending } from '../sending/sending'
import { typedText } from '../sending/typed-text'
import { type ReviewSource, reviewsOfWork } from './review-source'

export const maxReviewLength = 5000

/** A review of the reader's own, or one that still waits to be checked. */
export interface OwnReview {
  readonly id: string
  /** In the reader's own words. */
  readonly body: string
  /** Whether others see it as it is, an earlier version of it, or nothing yet. */
  readonly standing: 'published' | 'changed' | 'new'
}

interface Rating {
  /** From 1 to 5; 0 leaves the stars as they are. */
  readonly score: number
  readonly body: string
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
  readonly text: Signal<string>
  readonly review = signal<OwnReview | null>(null)
  readonly sending = new Sending<Rating, CommentReviewState | 'none'>('BookRateController', {
    send: (rating) => this.send(rating),
    find: (rating) => this.findSent(rating),
    explain: () => (this.hasRated ? textNow(PersonalLibraryText).reviewRatingSaved : null),
    failed: () => textNow(VarnelErrorText).requestFailed,
  })
  /** The stars of the last try have arrived, whatever became of its words. */
  private hasRated = false
  private readonly lookups = this.latest()
  private readonly isFirstLookup = signal(true)
  /** Whether the server has told what there is; after a lost answer nobody knows. */
  private isSure = false
  private hasPickedStars: boolean
  private hasWritten: boolean
  /** What the reader has written and picked here before and not sent. */
  private readonly draft: Signal<string>
  private readonly draftStars: Signal<string>

  constructor(
    /** Or that of a book of the reader's own. */
    workId: string,
    { stars = 0, review }: KnownRating = {},
    private readonly reviews: ReviewSource = reviewsOfWork(workId),
  ) {
    super()
    this.draft = typedText(`review.${workId}`)
    this.draftStars = typedText(`review-stars.${workId}`)
    const picked = Number(this.draftStars.peek())
    this.hasPickedStars = picked > 0
    this.stars.value = picked || Math.min(5, Math.max(0, stars))
    this.hasWritten = this.draft.peek() !== ''
    this.text = signal(this.draft.peek() || (review?.body ?? ''))
    this.review.value = review ?? null
    this.isFirstLookup.value = !review
    void this.lookUp().then(() => {
      this.isFirstLookup.value = false
      const { value } = this.lookups.failure
      if (value) developerLog('BookRateController', '回查已有评分或书评失败', value)
    })
  }

  readonly length = computed(() => ContentTextLimits.length(this.text.value))

  readonly canPublish = computed(() => {
    if (this.sending.isBusy.value || this.isFirstLookup.value || this.length.value > maxReviewLength) return false
    const hasText = this.text.value.trim() !== ''
    return hasText || (!this.review.value && this.stars.value > 0)
  })

  pickStars = (stars: number): void => {
    if (stars === this.stars.peek()) return
    this.hasPickedStars = true
    this.stars.value = stars
    this.draftStars.value = `${stars}`
    this.sending.forgetError()
  }

  /** The field tells that the reader has typed. */
  onWritten = (): void => {
    this.hasWritten = true
    this.draft.value = this.text.peek()
    this.sending.forgetError()
  }

  /** Returns how the review stands; "none" for stars alone, and null when not all of it has arrived. */
  publish = async (): Promise<CommentReviewState | 'none' | null> => {
    if (!this.canPublish.peek()) return null
    const isSameRating = this.review.peek() !== null && !this.hasPickedStars
    const score = isSameRating ? 0 : this.stars.peek()
    const sent = await this.sending.run({ score, body: this.text.peek().trim() })
    if (sent?.end !== 'done') return null
    this.draft.value = ''
    this.draftStars.value = ''
    return sent.answer
  }

  private async send({ score, body }: Rating): Promise<CommentReviewState | 'none'> {
    this.hasRated = false
    if (score > 0) {
      await insistently(() => this.reviews.rate(score))
      this.hasRated = true
    }
    if (body === '') return 'none'
    if (!this.review.peek() && !this.isSure) await this.lookUp({ orFail: true })
    const review = this.review.peek()
    // Other stars for the same words are no change of the review.
    if (review?.standing === 'published' && review.body.trim() === body) return 'published'
    const state = review ? (await this.reviews.actions.update(review.id, body)).state : await this.create(body)
    this.count(state, review)
    return state
  }

  /** A reader has one review of a work at most. */
  private async findSent({ score, body }: Rating): Promise<CommentReviewState | 'none' | null> {
    const before = this.review.peek()
    const { myRating, review, state } = await this.readOwn()
    if (score > 0 && myRating !== score) return null
    if (body === '') return 'none'
    if (review?.body.trim() !== body) return null
    this.count(state, before)
    return state
  }

  private count(state: CommentReviewState, before: OwnReview | null): void {
    const isNew = !before || before.standing === 'new'
    if (state === 'published' && isNew) this.reviews.onCounted?.(1)
  }

  private async create(body: string): Promise<CommentReviewState> {
    this.isSure = false
    const state = await this.reviews.create(body)
    this.isSure = true
    return state
  }

  private async lookUp({ orFail = false } = {}): Promise<void> {
    await this.lookups.run(this.readOwn, ({ myRating, review }) => {
      if (!this.hasPickedStars && this.stars.peek() === 0) this.stars.value = Math.min(5, myRating ?? 0)
      this.review.value ??= review
      this.isSure = true
      if (!this.hasWritten && this.text.peek() === '') this.text.value = review?.body ?? ''
    })
    const failure = this.lookups.failure.peek()
    if (orFail && failure) throw failure
  }

  /** What the server has of this reader. */
  private readonly readOwn = async () => {
    const { reviews } = this
    const [{ myRating, myReview }, submissions] = await Promise.all([reviews.list().ask(), reviews.submissions().ask()])
    const waiting = submissions.find(({ parentId, editable }) => parentId === null && editable)
    const published = myReview?.reviewId ? myReview : null
    const body = waiting?.body ?? published?.sourceBody ?? published?.body ?? ''
    const id = waiting?.id ?? published?.reviewId
    const isPublic = published !== null || waiting?.isEdit === true
    const standing = !isPublic ? 'new' : waiting ? 'changed' : 'published'
    const review: OwnReview | null = id ? { id, body, standing } : null
    return { myRating, review, state: waiting?.state ?? ('published' as const) }
  }
}
