import { computed, signal } from '@preact/signals'
import { readerCoinsApi } from '../../api/coins/reader-coins-api'
import type { Latest } from '../../core/latest'
import { isGuest } from '../../core/present-account'
import { find } from '../../core/registry'
import { ignoreFailure } from '../../platform/failure'

export interface TipWork {
  readonly workId: string
  readonly title: string
  readonly author: string
}

/** The server is asked about so many at a time. */
const batchLength = 4

/** Which of a page's works take tips. The page offers a tip only while there are some. */
export class TippableWorks {
  private readonly api = find(readerCoinsApi)
  private readonly candidates = signal<readonly TipWork[]>([])
  private readonly takers = signal<ReadonlySet<string>>(new Set())

  constructor(private readonly loads: Latest) {
    loads.onAccountChange(() => {
      this.takers.value = new Set()
      void this.ask()
    })
  }

  readonly works = computed(() => this.candidates.value.filter(({ workId }) => this.takers.value.has(workId)))

  set(works: readonly TipWork[]): void {
    this.candidates.value = works
    void this.ask()
  }

  /** A work about which the server can't say anything is left out. */
  private async ask(): Promise<void> {
    if (isGuest()) return this.loads.drop()
    const unknown = this.candidates.peek().filter(({ workId }) => !this.takers.peek().has(workId))
    const takesTips = async ({ workId }: TipWork) => (await this.api.pricing(workId).ask()).tipAvailable
    const askAll = async (isWanted: () => boolean) => {
      for (let start = 0; start < unknown.length && isWanted(); start += batchLength) {
        const batch = unknown.slice(start, start + batchLength)
        const answers = await Promise.all(batch.map((work) => takesTips(work).catch(ignoreFailure)))
        const found = batch.filter((_, place) => answers[place]).map(({ workId }) => workId)
        if (isWanted()) this.takers.value = new Set([...this.takers.peek(), ...found])
      }
    }
    await this.loads.run(askAll, () => {})
  }
}
