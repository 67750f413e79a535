import { computed, signal } from '@preact/signals'
import type { ReaderWorkReview } from '../../api/comments/comment'
import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { reviewWriting } from '../../common/comments/book-rate-sheet'
import type { ReviewsInSheet } from '../../common/comments/reader-paragraph-comment-sheet'
import { ReaderWorkReviewSession } from '../../common/comments/reader-work-review-session'
import type { BookDetailArguments } from '../../common/route-arguments/works-routes'
import { compareNewestFirst } from '../../core/newest-first'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'

export const bookReviewsSorts = ['mostHelpful', 'latest'] as const
type BookReviewsSort = (typeof bookReviewsSorts)[number]

/** What readers say of one work, and what the reader says. */
export class BookReviewsController extends PageController {
  readonly session: ReaderWorkReviewSession
  readonly writing: ReviewsInSheet
  readonly work = signal<ReaderWorkDetailResponse | null>(null)
  readonly sort = signal<BookReviewsSort>('mostHelpful')
  /** Reviews with so many stars; null for all. */
  readonly stars = signal<number | null>(null)
  /** What the reader wants to see in the list. */
  readonly justWrittenId = signal<string | null>(null)
  readonly details = this.latest()
  /** Stands in the bar from the start where the reader comes from the work's page. */
  readonly title
  /** A review stays where it is when the reader likes it. */
  private readonly likesAtFirst = new Map<string, number>()

  constructor({ workId, known }: BookDetailArguments) {
    super()
    this.title = computed(() => (this.work.value ?? known)?.title ?? '')
    this.session = new ReaderWorkReviewSession(this, workId)
    this.writing = reviewWriting(this.session, (isSent) => {
      void this.details.run(this.detail().ask, this.takeWork)
      // A new review has no likes yet and stands far below.
      if (isSent) this.justWrittenId.value = this.session.myReview.peek()?.reviewId ?? null
    })
    void this.loadWork()
  }

  loadWork = (): Promise<void> => this.details.show(this.detail(), this.takeWork)

  readonly reviews = computed((): readonly ReaderWorkReview[] => {
    const stars = this.stars.value
    const reviews = this.session.comments.items.value.filter(({ rating }) => stars === null || rating === stars)
    if (this.sort.value === 'latest') return reviews.sort((a, b) => compareNewestFirst(a.createdAt, b.createdAt))
    return reviews.sort((a, b) => this.helpfulness(b) - this.helpfulness(a))
  })

  selectSort = (sort: BookReviewsSort): void => {
    this.likesAtFirst.clear()
    this.sort.value = sort
  }

  /** Back leads from the replies to the reviews, and only then off the page. */
  override handleBack(): boolean {
    if (!this.session.replies.peek()) return false
    this.session.closeReplies()
    return true
  }

  private detail = () => find(readerWorkApi).workDetail(this.session.workId)

  private takeWork = (work: ReaderWorkDetailResponse): void => {
    this.work.value = work
  }

  private helpfulness({ reviewId, likeCount }: ReaderWorkReview): number {
    const known = this.likesAtFirst.get(reviewId) ?? likeCount
    this.likesAtFirst.set(reviewId, known)
    return known
  }
}
