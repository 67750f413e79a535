import { signal } from '@preact/signals'
import { BookTagSelection } from '../../api/explore/book-tag-selection'
import { exploreApi } from '../../api/explore/explore-api'
import {
  BookTagsIgnored,
  type ExploreBooklist,
  type ExploreCatalogCategoryListResponse,
  type ExploreRankingItem,
} from '../../api/explore/explore-lists'
import { BookTagFilterSheet } from '../../common/book-tags/book-tag-filter-sheet'
import { giveUpBookTags } from '../../common/book-tags/book-tag-labels'
import { PagedList } from '../../common/lists/paged-list'
import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import type { RankingsArgs } from '../../common/route-arguments/explore-routes'
import { Behavior } from '../../core/behavior'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { localeRevision } from '../../text/i18n-service'

export const rankingBoards = ['popular', 'rating', 'new'] as const
export const rankingPeriods = ['7d', '30d'] as const

type Board = (typeof rankingBoards)[number]
type Period = (typeof rankingPeriods)[number]

/** The best of the catalogue by one of three boards, or of the public booklists. */
export class RankingsController extends PageController {
  private readonly api = find(exploreApi)
  private readonly workLoads = this.latest()
  private readonly catalogueLoads = this.latest()
  readonly board
  readonly period
  /** Null for works of any length. */
  readonly lengthKey = signal<string | null>(null)
  readonly bookTags
  readonly showsBooklists = signal(false)
  readonly catalogue = signal<ExploreCatalogCategoryListResponse | null>(null)
  private readonly categoryKey: string | undefined
  readonly works
  readonly booklists

  constructor({ filter: { board = 'popular', categoryKey, bookTags = BookTagSelection.none } }: RankingsArgs) {
    super()
    const isNarrow = categoryKey !== undefined || !BookTagSelection.isEmpty(bookTags)
    this.board = signal<Board>(board)
    this.period = signal<Period>(isNarrow ? '7d' : '30d')
    this.bookTags = signal(bookTags)
    this.categoryKey = categoryKey
    this.works = new PagedList(this.workLoads, this.worksPage, ({ work }) => work.workId)
    this.booklists = new PagedList(
      this.latest(),
      (cursor) => this.api.publicBooklists(20, { categoryKey, cursor }),
      ({ collectionId }) => collectionId,
      { startsLater: true },
    )
    this.watch(() => this.workLoads.failure.value, this.dropIgnoredTags)
    this.watch(localeRevision, () => {
      this.loadCatalogue()
      void this.list.load()
    })
    this.loadCatalogue()
  }

  /** The name of the genre that the page was opened with. */
  get categoryTitle(): string | null {
    return this.catalogue.value?.items.find(({ key }) => key === this.categoryKey)?.displayName ?? null
  }

  selectBoard = (board: Board): void => {
    if (board === this.board.peek()) return
    this.board.value = board
    this.narrow('board', board)
  }

  selectPeriod = (period: Period): void => {
    if (period === this.period.peek()) return
    this.period.value = period
    this.narrow('period', period)
  }

  selectLength = (key: string | null): void => {
    if (key === this.lengthKey.peek()) return
    this.lengthKey.value = key
    this.reloadWorks()
  }

  showBooklists = (shows: boolean): void => {
    if (shows === this.showsBooklists.peek()) return
    this.showsBooklists.value = shows
    void this.list.load()
  }

  openFilter = async (): Promise<void> => {
    const applied = await BookTagFilterSheet.show({ tags: this.bookTags.peek() })
    if (!applied || this.isClosed || BookTagSelection.equals(applied.tags, this.bookTags.peek())) return
    this.bookTags.value = applied.tags
    this.narrow('book_tags', BookTagSelection.asOneText(applied.tags))
  }

  /** Only reports the tap: the page opens the work itself. */
  reportWork = ({ work }: ExploreRankingItem, position: number): void =>
    Behavior.cardClick('rankings', 'work', { position, targetKey: this.board.peek(), workId: work.workId })

  openBooklist = ({ collectionId }: ExploreBooklist): void =>
    void navigator.push('/booklist-detail', new BooklistDetailArgs(collectionId))

  private get list() {
    return this.showsBooklists.peek() ? this.booklists : this.works
  }

  private worksPage = (cursor?: string) => {
    const board = this.board.peek()
    return this.api.rankings({
      board,
      // The best rated are not ranked by period.
      period: board === 'rating' ? undefined : this.period.peek(),
      categoryKey: this.categoryKey,
      lengthKey: this.lengthKey.peek(),
      bookTags: this.bookTags.peek(),
      cursor,
    })
  }

  private narrow(key: string, value: string): void {
    Behavior.track('filter_apply', { properties: { surface: 'rankings', filter_key: key, filter_value: value } })
    this.reloadWorks()
  }

  private reloadWorks(): void {
    this.works.clear()
    void this.works.load()
  }

  private loadCatalogue(): void {
    void this.catalogueLoads.show(this.api.catalogCategories(), (catalogue) => {
      if (!catalogue.lengthFilters) return
      this.catalogue.value = catalogue
      const { value: length } = this.lengthKey
      if (length !== null && !catalogue.lengthFilters.some(({ key }) => key === length)) this.selectLength(null)
    })
  }

  private dropIgnoredTags = (failure: unknown): void => {
    if (!(failure instanceof BookTagsIgnored)) return
    giveUpBookTags()
    this.bookTags.value = BookTagSelection.none
    this.reloadWorks()
  }
}
