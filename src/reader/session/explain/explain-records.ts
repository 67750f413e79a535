import type { ReaderExplainRecord } from '../../../api/reader/explain-record'
import type { ReaderTextMode } from '../../../api/reader/explain-request'
import { readerExplainApi } from '../../../api/reader/reader-explain-api'
import { developerLog } from '../../../core/developer-log'
import { find } from '../../../core/registry'
import { SignalMap } from '../../../core/signal-map'
import { asFailure } from '../../../platform/failure'

type Records = readonly ReaderExplainRecord[]

/** The text that explanations belong to: a chapter in one of its languages, or a unit of a book of the reader's own. */
export type ExplainScope =
  | { readonly chapterId: string; readonly locale: string; readonly mode: ReaderTextMode }
  | { readonly bookId: string; readonly unitId: string }

export const explainScopeKey = (scope: ExplainScope): string =>
  'bookId' in scope ? `personal|${scope.bookId}|${scope.unitId}` : `${scope.chapterId}|${scope.locale}|${scope.mode}`

interface LoadedScope {
  readonly scope: ExplainScope
  /** Of the text: with another one the offsets are others. Null where the list couldn't be read. */
  readonly version: string | null
  /** What the server has listed is on its way. */
  isComing?: boolean
}

const none: Records = []

/** The explanations that there are of each text. Those that were deleted here never come back with a late answer. */
export class ExplainRecords {
  private readonly api = find(readerExplainApi)
  private readonly lists = new SignalMap<string, Records>()
  private readonly loaded = new Map<string, LoadedScope>()
  private readonly deleted = new Set<string>()

  of = (scope: ExplainScope): Records => this.lists.get(explainScopeKey(scope)) ?? none

  /** Reads a scope's list, once for each version of its text. After a failure the next visit tries again. */
  readonly load = async (scope: ExplainScope, version: string): Promise<void> => {
    const key = explainScopeKey(scope)
    if (this.loaded.get(key)?.version === version) return
    this.lists.delete(key)
    await this.read({ scope, version })
  }

  /** An explanation that has just been made. */
  add(scope: ExplainScope, record: ReaderExplainRecord): void {
    const list = this.lists.peek(explainScopeKey(scope)) ?? none
    if (!list.some(({ requestId }) => requestId === record.requestId)) {
      this.lists.set(explainScopeKey(scope), [...list, record])
    }
  }

  /** Forgets a deleted one everywhere, and asks which others went with it. */
  async remove(requestId: string): Promise<void> {
    this.deleted.add(requestId)
    const touched: LoadedScope[] = []
    for (const [key, loaded] of this.loaded) {
      const list = this.lists.peek(key) ?? none
      const left = list.filter((record) => record.requestId !== requestId)
      if (left.length === list.length && !loaded.isComing) continue
      this.lists.set(key, left)
      touched.push(loaded)
    }
    await Promise.all(touched.map((loaded) => this.read(loaded)))
  }

  reset(): void {
    this.lists.clear()
    this.loaded.clear()
    this.deleted.clear()
  }

  private async read(loaded: LoadedScope): Promise<void> {
    const { scope } = loaded
    const key = explainScopeKey(scope)
    const before = new Set(this.lists.peek(key))
    // Each read has an entry of its own, which only the newest one finds again.
    const entry: LoadedScope = { ...loaded, isComing: true }
    this.loaded.set(key, entry)
    const isCurrent = () => this.loaded.get(key) === entry
    try {
      const answer = await ('bookId' in scope
        ? this.api.personalUnitRecords(scope.bookId, scope.unitId)
        : this.api.chapterRecords(scope.chapterId, scope.locale, scope.mode)
      ).ask()
      if (!isCurrent()) return
      const listed = answer
        .filter(({ requestId }) => !this.deleted.has(requestId))
        .sort((a, b) => (a.createdAt?.getTime() ?? 0) - (b.createdAt?.getTime() ?? 0))
      const ids = new Set(listed.map(({ requestId }) => requestId))
      const made = (this.lists.peek(key) ?? none).filter((record) => !before.has(record) && !ids.has(record.requestId))
      this.lists.set(key, [...listed, ...made])
      entry.isComing = false
    } catch (thrown) {
      developerLog('ReaderExplainSession', '解释过的记录取不到', asFailure(thrown))
      if (isCurrent()) this.loaded.set(key, { scope, version: null })
    }
  }
}
