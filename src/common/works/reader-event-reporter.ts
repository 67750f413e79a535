import { type ReaderEventsApi, readerEventsApi } from '../../api/recommendations/reader-events-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { developerLog } from '../../core/developer-log'
import { find, service } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { BackendApiError } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'

/** Where a work stood among those that were recommended, and to whom. */
export interface RecommendationAttribution {
  readonly workId: string
  /** The server's name for the list it stood in. */
  readonly requestId: string
  /** Counted from 1, over all pages. */
  readonly position: number
  readonly userId: string
  readonly locale: string
}

interface Batch {
  readonly requestId: string | null
  readonly locale: string
  readonly workIds: readonly string[]
  /** How many works came before these. */
  readonly offset?: number
}

const mostRemembered = 512
const retryDelay = 300

/** Tells the server what became of what it recommended, and what was read. Whatever gets lost is not missed. */
export class ReaderEventReporter {
  private readonly seen = new Set<string>()
  private readonly storage = find(localStorageService)
  private generation = 0

  constructor(private readonly api: ReaderEventsApi) {
    const order = AccountResetOrder.readerEventReporter
    registerAccountReset({ order, name: 'readerEvents', reset: () => this.reset() })
  }

  /** Null for a guest, and for a list that the server gave no name. */
  attributionOf(workId: string, { requestId, locale, workIds, offset = 0 }: Batch): RecommendationAttribution | null {
    const { userId } = this.storage
    const place = workIds.indexOf(workId)
    if (!requestId || !userId || place < 0) return null
    return { workId, requestId, userId, locale, position: offset + place + 1 }
  }

  reportClick = (attribution: RecommendationAttribution | null): Promise<void> =>
    this.report('recommendation_click', attribution)

  /** Counts once for each list that a work stood in. */
  async reportSeen(attribution: RecommendationAttribution | null): Promise<void> {
    if (!attribution) return
    const key = `${attribution.userId}:${attribution.requestId}:${attribution.workId}`
    if (this.seen.has(key)) return
    this.seen.add(key)
    const [oldest] = this.seen
    if (this.seen.size > mostRemembered && oldest) this.seen.delete(oldest)
    await this.report('recommendation_impression', attribution)
  }

  /** Sends an event of a reader's, as long as they are signed in. Tried twice where the server is to blame. */
  async send(event: Readonly<Record<string, unknown>>, userId: string): Promise<void> {
    const [generation, revision] = [this.generation, this.storage.authRevision.peek()]
    const isCurrent = () =>
      generation === this.generation && userId === this.storage.userId && revision === this.storage.authRevision.peek()
    for (const isLast of [false, true]) {
      if (!isCurrent()) return
      try {
        return await this.api.record(event, isCurrent)
      } catch (thrown) {
        const failure = asFailure(thrown)
        if (!isCurrent()) return
        const isWorthAnother = failure instanceof BackendApiError && !isRefusal(failure.httpStatus)
        if (isLast || !isWorthAnother) return developerLog('ReaderEventReporter', '读者事件未确认', failure)
        await new Promise((resolve) => setTimeout(resolve, retryDelay))
      }
    }
  }

  private async report(type: string, attribution: RecommendationAttribution | null): Promise<void> {
    if (!attribution || attribution.userId !== this.storage.userId) return
    const { workId, requestId, position, userId, locale } = attribution
    const metadata = { rec_request_id: requestId, position }
    const event = { event_type: type, work_id: workId, locale, event_id: crypto.randomUUID(), metadata }
    await this.send(event, userId)
  }

  private reset(): void {
    this.generation++
    this.seen.clear()
  }
}

const isRefusal = (status: number | null | undefined) => Boolean(status && status < 500)

export const readerEventReporter = service('ReaderEventReporter', () => new ReaderEventReporter(find(readerEventsApi)))
