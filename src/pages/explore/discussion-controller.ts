import { signal } from '@preact/signals'
import { ReaderCollectionApi, readerCollectionApi } from '../../api/collections/reader-collection-api'
import type { ExploreDiscussionCollection } from '../../api/explore/discussions'
import { exploreApi } from '../../api/explore/explore-api'
import { onePageOfOwn, PagedList } from '../../common/lists/paged-list'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { type Sent, sendAgain, untilGone } from '../../net/sent'
import type { DiscussionPosts } from './discussion-posts'
import { ExploreBanners } from './explore-banners'

/** The section in which readers find somebody to talk with: where they talk already, where they might, what is said. */
export class DiscussionController extends PageController {
  private readonly api = find(exploreApi)
  private readonly collectionApi = find(readerCollectionApi)
  private readonly discoverLoads = this.latest()
  private readonly discoverCursor = signal<string | null>(null)
  readonly banners = new ExploreBanners(this.latest(), 'explore_discussion')
  readonly frequent = new PagedList(
    this.latest(),
    () => onePageOfOwn(this.api.frequentCollections()),
    ({ collectionId }) => collectionId,
    { startsLater: true },
  )
  readonly discover = signal<readonly ExploreDiscussionCollection[]>([])
  readonly posts = new PagedList(
    this.latest(),
    (cursor) => this.api.discussionPosts(cursor),
    ({ post }) => post.id,
    {
      startsLater: true,
      alongside: () => Promise.all([this.banners.load(), this.frequent.load(), this.loadDiscover()]),
    },
  )

  constructor(readonly reactions: DiscussionPosts) {
    super()
    // Joined on the page of a booklist.
    this.watch(
      () => ReaderCollectionApi.joinedRevision.value,
      () => void (this.frequent.isLoading.peek() || this.frequent.refresh()),
    )
  }

  get canShuffle(): boolean {
    return this.discoverCursor.value !== null && !this.discoverLoads.busy.value
  }

  shuffle = (): void => {
    const cursor = this.discoverCursor.peek()
    if (cursor !== null && !this.discoverLoads.busy.peek()) void this.loadDiscover(cursor)
  }

  /** The booklist is back in its place unless the reader is known to be out. */
  leave = async (collectionId: string): Promise<Sent<unknown>> => {
    const putBack = this.frequent.remove(collectionId)
    const sent = await sendAgain(untilGone(() => this.collectionApi.leaveMembership(collectionId)))
    if (sent.end === 'done') return sent
    developerLog('ExploreDiscussionSession', '退出文集讨论区失败', sent.failure)
    putBack()
    if (sent.end === 'unknown') void this.frequent.refresh()
    return sent
  }

  private loadDiscover = (cursor?: string): Promise<void> =>
    this.discoverLoads.show(this.api.discussionCollections(cursor), ({ items, nextCursor }) => {
      this.discover.value = items
      this.discoverCursor.value = nextCursor
    })
}
