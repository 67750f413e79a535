import { type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderTermListResponse } from '../../api/reader/reader-term-api'
import { readerTermApi } from '../../api/reader/reader-term-api'
import type { Latest } from '../../core/latest'
import { find } from '../../core/registry'
import { Failure } from '../../platform/failure'
import type { ReaderCore } from './reader-core'
import type { ReaderPanels } from './reader-panels'
import type { ReaderProgress } from './reader-progress'

/** The names and terms that the reader has met so far, listed while the panel of notes is open. */
export class ReaderTerms {
  private readonly api = find(readerTermApi)
  private readonly terms = signal<ReaderTermListResponse | null>(null)

  constructor(
    private readonly core: ReaderCore,
    private readonly progress: ReaderProgress,
    panels: ReaderPanels,
    private readonly loads: Latest,
  ) {
    const forget = () => {
      this.loads.drop()
      this.terms.value = null
    }
    core.onClear(forget)
    core.watch(() => core.chapter.value, forget)
    core.watch(
      () => panels.panel.value === 'annotation' && core.chapter.value,
      (chapter) => chapter && void this.load(),
    )
  }

  get list(): ReadonlySignal<ReaderTermListResponse | null> {
    return this.terms
  }

  get isLoading(): ReadonlySignal<boolean> {
    return this.loads.busy
  }

  get failure(): ReadonlySignal<Failure | null> {
    return this.loads.failure
  }

  readonly load = (): Promise<void> =>
    this.loads.run(
      async (isCurrent) => {
        // The server lists nothing from behind the place that it knows of.
        if (!(await this.progress.confirm())) throw new Failure('the server does not know where the reader is')
        return this.api.list(this.core.workId, this.core.chapter.peek()?.locale ?? null).ask(isCurrent)
      },
      (terms) => {
        this.terms.value = terms
      },
    )
}
