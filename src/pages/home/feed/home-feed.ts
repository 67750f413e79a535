import { computed, type ReadonlySignal } from '@preact/signals'
import { type ReaderHomeResponse, readerHomeApi } from '../../../api/home/reader-home-api'
import { PagedList } from '../../../common/lists/paged-list'
import { type Latest, type Read, readAs } from '../../../core/latest'
import type { Page } from '../../../core/model'
import { onChange } from '../../../core/on-change'
import { find } from '../../../core/registry'
import type { PageController } from '../../../navigation/page-controller'
import { BackendApiError } from '../../../net/backend-api-error'
import { ReaderPager } from '../../../reader/engine/body/reader-pager'
import { type FeedItem, feedItemsOf } from './feed-item'

/** So many items before the last one, more are asked for. */
const nearEnd = 3

/** What the reader swipes through, and where they are in it. Whatever comes and goes, the item in view stays in view. */
export class HomeFeed {
  private readonly api = find(readerHomeApi)
  readonly list: PagedList<FeedItem>
  readonly pager = new ReaderPager()
  private inView: FeedItem | null = null
  /** What the device has kept is shown first. The newer answer may lack what the reader has begun to read by then. */
  private holdsInView = true
  /** By the cursor that brings the next ones. */
  private readonly worksBefore = new Map<string, number>()

  constructor(owner: PageController, loads: Latest) {
    this.list = new PagedList<FeedItem>(
      loads,
      (cursor) => this.question(cursor),
      ({ key }) => key,
      {
        isForEverybody: true,
      },
    )
    owner.onClose(onChange(() => this.list.items.value, this.stayInView))
    owner.onClose(onChange(() => this.pager.index.value, this.follow))
  }

  readonly current: ReadonlySignal<FeedItem | null> = computed(() => this.itemAt(this.pager.index.value))

  readonly itemAt = (index: number): FeedItem | null => this.list.items.value[index] ?? null

  /** After a long absence. A reader whose item is gone begins at the first, unless they have only changed the language. */
  reload = async ({ holdsInView = false } = {}): Promise<void> => {
    this.holdsInView = holdsInView
    await this.list.load()
  }

  /** For a reader who wants to see something else: begins at the first item. */
  refresh = async (): Promise<boolean> => {
    this.holdsInView = false
    const isNew = await this.list.refresh()
    if (isNew) this.show(0)
    return isNew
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

  private question(cursor?: string): Read<Page<FeedItem>> {
    const read = readAs(this.api.home(cursor), (answer) => this.pageOf(answer, cursor))
    if (!cursor) return read
    // A cursor that the server has forgotten leads nowhere: that was all.
    const ask: typeof read.ask = async (isCurrent) => {
      try {
        return await read.ask(isCurrent)
      } catch (thrown) {
        if (thrown instanceof BackendApiError && thrown.httpStatus === 400) return { items: [], nextCursor: null }
        throw thrown
      }
    }
    return { ...read, ask }
  }

  /** Later pages bring only works: booklists and essays have their places among the first. */
  private pageOf(answer: ReaderHomeResponse, cursor?: string): Page<FeedItem> {
    const { nextCursor, works } = answer
    const offset = cursor ? (this.worksBefore.get(cursor) ?? 0) : 0
    if (nextCursor) this.worksBefore.set(nextCursor, offset + works.length)
    const items = feedItemsOf(cursor ? { ...answer, collections: [], essays: [] } : answer, offset)
    const { inView } = this
    const isLost = !cursor && this.holdsInView && inView && !items.some(({ key }) => key === inView.key)
    return { items: isLost ? [inView, ...items] : items, nextCursor }
  }

  private readonly stayInView = (items: readonly FeedItem[]): void => {
    const index = items.findIndex(({ key }) => key === this.inView?.key)
    if (index < 0) this.show(this.holdsInView ? this.pager.index.peek() : 0)
    else this.pager.renumber(index - this.pager.index.peek())
    this.askForMore()
  }

  private readonly follow = (): void => {
    this.inView = this.itemAt(this.pager.index.peek())
    this.askForMore()
  }

  private askForMore(): void {
    if (this.pager.index.peek() >= this.list.items.peek().length - nearEnd) void this.list.more()
  }
}
