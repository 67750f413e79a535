import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { readerBookshelfApi } from '../../api/shelf/reader-bookshelf-api'
import type { ReaderWorkCardResponse } from '../../api/works/reader-work'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { Behavior } from '../../core/behavior'
import { developerLog } from '../../core/developer-log'
import { Latest } from '../../core/latest'
import { isGuest, presentAccount } from '../../core/present-account'
import { find, service } from '../../core/registry'
import { asFailure } from '../../platform/failure'

type Works = readonly ReaderWorkCardResponse[]

/** Which works the reader has saved, the same on every page that shows a heart. Lives as long as the app. */
export class BookshelfSession {
  private readonly api = find(readerBookshelfApi)
  private readonly loads = new Latest({ isClosed: false })
  private readonly saved = signal<Works>([])
  private readonly loaded = signal(false)
  private readonly pendingIds = signal<ReadonlySet<string>>(new Set())
  /** What the reader has chosen here. It goes before every list, which may be older. */
  private readonly choices = signal<ReadonlyMap<string, boolean>>(new Map())
  private readonly savedIds = computed(() => new Set(this.saved.value.map(({ workId }) => workId)))
  private loading: Promise<void> | null = null

  constructor() {
    registerAccountReset({ order: AccountResetOrder.bookshelfSession, name: 'bookshelf', reset: () => this.reset() })
  }

  /** The saved works in the server's order, as the last load brought them. */
  get works(): ReadonlySignal<Works> {
    return this.saved
  }

  /** Whether a load has come to an end, well or not; before it, nobody can say that the shelf is empty. */
  get hasLoaded(): ReadonlySignal<boolean> {
    return this.loaded
  }

  get failure() {
    return this.loads.failure
  }

  isPending = (workId: string): boolean => this.pendingIds.value.has(workId)

  /** `fallback` is what the page's own answer says of the work. */
  isInBookshelf = (workId: string, fallback = false): boolean =>
    this.choices.value.get(workId) ?? (fallback || this.savedIds.value.has(workId))

  /** The server's count with the reader's own change in it. */
  displayCount(workId: string, count: number, fallback: boolean): number {
    const isSaved = this.isInBookshelf(workId, fallback)
    return Math.max(0, count + Number(isSaved) - Number(fallback))
  }

  refresh = async (): Promise<void> => {
    if (isGuest()) {
      this.loads.drop()
      this.saved.value = []
    } else {
      await this.loads.show(this.api.list(), (works) => {
        this.saved.value = works
        this.loaded.value = true
      })
      const failure = this.loads.failure.peek()
      if (failure) developerLog('BookshelfSession', '书架列表加载失败', failure)
    }
    if (!this.loads.busy.peek()) this.loaded.value = true
  }

  /** For who needs the list once, such as a picker of covers. */
  ensureLoaded = (): Promise<void> => {
    if (this.loaded.peek()) return Promise.resolve()
    this.loading ??= this.refresh().finally(() => {
      this.loading = null
    })
    return this.loading
  }

  /** Saves a work or takes it off. The page shows the choice at once; false when the server refused it. */
  toggle = async (workId: string, fallback = false): Promise<boolean> => {
    if (workId === '' || this.pendingIds.peek().has(workId) || isGuest()) return false
    const account = presentAccount()
    const previous = this.choices.peek().get(workId)
    const isSaved = !this.isInBookshelf(workId, fallback)
    this.mark(workId, true)
    this.choose(workId, isSaved)
    try {
      await (isSaved ? this.api.add(workId) : this.api.remove(workId))
      Behavior.track(isSaved ? 'shelf_add' : 'shelf_remove', { workId })
      if (account === presentAccount()) await this.refresh()
      return true
    } catch (thrown) {
      developerLog('BookshelfSession', `书架写请求失败：${workId}`, asFailure(thrown))
      if (account === presentAccount()) this.choose(workId, previous)
      return false
    } finally {
      if (account === presentAccount()) this.mark(workId, false)
    }
  }

  /** For a guest who wanted to save a work and has signed in for it. What is saved already stays. */
  addAfterSignIn = async (workId: string): Promise<void> => {
    await this.refresh()
    if (!this.isInBookshelf(workId)) await this.toggle(workId)
  }

  private reset(): void {
    this.loads.drop()
    this.saved.value = []
    this.choices.value = new Map()
    this.pendingIds.value = new Set()
    this.loaded.value = false
    this.loading = null
  }

  private choose(workId: string, isSaved: boolean | undefined): void {
    const choices = new Map(this.choices.peek())
    if (isSaved === undefined) choices.delete(workId)
    else choices.set(workId, isSaved)
    this.choices.value = choices
  }

  private mark(workId: string, isPending: boolean): void {
    const ids = new Set(this.pendingIds.peek())
    if (isPending) ids.add(workId)
    else ids.delete(workId)
    this.pendingIds.value = ids
  }
}

export const bookshelfSession = service('BookshelfSession', () => new BookshelfSession())
