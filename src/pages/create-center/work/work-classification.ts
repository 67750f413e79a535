import { computed, signal } from '@preact/signals'
import type { ClassificationValue } from '../../../api/explore/classification'
import { exploreApi } from '../../../api/explore/explore-api'
import type { CatalogClassificationJob } from '../../../api/publishing/author-work'
import { Sending } from '../../../common/sending/sending'
import { Latest } from '../../../core/latest'
import { find } from '../../../core/registry'
import { VarnelClassificationText } from '../../../text/groups/book-detail/classification-text'
import { textNow } from '../../../text/use-text'
import type { WorkCore } from './work-core'

/** What the catalogue finds out about a work by reading it. */
export class WorkClassification {
  readonly job = signal<CatalogClassificationJob | null>(null)
  private readonly dictionary = signal<readonly ClassificationValue[]>([])
  private readonly loads: Latest
  /** Asked for, and the server hasn't begun yet. */
  private readonly isAwaited = signal(false)
  readonly starting: Sending<string, CatalogClassificationJob>

  constructor(
    private readonly core: WorkCore,
    private readonly isChanged: () => boolean,
  ) {
    this.loads = new Latest(core.life)
    this.starting = new Sending('WorkClassification', {
      send: (fingerprint, key) => core.api.startClassification(core.workId, fingerprint, key),
      failed: () => textNow(VarnelClassificationText).failed,
    })
  }

  readonly isLoading = computed(() => this.loads.busy.value || this.starting.isBusy.value)
  readonly failure = computed(() => (this.isLoading.value ? null : this.loads.failure.value))

  /** The values have their names in the language of the interface: to be loaded again with it. */
  load = async (): Promise<void> => {
    const ask = async (isCurrent: () => boolean) => {
      const job = await this.core.api.classificationLatest(this.core.workId).ask(isCurrent)
      return { job, dictionary: await find(exploreApi).classificationDictionary().ask(isCurrent) }
    }
    await this.loads.run(ask, ({ job, dictionary }) => {
      this.take(job)
      this.dictionary.value = dictionary
    })
  }

  labelOf = (key: string): string => this.dictionary.value.find((value) => value.key === key)?.label ?? key

  readonly canStart = computed(() => {
    const job = this.job.value
    if (!job || this.isLoading.value || this.isAwaited.value || this.failure.value || this.isChanged()) return false
    const isOver = ['succeeded', 'stale', 'failed'].includes(job.status)
    return job.status === 'not_assessed' || (!job.sourceCurrent && isOver)
  })

  start = async (): Promise<void> => {
    const job = this.job.peek()
    if (!this.canStart.peek() || !job) return
    const sent = await this.starting.run(job.sourceFingerprint)
    if (sent?.end !== 'done') return
    this.isAwaited.value = true
    this.take(sent.answer)
  }

  private take(job: CatalogClassificationJob): void {
    if (job.workId !== this.core.workId) return
    this.job.value = job
    if (job.status !== 'not_assessed') this.isAwaited.value = false
  }
}
