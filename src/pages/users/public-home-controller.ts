import { computed, signal, untracked } from '@preact/signals'
import type { ReaderFeedCollection } from '../../api/collections/collection'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { ReaderUserProfile, type ReaderUserReview, readerUserApi } from '../../api/users/reader-user-api'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { essayList } from '../../common/essays/essay-list'
import { requireAccount } from '../../common/guest/guest-gate'
import { onePage, PagedList } from '../../common/lists/paged-list'
import { directMessageSession } from '../../common/messages/direct-message-session'
import { sentWords } from '../../common/sending/sent-words'
import { followSession } from '../../common/users/follow-session'
import { workCommentCountSession } from '../../common/works/work-comment-counts'
import { Latest, type Read } from '../../core/latest'
import { find } from '../../core/registry'
import { SignalSet } from '../../core/signal-set'
import { PageController } from '../../navigation/page-controller'
import { sendAgain, untilGone } from '../../net/sent'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { HomeTabs } from './home-tabs'

/** Takes the same room. */
const unknown = ReaderUserProfile({})

/** Somebody's home as visitors see it; the reader may come to their own this way. */
export class PublicHomeController extends PageController {
  private readonly api = find(readerUserApi)
  private readonly collections = find(myCollectionsSession)
  private readonly loads = this.latest()
  private readonly follows = find(followSession)
  private readonly deletesUnderWay = new SignalSet<string>()
  /** Booklists that were deleted since the profile told how many there are. */
  private readonly deletedBooklists = signal(0)
  readonly profile = signal<ReaderUserProfile | null>(null)
  /** Reviews that show in the words they were written in. */
  readonly originals = new SignalSet<string>()
  readonly works
  readonly essays
  readonly booklists
  readonly reviews
  readonly tabs

  constructor(readonly userId: string) {
    super()
    const { api } = this
    const isLeft = (booklist: ReaderFeedCollection) => this.collections.withoutDeleted([booklist]).length > 0
    this.works = this.list(
      () => onePage(api.works(userId)),
      ({ workId }) => workId,
    )
    this.essays = essayList(this, (cursor) => find(readerEssayApi).userEssays(userId, cursor), { startsLater: true })
    this.booklists = this.list(
      () => onePage(api.booklists(userId), isLeft),
      ({ collectionId }) => collectionId,
    )
    this.reviews = this.list(
      () => onePage(api.reviews(userId)),
      ({ review }) => review.reviewId,
    )
    const { works, essays, booklists, reviews } = this
    this.tabs = new HomeTabs({ works, essays, booklists, reviews })
    this.watch(() => this.collections.revision.value, this.dropDeletedBooklists)
    const begin = () => {
      void this.load()
      // Whether the reader may write to them.
      void find(directMessageSession).refreshSummary()
    }
    this.loads.onAccountChange(begin)
    begin()
  }

  /** Why there is nothing to show. A page that shows stays when it can't be refreshed. */
  readonly failure = computed(() => (this.profile.value || this.loads.busy.value ? null : this.loads.failure.value))

  get isFollowing(): boolean {
    return this.follows.isFollowing(this.userId, this.profile.value?.following ?? false)
  }

  readonly stats = computed(() => {
    const { stats, following } = this.profile.value ?? unknown
    const followers = this.follows.followerCount(this.userId, stats.followerCount, following)
    return [
      { name: 'following', count: stats.followingCount },
      { name: 'followers', count: followers },
      { name: 'booklists', count: Math.max(0, stats.booklistCount - this.deletedBooklists.value) },
    ] as const
  })

  load = (): Promise<void> => this.loads.run(this.api.profile(this.userId).ask, this.taking())

  refresh = async (): Promise<boolean> => {
    const [, isListThere] = await Promise.all([this.load(), this.tabs.refresh()])
    return isListThere && this.loads.failure.peek() === null
  }

  toggleFollow = (): void => {
    const profile = this.profile.peek()
    if (profile && requireAccount('follow')) void this.follows.toggle(this.userId, profile.following)
  }

  isDeletePending = (reviewId: string): boolean => this.deletesUnderWay.has(reviewId)

  /** For the reader's own reviews. */
  deleteReview = async ({ review: { reviewId }, workId }: ReaderUserReview): Promise<void> => {
    if (this.deletesUnderWay.has(reviewId)) return
    this.deletesUnderWay.add(reviewId)
    const sent = await sendAgain(untilGone(() => find(readerWorkApi).deleteReview(reviewId)))
    this.deletesUnderWay.delete(reviewId)
    const trouble = sentWords(sent, textNow(VarnelCommentItemText).deleteFailed)
    if (trouble !== null) return VarnelToast.show(trouble)
    this.reviews.remove(reviewId)
    if (workId !== '') find(workCommentCountSession).decrement(workId)
  }

  private list<T>(
    read: () => Read<{ readonly items: readonly T[]; readonly nextCursor: string | null }>,
    keyOf: (item: T) => string,
  ) {
    return new PagedList(new Latest(this), read, keyOf, { startsLater: true })
  }

  /** An answer that is asked for now may not know of what the reader does until it comes. */
  private taking() {
    const { userId, follows } = this
    const chosen = () => untracked(() => follows.isFollowing(userId, false))
    const [before, isUnderWay] = [chosen(), untracked(() => follows.isPending(userId))]
    return (profile: ReaderUserProfile) => {
      this.profile.value = profile
      this.deletedBooklists.value = 0
      if (!isUnderWay && chosen() === before) follows.learn(profile)
    }
  }

  private readonly dropDeletedBooklists = () => {
    const booklists = this.booklists.items.peek()
    const left = new Set(this.collections.withoutDeleted(booklists))
    for (const booklist of booklists) {
      if (left.has(booklist)) continue
      this.booklists.remove(booklist.collectionId)
      this.deletedBooklists.value++
    }
  }
}
