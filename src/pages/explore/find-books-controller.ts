import { signal } from '@preact/signals'
import { readerBooklistApi } from '../../api/collections/reader-booklist-api'
import { ReaderCollectionApi } from '../../api/collections/reader-collection-api'
import { BookTagSelection } from '../../api/explore/book-tag-selection'
import { exploreApi } from '../../api/explore/explore-api'
import type { ExploreBooklist, ExploreCatalogCategoryListResponse } from '../../api/explore/explore-lists'
import type { ExploreTypeCardKind } from '../../api/explore/type-card-kind'
import { typeCardKeys, typeCardKinds } from '../../api/explore/type-card-kind'
import { BookTagFilterSheet } from '../../common/book-tags/book-tag-filter-sheet'
import { bookTagsAvailable } from '../../common/book-tags/book-tag-labels'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { requireAccount } from '../../common/guest/guest-gate'
import { onePageOfOwn, PagedList } from '../../common/lists/paged-list'
import { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { RankingsArgs, WorkListArgs } from '../../common/route-arguments/explore-routes'
import type { KnownWork } from '../../common/route-arguments/works-routes'
import { Behavior } from '../../core/behavior'
import { readAs } from '../../core/latest'
import { find, findExisting } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { destination } from '../../navigation/route'
import { clientRuntimeApi } from '../../net/client-runtime-api'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { ExploreBanners } from './explore-banners'
import { openCollection, openWork, reportEntry } from './open-from-explore'

/** A reader who is further down than the first page keeps their place when the tab refreshes by itself. */
const firstPageLength = 10
/** How long the genres wait to hear whether there are tags, which would take their place, in milliseconds. */
const tagPatience = 1000

/** The section in which readers look for books: by genre, by ranking, in the booklists of others. */
export class FindBooksController extends PageController {
  private readonly api = find(exploreApi)
  private readonly booklistApi = find(readerBooklistApi)
  private readonly mine = find(myCollectionsSession)
  private readonly catalogueLoads = this.latest()
  private readonly tagLoads = this.latest()
  private readonly hasTaggedWorks = signal(false)
  readonly banners = new ExploreBanners(this.latest(), 'explore_find_books')
  readonly catalogue = signal<ExploreCatalogCategoryListResponse | null>(null)
  /** Not yet known by what the works can be browsed. */
  readonly areTypesPending = signal(true)
  readonly feed = new PagedList(
    this.latest(),
    (cursor) =>
      readAs(this.api.publicBooklists(firstPageLength, { cursor }), (page) => ({
        ...page,
        items: this.mine.withoutDeleted(page.items),
      })),
    ({ collectionId }) => collectionId,
    { isForEverybody: true, alongside: () => this.loadAround() },
  )
  readonly owned = new PagedList(
    this.latest(),
    () => onePageOfOwn(readAs(this.booklistApi.myBooklists(), ({ items }) => this.mine.withoutDeleted(items))),
    ({ collectionId }) => collectionId,
    { startsLater: true },
  )

  constructor() {
    super()
    this.watch(
      () => this.mine.revision.value,
      () => {
        for (const list of [this.owned, this.feed]) list.edit((items) => this.mine.withoutDeleted(items))
        void this.owned.refresh()
      },
    )
    this.watch(
      () => ReaderCollectionApi.visibilityRevision.value,
      () => void this.feed.refresh(),
    )
  }

  /** Whether the works can be browsed by tags, of which there are more than genres. */
  get hasBookTags(): boolean {
    return this.hasTaggedWorks.value && bookTagsAvailable.value
  }

  /** True when the reader is far down, and so the booklists stay as they are. */
  refreshQuietly = (): boolean => {
    const isDeep = this.feed.items.peek().length > firstPageLength
    void (isDeep ? this.loadAround() : this.feed.refresh())
    return isDeep
  }

  openAiBooklist = (): void => {
    reportEntry('link', 'ai_collection')
    if (!findExisting(clientRuntimeApi)?.aiCollection) {
      VarnelToast.show(textNow(VarnelExplorePageText).sectionComingSoon)
      return
    }
    const page = '/explore/ai-booklist-create'
    if (requireAccount('collection', new AuthLoginRedirect(destination(page)))) void navigator.push(page)
  }

  openDaily = (): void => {
    reportEntry('link', 'daily')
    void navigator.push('/explore/work-list', new WorkListArgs('daily'))
  }

  openRankings = (): void => {
    reportEntry('ranking', 'ranking')
    void navigator.push('/explore/rankings', new RankingsArgs())
  }

  openBooklistLibrary = (): void => {
    reportEntry('collection', 'booklistLibrary')
    void navigator.push('/explore/booklists')
  }

  openTypeCard = (kind: ExploreTypeCardKind): void => {
    reportEntry('category', typeCardKeys[kind], typeCardKinds.indexOf(kind))
    void navigator.push('/explore/work-list', new WorkListArgs('category', kind))
  }

  openGenre = (categoryKey: string): void => {
    reportEntry('category', categoryKey)
    void navigator.push('/explore/rankings', new RankingsArgs({ categoryKey }))
  }

  openContentTag = (key: string): void => {
    reportEntry('category', key)
    this.openTagged(BookTagSelection.toggle(BookTagSelection.none, 'content', key))
  }

  openTagFilter = async (): Promise<void> => {
    const applied = await BookTagFilterSheet.show({ tags: BookTagSelection.none })
    if (!applied || this.isClosed || BookTagSelection.isEmpty(applied.tags)) return
    reportEntry('category', BookTagSelection.asOneText(applied.tags))
    this.openTagged(applied.tags)
  }

  openFeedWork = (workId: string, known?: KnownWork): void => {
    Behavior.cardClick('explore_collection_feed', 'work', { workId })
    openWork(workId, known)
  }

  openFeedCollection = ({ collectionId }: ExploreBooklist, position: number): void => {
    Behavior.cardClick('explore_collection_feed', 'collection', { position, collectionId })
    openCollection(collectionId)
  }

  private openTagged(bookTags: BookTagSelection): void {
    void navigator.push('/explore/rankings', new RankingsArgs({ bookTags }))
  }

  /** Everything above the booklists. */
  private async loadAround(): Promise<void> {
    const catalogue = this.catalogueLoads.show(this.api.catalogCategories(), (answer) => {
      this.catalogue.value = answer
    })
    await Promise.all([this.banners.load(), this.owned.load(), catalogue, this.probeTags(catalogue)])
  }

  private async probeTags(catalogue: Promise<void>): Promise<void> {
    if (this.hasTaggedWorks.peek()) return
    const probe = this.tagLoads.show(this.api.bookTagCounts(), (counts) => {
      this.hasTaggedWorks.value = [...counts.values()].some((count) => count > 0)
    })
    const patience = new Promise((resolve) => setTimeout(resolve, tagPatience))
    await Promise.race([probe, patience])
    if (!this.hasBookTags) await catalogue
    this.areTypesPending.value = false
    await probe
  }
}
