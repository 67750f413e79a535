import { type ReadonlySignal, signal } from '@preact/signals'
import { developerLog } from '../core/developer-log'
import { type Latest, type Load, Superseded } from '../core/latest'
import { Failure } from '../platform/failure'

interface RefreshableListOptions<T> {
  /** Loads the whole list; null when there is nothing to deliver, and then nothing changes. */
  readonly fetchItems: (load: Load) => Promise<readonly T[] | null>
  /** The controller's name in the developer log. */
  readonly source: string
  readonly loadFailureMessage: string
}

/**
 * The one list that a page shows: its first load, a retry after a failure, and a quiet refresh that keeps what is shown
 * when it fails.
 *
 *     readonly works = new RefreshableList(this.latest(() => this.kind.value), { fetchItems: ..., ... })
 */
export class RefreshableList<T> {
  /** The owner may add further pages or take an item out. */
  readonly items = signal<readonly T[]>([])

  private readonly loading = signal(true)
  private readonly error = signal<Failure | null>(null)
  private hasFailedRefresh = false

  constructor(
    private readonly loads: Latest,
    private readonly options: RefreshableListOptions<T>,
  ) {}

  /** From the start until the first load is done, and during a retry; a refresh leaves the list visible. */
  get isLoading(): ReadonlySignal<boolean> {
    return this.loading
  }

  /** Why the list is empty, when that is the fault of the last load. */
  get loadError(): ReadonlySignal<Failure | null> {
    return this.error
  }

  /** The first load and every retry. */
  loadPage = (): Promise<void> => {
    this.loading.value = true
    return this.load((failure) => {
      this.items.value = []
      this.error.value = failure
    })
  }

  /** For pulling to refresh; `consumeRefreshFailure` then tells whether the reader has to hear of a failure. */
  refreshAll = (): Promise<void> =>
    this.load(() => {
      this.hasFailedRefresh = true
    })

  /** For a refresh that the reader did not ask for. */
  refreshUnasked = (): Promise<void> =>
    this.load(() => {
      this.hasFailedRefresh = false
    })

  consumeRefreshFailure(): boolean {
    const hasFailed = this.hasFailedRefresh
    this.hasFailedRefresh = false
    return hasFailed
  }

  private async load(onFailure: (failure: Failure) => void): Promise<void> {
    await this.loads.run(async (load) => {
      try {
        const items = await this.options.fetchItems(load)
        if (!items || !load.isCurrent()) return
        this.items.value = items
        this.error.value = null
        this.hasFailedRefresh = false
      } catch (thrown) {
        if (!(thrown instanceof Failure)) throw thrown
        if (!load.isCurrent() || thrown instanceof Superseded) return
        developerLog(this.options.source, this.options.loadFailureMessage, thrown)
        onFailure(thrown)
      }
    })
    if (!this.loads.busy.peek()) this.loading.value = false
  }
}
