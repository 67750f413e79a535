import { computed, signal } from '@preact/signals'
import type { ReaderWorkReview } from '../../api/comments/comment'
import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import { isTranslated, readerWorkApi, type SimilarBooks } from '../../api/works/reader-work-api'
import { TippableWorks } from '../../common/coins/tippable-works'
import { requireAccount } from '../../common/guest/guest-gate'
import { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { BookDetailArguments, type KnownWork } from '../../common/route-arguments/works-routes'
import { shareWork } from '../../common/share'
import { bookshelfSession } from '../../common/shelf/bookshelf-session'
import { followSession } from '../../common/users/follow-session'
import { workCommentCountSession } from '../../common/works/work-comment-counts'
import { Behavior } from '../../core/behavior'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { SignalSet } from '../../core/signal-set'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError, backendMessageOr, isGatewayPage } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { openLink } from '../../platform/open-link'
import { VarnelFormat } from '../../text/format'
import { VarnelBookAttributionText } from '../../text/groups/book-detail/book-attribution-text'
import { i18nService } from '../../text/i18n-service'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { WorkRightsMode } from './work-rights-controller'
import { openWorkRights } from './work-rights-sheet'

const previewedReviews = 2

/** One work, what others say of it, and what is like it. Each of the three loads and fails for itself. */
export class BookDetailController extends PageController {
  readonly workId: string
  readonly isInSheet: boolean
  /** What the reader came with; it shows until the work has loaded. */
  readonly known: KnownWork | null
  readonly work = signal<ReaderWorkDetailResponse | null>(null)
  readonly reviews = signal<readonly ReaderWorkReview[] | null>(null)
  /** Reviews that show the words they were written in. */
  readonly originals = new SignalSet<string>()
  readonly translatedLocales = signal<readonly string[] | null>(null)
  readonly isEditionOpen = signal(false)
  readonly tips = new TippableWorks(this.latest())
  readonly reviewLoads = this.latest()
  private readonly workLoads = this.latest()
  private readonly similarLoads = this.latest()
  readonly localeLoads = this.latest()
  private readonly similar = signal<SimilarBooks | null>(null)
  private readonly api = find(readerWorkApi)
  private readonly shelf = find(bookshelfSession)
  private readonly commentCounts = find(workCommentCountSession)
  private readonly follows = find(followSession)
  private hasToldView = false

  constructor({ workId, isInSheet, known }: BookDetailArguments) {
    super()
    this.known = known ?? null
    this.workId = workId
    this.isInSheet = isInSheet ?? false
    // Before the load, which shows at once what the device has kept.
    this.watch(
      () => this.work.value,
      (work) => this.tips.set(work ? [work] : []),
    )
    this.load()
    // The server writes titles and summaries in the language of the interface.
    this.watch(
      () => find(i18nService).localeTag.value,
      () => {
        this.work.value = null
        this.reviews.value = null
        this.similar.value = null
        this.load()
      },
    )
    // Some of what is shown, such as the reader's own stars, belongs to the former account.
    this.workLoads.onAccountChange(() => this.load(true))
  }

  protected override onReady(): void {
    navigator.prepare('/reader')
  }

  /** Trying again brings back nothing that has been taken away, and what the device has kept of it doesn't count. */
  readonly isGone = computed(() => {
    const { value } = this.workLoads.failure
    if (!(value instanceof BackendApiError) || isGatewayPage(value.payload)) return false
    return value.httpStatus !== 401 && refusals.includes(value.httpStatus)
  })

  /** Why there is nothing to show; null while something is on its way. */
  readonly failure = computed(() =>
    (this.work.value && !this.isGone.value) || this.workLoads.busy.value ? null : this.workLoads.failure.value,
  )

  /** Null while nobody can say whether there are any. */
  readonly similarBooks = computed(() => {
    const failure = this.similarLoads.failure.value
    // Once the server has refused this reader, earlier answers must not show either.
    if (failure instanceof BackendApiError && refusals.includes(failure.httpStatus)) return []
    return this.similar.value?.items ?? null
  })

  /** Whoever has to sign in again is told so elsewhere. */
  readonly similarFailure = computed(() => {
    const failure = this.similarLoads.failure.value
    const isKnown = this.similarLoads.busy.value || (failure instanceof BackendApiError && failure.isSessionExpired)
    return isKnown ? null : failure
  })

  readonly offersSimilarBooks = computed(() => this.similar.value?.isOffered ?? true)

  readonly isInBookshelf = computed(() => this.shelf.isInBookshelf(this.workId, this.work.value?.inBookshelf))

  readonly bookshelfCount = computed(() => {
    const { stats, inBookshelf = false } = this.work.value ?? {}
    return this.shelf.displayCount(this.workId, stats?.bookshelfCount ?? 0, inBookshelf)
  })

  readonly commentCount = computed(() =>
    this.commentCounts.countFor(this.workId, this.work.value?.stats.commentCount ?? 0),
  )

  readonly isFollowingAuthor = computed(() => {
    const author = this.work.value?.attribution?.claimedAuthor
    return author ? this.follows.isFollowing(author.userId, author.following) : false
  })

  load = (isChanged = false): void => {
    void this.loadWork(isChanged)
    void this.loadReviews()
    void this.loadSimilar()
  }

  /** What is shown stays until something newer comes. `isChanged` asks the server even where the device knows an answer. */
  loadWork = async (isChanged = false): Promise<void> => {
    const read = this.api.workDetail(this.workId)
    const kept = read.kept()
    if (kept && !this.work.peek()) this.takeWork(kept.value)
    if (kept?.isFresh && !isChanged) {
      this.workLoads.drop()
      return
    }
    await this.workLoads.run(read.ask, (work) => {
      this.takeWork(work)
      this.commentCounts.learn([{ workId: this.workId, commentCount: work.stats.commentCount }])
    })
  }

  loadReviews = (): Promise<void> =>
    this.reviewLoads.show(this.api.workReviews(this.workId, previewedReviews), ({ items }) => {
      this.reviews.value = items.slice(0, previewedReviews)
    })

  loadSimilar = (): Promise<void> =>
    this.similarLoads.show(this.api.similarBooks(this.workId), ({ isOffered, items }) => {
      const others = items.filter(({ workId }) => workId !== '' && workId !== this.workId)
      this.similar.value = { isOffered, items: [...new Map(others.map((work) => [work.workId, work])).values()] }
    })

  /** After something that may have changed ratings, counts and reviews. */
  private refresh = (): void => {
    if (this.isClosed) return
    void this.loadWork(true)
    void this.loadReviews()
  }

  private takeWork(work: ReaderWorkDetailResponse): void {
    this.work.value = work
    if (!this.hasToldView) Behavior.track('work_detail_view', { workId: this.workId })
    this.hasToldView = true
    if (!work.attribution) this.translatedLocales.value = null
    else {
      void this.localeLoads.show(this.api.translationLocales(this.workId), (locales) => {
        this.translatedLocales.value = locales.filter(isTranslated).map(({ locale }) => locale)
      })
    }
  }

  openReader = (): void =>
    void navigator
      .push('/reader', new ReaderRouteArgs(this.workId, { title: (this.work.peek() ?? this.known)?.title }))
      .then(this.refresh)

  openReviews = (): void =>
    void navigator
      .push('/book-detail/reviews', new BookDetailArguments(this.workId, false, this.work.peek() ?? undefined))
      .then(this.refresh)

  share = (): void => {
    const work = this.work.peek()
    if (work) void shareWork(work)
  }

  toggleBookshelf = (): void => {
    const redirect = new AuthLoginRedirect(null, { onSignedIn: () => void this.shelf.addAfterSignIn(this.workId) })
    if (requireAccount('bookshelf', redirect)) void this.shelf.toggle(this.workId, this.work.peek()?.inBookshelf)
  }

  openSource = async (): Promise<void> => {
    const address = this.work.peek()?.attribution?.sourceUri
    if (!address) return
    try {
      await openLink(address)
    } catch (thrown) {
      developerLog('BookDetailController', '书籍详情接口失败：openSource', asFailure(thrown))
      VarnelToast.show(textNow(VarnelBookAttributionText).openLinkFailed)
    }
  }

  /** For authors who want their work, or want it gone. */
  askForRights = async (mode: WorkRightsMode): Promise<void> => {
    const { attribution, title } = this.work.peek() ?? {}
    if (!attribution || !requireAccount('report', new AuthLoginRedirect(null))) return
    if (await openWorkRights({ mode, attribution, title: VarnelFormat.bareTitle(title ?? ''), workId: this.workId })) {
      void this.loadWork(true)
    }
  }

  toggleAuthorFollow = async (): Promise<void> => {
    const author = this.work.peek()?.attribution?.claimedAuthor
    if (!author || author.isSelf || !requireAccount('follow', new AuthLoginRedirect(null))) return
    if (await this.follows.toggle(author.userId, author.following)) return
    VarnelToast.show(backendMessageOr(this.follows.refusal, textNow(VarnelBookAttributionText).followFailed))
  }
}

const refusals: readonly (number | null)[] = [401, 403, 404, 451]
