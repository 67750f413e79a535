/*
 * Holds what the page of one book shows and does: its detail, its chapters, the circle's reviews,
 * and reading, rating and deleting. The detail lives in the shared library session; load asks for
 * it there, and the computed signals pass it on to the page. Reviews are fetched separately, once
 * the circle may talk. While units are being translated, a timer calls load again and again, but
 * not while the app is in the background. Work that goes on after an await first checks whether
 * the page is still open.
 */
import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { PersonalLibraryBookDetail } from '../../api/own-books/library-book'
import type { PersonalLibraryReviewListResponse } from '../../api/own-books/library-circle'
import { openBookRate } from '../../common/comments/book-rate-sheet'
import { CircleComments } from '../../common/own-books/circle-comments'
import { deleteOwnBook } from '../../common/own-books/delete-book'
import { personalLibrarySession } from '../../common/own-books/personal-library-session'
import type { PersonalLibraryBookArgs } from '../../common/route-arguments/own-books-routes'
import { PersonalLibraryReaderArgs } from '../../common/route-arguments/personal-library-reader-args'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { bookContents } from './book-contents'

/** While the server translates, it is asked this often how far it is, in milliseconds. */
const translationInterval = 10_000

/** One of the reader's own books, or one that somebody shares with them. */
export class PersonalLibraryBookController extends PageController {
  readonly bookId: string
  private readonly library = find(personalLibrarySession)
  /**
   * Taken once with peek when the page opens. isLost compares it with the live generation, so a
   * later change marks the book as lost.
   */
  private readonly period = this.library.catalogue.generation.peek()
  private readonly loads = this.latest()
  private readonly circle: CircleComments
  private readonly reviewLoads = this.latest()
  private readonly heldReviews = signal<PersonalLibraryReviewListResponse | null>(null)
  private readonly isInFront = signal(true)
  private readonly isUnfolded = signal(false)
  readonly isDeleting = signal(false)
  private lastDetail: PersonalLibraryBookDetail | null = null

  constructor({ bookId }: PersonalLibraryBookArgs) {
    // Field initialisers run as soon as super returns, so canTalk, loadReviews and the other
    // fields written further down can be used from here on.
    super()
    this.bookId = bookId
    this.circle = new CircleComments(bookId)
    // Coming back to the front loads at once, since no timer ran in the meantime.
    const inFront = (isInFront: boolean) => () => {
      this.isInFront.value = isInFront
      if (isInFront) void this.load()
    }
    this.onClose(listenToLifecycle({ paused: inFront(false), resumed: inFront(true) }))
    this.followTranslation()
    this.watch(() => this.canTalk.value, this.loadReviews)
  }

  protected override onReady(): void {
    void this.library.catalogue.loadCapabilities()
    void this.load()
  }

  /** It was taken back or deleted, own books were switched off, or another account has signed in. */
  readonly isLost = computed(
    () => this.period !== this.library.catalogue.generation.value || this.library.catalogue.isLost(this.bookId),
  )

  /** A deleted book stays in sight until its page has gone. */
  readonly detail = computed(() => {
    // If the library no longer holds the detail, the last one known stands in. lastDetail is a
    // plain field and no signal, so writing it here doesn't set off another run.
    this.lastDetail = this.library.units.detailOf(this.bookId) ?? this.lastDetail
    return this.isLost.value ? null : this.lastDetail
  })

  /** Why there is nothing to show. */
  get failure() {
    return this.loads.failure
  }

  readonly contents = computed(() => {
    // Without a detail bookContents gets no units and no reading state, so readers of contents
    // needn't check for null.
    const { book, units = [] } = this.detail.value ?? {}
    return bookContents(units, book?.readingState ?? null)
  })

  readonly cover = computed(() => this.detail.value && this.library.pictures.coverOf(this.detail.value.book))
  readonly isOwner = computed(() => this.detail.value?.book.isOwner === true)
  readonly canShare = computed(() => this.isOwner.value && this.library.isSharingEnabled.value)

  get isFrontMatterShown() {
    return this.isUnfolded
  }

  /** Whether those who read the book together may talk of it. */
  readonly canTalk = computed(() => this.detail.value !== null && this.library.isShareCircleCommentsEnabled.value)

  get reviews(): ReadonlySignal<PersonalLibraryReviewListResponse | null> {
    return this.heldReviews
  }

  toggleFrontMatter = (): void => {
    this.isUnfolded.value = !this.isUnfolded.peek()
  }

  load = async (): Promise<void> => {
    const { units, offline, runBookRequest } = this.library
    offline.prioritizeBook(this.bookId)
    // Only a page with nothing to show waits for the copy on the device; later loads go straight
    // to the server.
    if (!this.detail.peek()) await units.cachedBookDetail(this.bookId)
    // The page may have closed, or the book may have been lost, while the cached copy was read.
    // The timer and the return to the front come through here as well.
    if (this.isClosed || this.isLost.peek()) return
    // The answer needs no handling here: detail reads it from library.units. loads keeps the busy
    // state and the failure.
    await this.loads.run(
      () => runBookRequest(this.bookId, () => units.fetchBookDetail(this.bookId)),
      () => {},
    )
  }

  /** The reader has asked for news, and hears when there are none to be had. */
  refresh = async (): Promise<void> => {
    await this.load()
    // Without a detail the page shows the failure in place of the book, so the toast is for a
    // reader who still has the older detail in view.
    if (this.failure.peek() && this.detail.peek()) VarnelToast.show(textNow(PersonalLibraryText).refreshFailed)
  }

  /** Without a chapter the book opens where the reader has left it. */
  read = async (place: PersonalLibraryReaderArgs['options'] = {}): Promise<void> => {
    await navigator.push('/shelf/personal-library/reader', new PersonalLibraryReaderArgs(this.bookId, place))
    // Both run side by side. A failed refresh is told by a toast, while loadReviews shows none.
    if (!this.isClosed) await Promise.all([this.refresh(), this.loadReviews()])
  }

  /** What the others see of the reader's own opinion, or a new one. */
  rate = async (): Promise<void> => {
    const { myRating, myReview } = this.reviews.peek() ?? {}
    const { reviewId: id, sourceBody, body } = myReview ?? {}
    // The sheet starts with sourceBody where there is one, and with body otherwise. A reader who
    // gave 4 stars without writing has no review id, so the sheet gets stars 4 and no review.
    const review = id ? { id, body: sourceBody ?? body ?? '', standing: 'published' as const } : undefined
    const { reviews } = this.circle
    await openBookRate(this.bookId, { stars: myRating ?? 0, review }, { reviews, closeWhen: this.isLost })
    if (!this.isClosed) await this.loadReviews()
  }

  delete = async (): Promise<void> => {
    const title = this.detail.peek()?.book.title ?? ''
    // The button shows that it is busy from the moment deleteOwnBook calls back, not from the tap.
    // The page closes only if the result says that the book is gone.
    const isGone = await deleteOwnBook(this.bookId, title, () => {
      this.isDeleting.value = true
    })
    this.isDeleting.value = false
    if (isGone) this.leave()
  }

  leave = (): void => navigator.closePageOf(this)

  /** Without an answer the card keeps what it shows. */
  private loadReviews = async (): Promise<void> => {
    // Called also after reading and rating, and when canTalk changes, so the check sits here and
    // not with the callers.
    if (!this.canTalk.peek()) return
    const { circle } = this
    await this.reviewLoads.show(circle.asking(circle.api.reviews(this.bookId)), (reviews) => {
      this.heldReviews.value = reviews
    })
  }

  /**
   * Each load sets the next timer indirectly. While it runs, loads.busy makes isAwaited false and
   * the timer is cleared; when it ends with units still in progress, isAwaited turns true and a
   * new wait of 10 seconds begins. An answer that takes 2 seconds thus puts 12 seconds between the
   * starts of two requests, and two timed requests never overlap. A refresh by hand restarts the
   * wait too. With no units in progress it stops.
   */
  private followTranslation(): void {
    let timer: ReturnType<typeof setTimeout> | undefined
    const isAwaited = () => {
      const { inProgressUnits = 0 } = this.detail.value?.currentTranslation?.progress ?? {}
      return this.isInFront.value && !this.loads.busy.value && inProgressUnits > 0
    }
    this.watch(isAwaited, (isWaiting) => {
      clearTimeout(timer)
      if (isWaiting) timer = setTimeout(this.load, translationInterval)
    })
    // A timer left running would call load for a page that has closed.
    this.onClose(() => clearTimeout(timer))
  }
}
