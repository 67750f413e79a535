import { computed, signal } from '@preact/signals'
import { readerReadingHistoryApi } from '../../../api/reader/reader-reading-history-api'
import type { ReaderRecentDiscussion, ReaderRecentlyViewedItem } from '../../../api/reader/recently-viewed'
import { onePage, PagedList } from '../../../common/lists/paged-list'
import { BooklistDetailArgs } from '../../../common/route-arguments/booklist-routes'
import { sentWords } from '../../../common/sending/sent-words'
import { BookDetailPresenter } from '../../../common/works/book-detail-presenter'
import { coversOf } from '../../../common/works/work-covers'
import { developerLog } from '../../../core/developer-log'
import { find } from '../../../core/registry'
import { localStorageService } from '../../../core/storage/local-storage-service'
import { recentlyViewed } from '../../../core/storage/recently-viewed'
import { navigator } from '../../../navigation/navigator'
import { PageController } from '../../../navigation/page-controller'
import { sendAgain, untilGone } from '../../../net/sent'
import { VarnelRecentlyViewedPageText } from '../../../text/groups/profile/recently-viewed-text'
import { textNow } from '../../../text/use-text'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../../ui/toast/varnel-toast'

export const recentTabs = ['works', 'collections', 'discussions'] as const
type RecentTab = (typeof recentTabs)[number]

/** What the reader looked at lately. The device keeps the booklists, the server everything else. */
export class RecentlyViewedController extends PageController {
  private readonly api = find(readerReadingHistoryApi)
  private readonly covers = signal<ReadonlyMap<string, string>>(new Map())
  readonly tab = signal<RecentTab>('works')
  readonly booklists = signal(this.readBooklists())
  readonly isClearing = signal(false)

  readonly works = new PagedList(
    this.latest(),
    () => onePage(this.api.recentlyViewed()),
    (work: ReaderRecentlyViewedItem) => work.workId,
  )
  readonly discussions = new PagedList(
    this.latest(),
    () => onePage(this.api.recentDiscussions()),
    (post: ReaderRecentDiscussion) => post.id,
  )

  constructor() {
    super()
    this.watch(
      () => this.works.items.value,
      (works) => void this.findCovers(works),
    )
  }

  coverOf = ({ workId, coverUrl }: ReaderRecentlyViewedItem): string | null =>
    coverUrl ?? this.covers.value.get(workId) ?? null

  readonly canClear = computed(() => {
    const list = this.serverList(this.tab.value)
    return list !== null && !this.isClearing.value && list.items.value.length > 0
  })

  openWork = async (work: ReaderRecentlyViewedItem): Promise<void> => {
    if (work.workId === '') return
    await BookDetailPresenter.openPage(work.workId, { ...work, coverUrl: this.coverOf(work) })
    await this.reload()
  }

  openBooklist = async (collectionId: string, discussionId?: string): Promise<void> => {
    if (collectionId === '') return
    await navigator.push('/booklist-detail', new BooklistDetailArgs(collectionId, { discussionId }))
    await this.reload()
  }

  deleteWork = ({ workId }: ReaderRecentlyViewedItem): Promise<void> =>
    this.remove(this.works, workId, () => this.api.deleteRecentlyViewed(workId))

  deleteDiscussion = ({ id }: ReaderRecentDiscussion): Promise<void> =>
    this.remove(this.discussions, id, () => this.api.deleteRecentDiscussion(id))

  clear = async (): Promise<void> => {
    const text = textNow(VarnelRecentlyViewedPageText)
    const tab = this.tab.peek()
    const list = this.serverList(tab)
    const isConfirmed = await VarnelSheet.confirm({
      title: text.clearTitle(tab),
      message: text.clearMessage,
      confirmLabel: text.clear,
      cancelLabel: text.cancel,
      danger: true,
    })
    if (!isConfirmed || !list || this.isClearing.peek()) return
    const before = list.items.peek()
    this.isClearing.value = true
    list.edit(() => [])
    const sent = await sendAgain(tab === 'works' ? this.api.clearRecentlyViewed : this.api.clearRecentDiscussions)
    this.isClearing.value = false
    if (sent.end === 'done') {
      VarnelToast.show(text.cleared)
      return
    }
    developerLog('RecentlyViewedController', '清空最近看过失败', sent.failure)
    list.edit(() => before as never[])
    VarnelToast.show(sentWords(sent, text.clearFailed)!)
    if (sent.end === 'unknown') await list.refresh()
  }

  private serverList = (
    tab: RecentTab,
  ): PagedList<ReaderRecentlyViewedItem> | PagedList<ReaderRecentDiscussion> | null =>
    tab === 'collections' ? null : this[tab]

  /** It goes at once, and comes back where the server keeps it. */
  private async remove<T>(list: PagedList<T>, id: string, send: () => Promise<void>): Promise<void> {
    if (id === '') return
    const restore = list.remove(id)
    const sent = await sendAgain(untilGone(send))
    if (sent.end === 'done') return
    developerLog('RecentlyViewedController', '删除最近看过失败', sent.failure)
    restore()
    VarnelToast.show(sentWords(sent, textNow(VarnelRecentlyViewedPageText).deleteFailed)!)
    if (sent.end === 'unknown') await list.refresh()
  }

  /** Whatever was opened is now the latest. */
  private async reload(): Promise<void> {
    if (this.isClosed) return
    this.booklists.value = this.readBooklists()
    await Promise.all([this.works.refresh(), this.discussions.refresh()])
  }

  private readBooklists() {
    return find(localStorageService)
      .readRecord(recentlyViewed)
      .filter(({ kind }) => kind === 'collection')
  }

  private async findCovers(works: readonly ReaderRecentlyViewedItem[]): Promise<void> {
    const missing = works.filter(({ coverUrl }) => !coverUrl).map(({ workId }) => workId)
    // Asking for a work's details would count as looking at it.
    if (missing.length > 0) this.covers.value = await coversOf(missing, { fetchMissing: false })
  }
}
