import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { readerBookshelfApi, type SavedWork } from '../../api/shelf/reader-bookshelf-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { Behavior } from '../../core/behavior'
import { developerLog } from '../../core/developer-log'
import { Latest } from '../../core/latest'
import { isGuest, sameAccount } from '../../core/present-account'
import { find, service } from '../../core/registry'
import { KeptChoices } from '../sending/kept-choices'
import type { Choice } from '../sending/own-choices'

type Works = readonly SavedWork[]

/** Longer than a slow line needs between two works that another tab takes off together, in milliseconds. */
const pause = 2000

/** Which works the reader has saved, the same on every page that shows a heart. Lives as long as the app. */
export class BookshelfSession {
  private readonly api = find(readerBookshelfApi)
  private readonly loads = new Latest({ isClosed: false })
  private readonly saved = signal<Works>([])
  private readonly loaded = signal(false)
  private readonly choices = new KeptChoices('shelf', 'BookshelfSession', '书架写请求失败', (workId, isSaved) =>
    this.choice(workId, isSaved, this.refresh),
  )
  private readonly savedIds = computed(() => new Set(this.saved.value.map(({ workId }) => workId)))
  private loading: Promise<void> | null = null
  private calm: Promise<Works> | null = null
  private lastQuestion = 0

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

  get isLoading() {
    return this.loads.busy
  }

  get failure() {
    return this.loads.failure
  }

  /** `fallback` is what the page's own answer says of the work. */
  isInBookshelf = (workId: string, fallback = false): boolean =>
    this.choices.isOn(workId, fallback || this.savedIds.value.has(workId))

  /** The server's count with the reader's own change in it. */
  displayCount = (workId: string, count: number, fallback: boolean): number =>
    this.choices.count(workId, count, fallback, this.isInBookshelf(workId, fallback))

  /** Asks the server, whatever is kept: how far the reader has come in each work changes with every page. */
  refresh = async (): Promise<void> => {
    if (isGuest()) {
      this.loads.drop()
      this.saved.value = []
    } else {
      const list = this.api.list()
      const take = (works: Works) => {
        this.saved.value = works
        this.loaded.value = true
      }
      const kept = this.loaded.peek() ? null : list.kept()
      if (kept) take(kept.value)
      await this.loads.run(list.ask, (works) => {
        take(works)
        this.choices.learn((workId) => this.savedIds.peek().has(workId))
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
  toggle = (workId: string, fallback = false): Promise<boolean> =>
    this.choices.choose(workId, !this.isInBookshelf(workId, fallback))

  /** Takes works off, one after the other. False when the server refused some: these stay. */
  removeAll = async (workIds: readonly string[]): Promise<boolean> => {
    const isSameAccount = sameAccount()
    let areGone = true
    for (const workId of workIds) {
      areGone = isSameAccount() && (await this.choices.choose(workId, false, this.choice(workId, false))) && areGone
    }
    await this.refresh()
    return areGone
  }

  /** For a guest who wanted to save a work and has signed in for it. What is saved already stays. */
  addAfterSignIn = async (workId: string): Promise<void> => {
    await this.refresh()
    if (!this.isInBookshelf(workId)) await this.toggle(workId)
  }

  private choice(workId: string, isSaved: boolean, then?: () => Promise<void>): Choice {
    const isSameAccount = sameAccount()
    const save = async () => {
      await (isSaved ? this.api.add(workId) : this.api.remove(workId))
      Behavior.track(isSaved ? 'shelf_add' : 'shelf_remove', { workId })
      if (isSameAccount()) await then?.()
    }
    const read = async () => (await this.askInCalm()).some((work) => work.workId === workId)
    return { save, read }
  }

  /**
   * Asks once for a row of questions, after the last of them: another tab may take many works off, and many that were saved in
   * a tunnel come out of it together.
   */
  private askInCalm(): Promise<Works> {
    this.lastQuestion = Date.now()
    const ask = async () => {
      while (Date.now() - this.lastQuestion < pause) await new Promise((resolve) => setTimeout(resolve, pause))
      this.calm = null
      return this.api.list().ask()
    }
    this.calm ??= ask()
    return this.calm
  }

  private reset(): void {
    this.loads.drop()
    this.saved.value = []
    this.choices.reset()
    this.loaded.value = false
    this.loading = null
  }
}

export const bookshelfSession = service('BookshelfSession', () => new BookshelfSession())
