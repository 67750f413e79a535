import type { ReaderEssayCard } from '../../../api/essays/essay-card'
import { readerGlanceApi } from '../../../api/home/reader-glance-api'
import { PagedList } from '../../../common/lists/paged-list'
import { developerLog } from '../../../core/developer-log'
import { type Latest, readAs } from '../../../core/latest'
import { find } from '../../../core/registry'
import type { Failure } from '../../../platform/failure'
import { type FeedItem, feedItemsOf, recommendations } from '../feed/feed-item'

export type GlanceItem = FeedItem<ReaderEssayCard>

/** The same kinds of things as in the feed, many on one screen. Nothing is asked before somebody looks. */
export class HomeGlance {
  readonly list: PagedList<GlanceItem>
  private hasStarted = false

  constructor(loads: Latest) {
    const api = find(readerGlanceApi)
    const log = (failure: Failure) =>
      developerLog('HomeGlanceSession', `速览流失败：${this.list.isLoading.peek() ? 'load' : 'refresh'}`, failure)
    const question = () =>
      readAs(recommendations(api.glance(), log), (answer) => ({ items: feedItemsOf(answer), nextCursor: null }))
    this.list = new PagedList<GlanceItem>(loads, question, ({ key }) => key, {
      startsLater: true,
      isForEverybody: true,
    })
  }

  open(): void {
    if (!this.hasStarted) void this.list.load()
    this.hasStarted = true
  }

  startAnew(): void {
    if (!this.hasStarted) return
    this.list.clear()
    void this.list.load()
  }

  readonly hide = (key: string): (() => void) | null =>
    this.list.items.peek().some((item) => item.key === key) ? this.list.remove(key) : null
}
