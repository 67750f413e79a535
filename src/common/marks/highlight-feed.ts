import { batch } from '@preact/signals'
import type { ReaderAnnotationScope } from '../../api/reader/annotation-scope'
import { readerHighlightApi } from '../../api/reader/reader-highlight-api'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { asFailure } from '../../platform/failure'
import type { HighlightStore } from './highlight-store'

/** An account has no changes from before. */
const longAgo = '2000-01-01T00:00:00Z'
const mostPages = 20

/** Brings what was marked on other devices: a scope's whole list once, then only what has changed since. */
export class HighlightFeed {
  private readonly api = find(readerHighlightApi)
  /** The server's time of the last answer, from which changes are asked for. */
  private since: string | null = null
  private running: Promise<boolean> | null = null
  /** Versions of chapters for which the server's own changes have been fetched. */
  private readonly refreshed = new Set<string>()

  constructor(private readonly store: HighlightStore) {}

  /** Loads all highlights of a scope, if nobody has yet. */
  readonly ensure = async (scope: ReaderAnnotationScope, { force = false } = {}): Promise<void> => {
    const { key, id, isPersonal } = scope
    if (id === '' || (!force && this.store.loads.hasLoaded(key))) return
    await this.store.loads.load(key, async (isCurrent) => {
      await this.startFeed()
      const before = this.store.of(key) ?? []
      const list = await (isPersonal ? this.api.listForPersonalBook(id) : this.api.listForWork(id)).ask()
      if (isCurrent()) this.store.replace(key, list, before)
    })
  }

  /** Fetches what has changed; returns whether that was everything. */
  readonly sync = (): Promise<boolean> => {
    if (this.running) return this.running
    const run = this.readChanges().finally(() => {
      if (this.running === run) this.running = null
    })
    this.running = run
    return run
  }

  /** The server moves highlights along when a chapter gets a new text: fetches them, once for each version. */
  readonly refreshForSource = async (chapterId: string, sourceVersion: number): Promise<void> => {
    const key = `${chapterId}@${sourceVersion}`
    if (this.refreshed.has(key)) return
    const isCurrent = this.store.loads.guard()
    // What is under way may have been asked for too early.
    await this.running
    if (isCurrent() && !this.refreshed.has(key) && (await this.sync()) && isCurrent()) this.refreshed.add(key)
  }

  reset(): void {
    this.since = null
    this.running = null
    this.refreshed.clear()
  }

  private async startFeed(): Promise<void> {
    if (this.since !== null) return
    const isCurrent = this.store.loads.guard()
    const { serverTime } = await this.api.list({ limit: 1, updatedAfter: longAgo }).ask()
    if (isCurrent()) this.since ??= serverTime
  }

  private async readChanges(): Promise<boolean> {
    const { since } = this
    if (since === null) return false
    const isCurrent = this.store.loads.guard()
    let cursor: string | null = null
    let now: string | null = null
    try {
      for (let page = 0; page < mostPages; page++) {
        const answer = await this.api.list({ cursor, includePersonal: true, limit: 200, updatedAfter: since }).ask()
        if (!isCurrent()) return false
        if (answer.fullResyncRequired) {
          this.since = answer.serverTime
          this.store.clear()
          return true
        }
        now ??= answer.serverTime
        batch(() => {
          for (const record of answer.items) {
            if (isCurrent(record.ownerKey)) this.store.apply(record)
          }
        })
        cursor = answer.nextCursor
        if (cursor === null) {
          this.since = now ?? since
          return true
        }
      }
    } catch (thrown) {
      developerLog('ReaderHighlightSession', '划线同步失败', asFailure(thrown))
    }
    return false
  }
}
