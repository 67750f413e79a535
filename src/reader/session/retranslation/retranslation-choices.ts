import { type ReadonlySignal, signal } from '@preact/signals'
import {
  type ReaderRetranslationChapterVariants,
  readerRetranslationApi,
} from '../../../api/reader/reader-retranslation-api'
import { developerLog } from '../../../core/developer-log'
import { find } from '../../../core/registry'
import { SignalMap } from '../../../core/signal-map'
import { BackendApiError } from '../../../net/backend-api-error'
import { asFailure } from '../../../platform/failure'

const keyOf = (chapterId: string, locale: string | null) => `${chapterId}|${locale}`

/** Which new translations the reader has chosen to read, chapter by chapter. */
export class RetranslationChoices {
  private readonly api = find(readerRetranslationApi)
  private readonly chosen = new SignalMap<string, ReaderRetranslationChapterVariants>()
  private readonly offered = signal(true)
  private readonly loading = new Map<string, Promise<void>>()
  private generation = 0

  /** False once the server has said that this reader can't have anything translated. */
  get isOffered(): ReadonlySignal<boolean> {
    return this.offered
  }

  of = (chapterId: string, locale: string | null): ReaderRetranslationChapterVariants | null =>
    this.chosen.get(keyOf(chapterId, locale)) ?? null

  /** Asks for them, if nobody has yet. */
  readonly load = (chapterId: string, locale: string | null): Promise<void> => {
    const key = keyOf(chapterId, locale)
    const known = this.loading.get(key)
    if (known) return known
    if (!this.offered.peek() || this.chosen.peek(key)) return Promise.resolve()
    const load = this.read(chapterId, key).finally(() => {
      if (this.loading.get(key) === load) this.loading.delete(key)
    })
    this.loading.set(key, load)
    return load
  }

  set(chapterId: string, locale: string | null, variants: ReaderRetranslationChapterVariants): void {
    this.chosen.set(keyOf(chapterId, locale), variants)
  }

  forget = (chapterId: string, locale: string | null): void => this.chosen.delete(keyOf(chapterId, locale))

  reset(): void {
    this.generation++
    this.chosen.clear()
    this.loading.clear()
    this.offered.value = true
  }

  private async read(chapterId: string, key: string): Promise<void> {
    const { generation } = this
    try {
      const variants = await this.api.chapterVariants(chapterId).ask()
      // What the reader has chosen meanwhile is newer.
      if (generation === this.generation && !this.chosen.peek(key)) this.chosen.set(key, variants)
    } catch (thrown) {
      const failure = asFailure(thrown)
      developerLog('ReaderRetranslationSession', '重译选用读取失败', failure)
      const isMissing = failure instanceof BackendApiError && failure.isGone
      if (isMissing && generation === this.generation) this.offered.value = false
    }
  }
}
