import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { type ReaderHomeResponse, readerHomeApi } from '../../../api/home/reader-home-api'
import { readerChapterApi } from '../../../api/reader/reader-chapter-api'
import { ReaderWorkCardResponse, type ReaderWorkDetailResponse } from '../../../api/works/reader-work'
import { PagedList } from '../../../common/lists/paged-list'
import { developerLog } from '../../../core/developer-log'
import { type Latest, type Read, readAs } from '../../../core/latest'
import type { Page } from '../../../core/model'
import { onChange } from '../../../core/on-change'
import { find } from '../../../core/registry'
import type { PageController } from '../../../navigation/page-controller'
import { BackendApiError } from '../../../net/backend-api-error'
import { type Failure, ignoreFailure } from '../../../platform/failure'
import { ReaderPager } from '../../../reader/engine/body/reader-pager'
import { type FeedItem, type FeedWorkItem, feedItemsOf, recommendations } from './feed-item'

/** So many items before the last one, more are asked for. */
const nearEnd = 3

/** What the next answer does with the item in view: keeps it in any case, looks for it, or begins at the first. */
type Arrival = 'hold' | 'seek' | 'begin'

interface Beginning {
  /** An answer to be shown from its first item on. */
  readonly beginsAnew: boolean
}

/** What the reader swipes through, and where they are in it. Whatever comes and goes, the item in view stays in view. */
export class HomeFeed {
  private readonly api = find(readerHomeApi)
  private readonly works = find(readerChapterApi)
  readonly list: PagedList<FeedItem, Beginning>
  readonly pager = new ReaderPager()
  private readonly nearestIndex = signal(0)
  private inView: FeedItem | null = null
  private languageChanges = 0
  /** What the device has kept is shown first. The newer answer may lack what the reader has begun to read by then. */
  private arrival: () => Arrival = () => 'hold'
  /** By the cursor that brings the next ones. */
  private readonly worksBefore = new Map<string, number>()

  constructor(owner: PageController, loads: Latest) {
    this.list = new PagedList<FeedItem, Beginning>(
      loads,
      (cursor) => this.question(cursor),
      ({ key }) => key,
      { isForEverybody: true },
    )
    owner.onClose(onChange(() => this.list.items.value, this.stayInView))
    owner.onClose(
      onChange(
        () => this.list.first.value,
        (answer) => answer?.beginsAnew && this.show(0),
      ),
    )
    owner.onClose(onChange(() => this.pager.index.value, this.follow))
    // Also when a page has brought nothing new, and when all of the first one had been hidden.
    owner.onClose(onChange(this.wantsMore, (wantsMore) => wantsMore && queueMicrotask(this.askForMore)))
  }

  readonly current: ReadonlySignal<FeedItem | null> = computed(() => this.itemAt(this.pager.index.value))

  /** What takes up most of the screen: while a finger moves the cards, not yet the one that comes into view. */
  readonly nearest: ReadonlySignal<FeedItem | null> = computed(() => this.itemAt(this.nearestIndex.value))

  /** To be told of each frame in which the cards move. */
  readonly look = (): void => {
    this.nearestIndex.value = Math.round(this.pager.seenIndex)
  }

  readonly itemAt = (index: number): FeedItem | null => this.list.items.value[index] ?? null

  /** Another feed in the place of this one. Begins at its first item when the one in view is gone, unless that is held. */
  reload = async (holdsInView: () => boolean): Promise<void> => {
    this.arrival = () => (holdsInView() ? 'hold' : 'seek')
    await this.list.refresh()
  }

  /** In another language other works are of interest. The one in view stays, and is told of in that language as well. */
  changeLanguage = async (): Promise<void> => {
    const change = ++this.languageChanges
    const key = this.inView?.key
    await this.reload(() => true)
    const item = this.inView
    if (item?.kind !== 'work' || item.key !== key || change !== this.languageChanges) return
    try {
      const work = await this.works.work(item.feedWork.work.workId, null)
      // Whatever else became of the card meanwhile, such as its place on the shelf, stays.
      const retell = (now: FeedItem) => (now.kind === 'work' ? retold(now, work) : now)
      if (change === this.languageChanges) this.list.update(item.key, retell)
    } catch (thrown) {
      ignoreFailure(thrown)
    }
  }

  /** For a reader who wants to see something else: begins at the first item. */
  refresh = (): Promise<boolean> => {
    this.arrival = () => 'begin'
    return this.list.refresh()
  }

  /** Takes an item out. A reader who looks at it sees the next one come first. Returns how to put it back. */
  readonly hide = (key: string): ((leadsBack: boolean) => void) | null => {
    const items = this.list.items.peek()
    const index = items.findIndex((item) => item.key === key)
    if (index < 0) return null
    const neighbour = this.inView?.key === key ? (items[index + 1] ?? items[index - 1]) : null
    let putBack: (() => void) | null = null
    let isBack = false
    const takeOut = () => {
      if (!isBack) putBack = this.list.remove(key)
    }
    if (neighbour) void this.pager.turnTo(items.indexOf(neighbour)).then(takeOut)
    else takeOut()
    return (leadsBack) => {
      isBack = true
      putBack?.()
      // Whoever has read on since is left alone.
      if (neighbour && (leadsBack || this.inView?.key === neighbour.key)) this.goTo(key)
    }
  }

  /** Where a reader goes on who doesn't care for what stands between the works; null where there is no work beside it. */
  nextWork(key: string): number | null {
    const index = this.list.items.value.findIndex((item) => item.key === key)
    return [index + 1, index - 1].find((other) => this.itemAt(other)?.kind === 'work') ?? null
  }

  private goTo(key: string): void {
    const index = this.list.items.peek().findIndex((item) => item.key === key)
    if (index >= 0) void this.pager.turnTo(index)
  }

  show(index: number): void {
    this.pager.jumpTo(Math.max(0, Math.min(index, this.list.items.peek().length - 1)))
    this.follow()
  }

  private question(cursor?: string): Read<Page<FeedItem> & Beginning> {
    const log = (failure: Failure) => {
      const step = cursor ? 'works more' : this.list.isLoading.peek() ? 'works' : 'works refresh'
      developerLog('HomeController', `首页接口调用失败：${step}`, failure)
    }
    const read = readAs(recommendations(this.api.home(cursor), log), (answer) =>
      cursor ? this.laterPageOf(answer, cursor) : this.firstPageOf(answer),
    )
    if (!cursor) return read
    // A cursor that the server has forgotten leads nowhere: that was all.
    const ask: typeof read.ask = async (isCurrent) => {
      try {
        return await read.ask(isCurrent)
      } catch (thrown) {
        if (!(thrown instanceof BackendApiError) || thrown.httpStatus !== 400) throw thrown
        return { items: [], nextCursor: null, beginsAnew: false }
      }
    }
    return { ...read, ask }
  }

  private firstPageOf(answer: ReaderHomeResponse): Page<FeedItem> & Beginning {
    const items = this.itemsOf(answer, 0)
    const { nextCursor } = answer
    const arrival = this.arrival()
    const { inView } = this
    if (arrival === 'begin' || !inView) return { items, nextCursor, beginsAnew: true }
    const same = items.find(({ key }) => key === inView.key)
    if (!same && arrival === 'seek') return { items, nextCursor, beginsAnew: true }
    // Whoever is at the first card would never look for others before it.
    const comesFirst = !same || this.pager.index.peek() === 0
    const others = items.filter((item) => item !== same)
    return { items: comesFirst ? [same ?? inView, ...others] : items, nextCursor, beginsAnew: false }
  }

  /** Later pages bring only works: booklists and essays have their places among the first. */
  private laterPageOf(answer: ReaderHomeResponse, cursor: string): Page<FeedItem> & Beginning {
    const items = this.itemsOf({ ...answer, collections: [], essays: [] }, this.worksBefore.get(cursor) ?? 0)
    return { items, nextCursor: answer.nextCursor, beginsAnew: false }
  }

  private itemsOf(answer: ReaderHomeResponse, offset: number): readonly FeedItem[] {
    const { nextCursor, works } = answer
    if (nextCursor) this.worksBefore.set(nextCursor, offset + works.length)
    return feedItemsOf(answer, offset)
  }

  private readonly stayInView = (items: readonly FeedItem[]): void => {
    const index = items.findIndex(({ key }) => key === this.inView?.key)
    if (index < 0) this.show(this.pager.index.peek())
    else {
      this.pager.renumber(index - this.pager.index.peek())
      this.inView = this.itemAt(index)
    }
  }

  private readonly follow = (): void => {
    this.inView = this.itemAt(this.pager.index.peek())
    this.look()
    if (['failed', 'paused'].includes(this.list.end.peek())) this.askForMore()
  }

  /** Also for a reader who pulls at the last card: the page behind it may have failed. */
  readonly askForMore = (): void => {
    if (this.isNearEnd()) void this.list.more()
  }

  private isNearEnd = (): boolean => this.pager.index.value >= this.list.items.value.length - nearEnd
  private wantsMore = (): boolean => this.isNearEnd() && this.list.end.value === 'more' && !this.list.isRefreshing.value
}

function retold(item: FeedWorkItem, work: ReaderWorkDetailResponse): FeedWorkItem {
  const { feedWork } = item
  const { title, author, summary, locale, projectionStatus, categories, tags } = work
  const told = { title, author, summary, locale, projectionStatus, categories, tags }
  return { ...item, feedWork: { ...feedWork, work: ReaderWorkCardResponse.with(feedWork.work, told) } }
}
