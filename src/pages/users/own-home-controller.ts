import { computed, signal } from '@preact/signals'
import { readerBooklistApi } from '../../api/collections/reader-booklist-api'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import type { UserProfile } from '../../api/profile/user-profile'
import { userProfileApi } from '../../api/profile/user-profile-api'
import { authorWorkApi } from '../../api/publishing/author-work-api'
import { readerHighlightApi } from '../../api/reader/reader-highlight-api'
import { type ReaderReadingHistoryItem, readerReadingHistoryApi } from '../../api/reader/reader-reading-history-api'
import { applicationTab } from '../../common/application-tab'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { essayList } from '../../common/essays/essay-list'
import { returnToMainPage } from '../../common/guest/guest-navigation'
import { onePage, PagedList } from '../../common/lists/paged-list'
import { mergeHighlightGroups } from '../../common/marks/merge-highlight-groups'
import { bookshelfSession } from '../../common/shelf/bookshelf-session'
import { Latest, readAs } from '../../core/latest'
import { compareNewestFirst } from '../../core/newest-first'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { HomeTabs } from './home-tabs'

/** The reader's own home, with what only they see of it. */
export class OwnHomeController extends PageController {
  private readonly loads = this.latest()
  private readonly historyLoads = this.latest()
  private readonly history = signal<readonly ReaderReadingHistoryItem[]>([])
  readonly shelf = find(bookshelfSession)
  readonly profile = signal<UserProfile | null>(null)
  readonly notes
  readonly works
  readonly essays
  readonly booklists
  readonly tabs

  constructor() {
    super()
    const later = { startsLater: true }
    this.notes = new PagedList(new Latest(this), this.readNotes, ({ highlightId }) => highlightId)
    this.works = new PagedList(new Latest(this), this.readWorks, ({ workId }) => workId, later)
    this.essays = essayList(this, (cursor) => find(readerEssayApi).userEssays(this.userId, cursor), later)
    this.booklists = new PagedList(new Latest(this), this.readBooklists, ({ collectionId }) => collectionId)
    const { notes, works, essays, booklists } = this
    this.tabs = new HomeTabs({ notes, works, essays, booklists })
    this.watch(
      () => find(myCollectionsSession).revision.value,
      () => void this.booklists.refresh(),
    )
    this.loads.onAccountChange(() => this.load())
    this.load()
  }

  /** Why there is nothing to show. A page that shows stays when it can't be refreshed. */
  readonly failure = computed(() => (this.profile.value || this.loads.busy.value ? null : this.loads.failure.value))

  readonly stats = computed(() => {
    const finished = this.history.value.filter(({ progressRatio }) => (progressRatio ?? 0) >= 1)
    return [
      { name: 'finished', count: new Set(finished.map(({ workId }) => workId)).size },
      { name: 'notes', count: this.notes.first.value?.total ?? null },
      { name: 'booklists', count: this.booklists.failure.value ? null : this.booklists.items.value.length },
    ] as const
  })

  readonly latestRead = computed(
    () =>
      this.history.value
        .filter(({ title, updatedAt }) => title !== '' && updatedAt !== null)
        .sort((a, b) => compareNewestFirst(a.updatedAt, b.updatedAt))[0] ?? null,
  )

  readonly shelfPreview = computed(() => this.shelf.works.value.slice(0, 3))

  load = (): void => {
    void this.loadProfile()
    void this.historyLoads.show(find(readerReadingHistoryApi).list(), this.takeHistory)
    void this.shelf.ensureLoaded()
  }

  refresh = async (): Promise<boolean> => {
    const others = [this.notes, this.booklists].map((list) => list.refresh())
    const isListShown = this.tabs.selected.peek() === 'notes' || this.tabs.selected.peek() === 'booklists'
    const [results] = await Promise.all([
      Promise.all([...others, ...(isListShown ? [] : [this.tabs.refresh()])]),
      this.loads.run(find(userProfileApi).profile().ask, this.takeProfile),
      this.historyLoads.run(find(readerReadingHistoryApi).list().ask, this.takeHistory),
      this.shelf.refresh(),
    ])
    return (
      results.every(Boolean) && [this.loads, this.historyLoads, this.shelf].every((it) => it.failure.peek() === null)
    )
  }

  editProfile = async (): Promise<void> => {
    await navigator.push('/profile/profile-edit')
    if (!this.isClosed) await this.loads.run(find(userProfileApi).profile().ask, this.takeProfile)
  }

  openShelf = (): void => {
    applicationTab.value = 'shelf'
    returnToMainPage()
  }

  private get userId(): string {
    return find(localStorageService).userId ?? ''
  }

  private loadProfile = () => this.loads.show(find(userProfileApi).profile(), this.takeProfile)

  private readonly takeProfile = (profile: UserProfile) => {
    this.profile.value = profile
  }

  private readonly takeHistory = (history: readonly ReaderReadingHistoryItem[]) => {
    this.history.value = history
  }

  /** The newest ones; a page of their own has them all. */
  private readonly readNotes = () =>
    readAs(find(readerHighlightApi).list({ limit: 20 }), ({ items, total }) => ({
      items: mergeHighlightGroups(items),
      total,
      nextCursor: null,
    }))

  private readonly readWorks = () =>
    onePage(
      readAs(find(authorWorkApi).list(), (works) =>
        works.toSorted((a, b) => compareNewestFirst(a.updatedAt, b.updatedAt)),
      ),
    )

  private readonly readBooklists = () =>
    onePage(find(readerBooklistApi).myBooklists(), (booklist) => {
      return find(myCollectionsSession).withoutDeleted([booklist]).length > 0
    })
}
