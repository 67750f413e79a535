import { computed, type ReadonlySignal, type Signal, signal } from '@preact/signals'
import type { ReaderFeedCollectionWork } from '../../api/collections/collection'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { asFailure } from '../../platform/failure'
import type { BooklistCore } from './booklist-core'
import type { BooklistTags } from './booklist-tags'

type Works = readonly ReaderFeedCollectionWork[]

/** The curator's own order, or the best rated first. */
export type BooklistDetailSort = 'collection' | 'rating'

const shelfLength = 5
const mostAtOnce = 3
/** How many summaries may wait to be asked for: more than the rows around the reader need. */
const mostWaiting = 60

/** The works of the booklist, in the order and of the group that the reader wants to see. */
export class BooklistCatalog {
  private readonly workApi = find(readerWorkApi)
  private readonly summaries = new Map<string, Signal<string | null>>()
  private readonly waiting: string[] = []
  /** Asked for again when the booklist is. */
  private readonly failed = new Set<string>()
  private underWay = 0
  readonly sort = signal<BooklistDetailSort>('collection')

  constructor(
    private readonly core: BooklistCore,
    private readonly tags: BooklistTags,
  ) {
    core.onLoad(() => {
      this.waiting.push(...this.failed)
      this.failed.clear()
      this.askForNext()
    })
  }

  readonly works = computed<Works>(() => this.core.detail.value?.books ?? [])

  /** The place of each work in the curator's order, from 1. */
  readonly numbers = computed(() => new Map(this.works.value.map(({ workId }, place) => [workId, place + 1])))

  private readonly byRating = computed<Works>(() =>
    [...this.works.value].sort((a, b) => (b.ratingAverage ?? -1) - (a.ratingAverage ?? -1)),
  )

  readonly best = computed<Works>(() => this.byRating.value.slice(0, shelfLength))

  /** Whether there are more works than the shelf can show. */
  readonly isLong = computed(() => this.works.value.length > shelfLength)

  readonly shown = computed<Works>(() => {
    const sorted = this.sort.value === 'rating' ? this.byRating.value : this.works.value
    const tag = this.tags.selected.value
    return tag ? sorted.filter(({ workId }) => tag.workIds.includes(workId)) : sorted
  })

  /** What a work is about, for those of which the curator says nothing. Asked for when it is first wanted; null until then. */
  summaryOf(workId: string): ReadonlySignal<string | null> {
    let summary = this.summaries.get(workId)
    if (!summary) {
      summary = signal(null)
      this.summaries.set(workId, summary)
      this.waiting.push(workId)
      // Who scrolls fast through a long booklist doesn't wait for what they have passed; it is asked for when they return.
      if (this.waiting.length > mostWaiting) this.summaries.delete(this.waiting.shift()!)
      this.askForNext()
    }
    return summary
  }

  private askForNext(): void {
    while (this.underWay < mostAtOnce && !this.core.life.isClosed) {
      const workId = this.waiting.shift()
      if (workId === undefined) return
      this.underWay++
      void this.loadSummary(workId).finally(() => {
        this.underWay--
        this.askForNext()
      })
    }
  }

  private async loadSummary(workId: string): Promise<void> {
    const summary = this.summaries.get(workId)!
    const detail = this.workApi.workDetail(workId)
    const kept = detail.kept()
    if (kept) summary.value = kept.value.summary.trim()
    if (kept?.isFresh) return
    try {
      summary.value = (await detail.ask()).summary.trim()
    } catch (thrown) {
      developerLog('BooklistCatalog', '文集详情接口失败：summary', asFailure(thrown))
      summary.value ??= ''
      this.failed.add(workId)
    }
  }
}
