import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderWorkContentSearchItem } from '../../../api/works/reader-work-api'
import type { Latest, Read } from '../../../core/latest'

export interface ReaderContentSearchScope {
  readonly locale: string | null
  /** Searches the original, and not the text that is shown. */
  readonly isSource: boolean
}

export interface ReaderContentSearchAnswer {
  readonly items: readonly ReaderWorkContentSearchItem[]
  /** There are more places than the server lists. */
  readonly truncated: boolean
}

export type AskForContent = (words: string, scope: ReaderContentSearchScope) => Read<ReaderContentSearchAnswer>

/** Who types is searched for when they pause, in milliseconds. */
const pause = 300

/** Finds words in a book. What was found stays until something else is searched for, also while nobody looks. */
export class ReaderContentSearch {
  private readonly answerSignal = signal<ReaderContentSearchAnswer | null>(null)
  private readonly scopeSignal = signal<ReaderContentSearchScope>({ locale: null, isSource: false })
  private readonly waiting = signal(false)
  private answered = ''
  private timer: ReturnType<typeof setTimeout> | undefined
  /** As it is typed. */
  readonly query = signal('')

  constructor(
    private readonly ask: AskForContent,
    private readonly loads: Latest,
  ) {}

  get answer(): ReadonlySignal<ReaderContentSearchAnswer | null> {
    return this.answerSignal
  }

  get scope(): ReadonlySignal<ReaderContentSearchScope> {
    return this.scopeSignal
  }

  get failure() {
    return this.loads.failure
  }

  readonly isLoading: ReadonlySignal<boolean> = computed(() => this.waiting.value || this.loads.busy.value)

  readonly words: ReadonlySignal<string> = computed(() => this.query.value.trim())

  /** In another text the same words stand elsewhere. */
  readonly prepare = (scope: ReaderContentSearchScope): void => {
    const { locale, isSource } = this.scopeSignal.peek()
    if (scope.locale === locale && scope.isSource === isSource) return
    this.scopeSignal.value = scope
    this.answerSignal.value = null
    void this.searchNow()
  }

  readonly type = (query: string): void => {
    this.query.value = query
    const words = this.words.peek()
    this.drop()
    if (words !== this.answered) this.answerSignal.value = null
    if (words === '' || this.answerSignal.peek()) return
    this.waiting.value = true
    this.timer = setTimeout(() => void this.searchNow(), pause)
  }

  readonly searchNow = async (): Promise<void> => {
    this.drop()
    const words = this.words.peek()
    if (words === '') return
    await this.loads.run(this.ask(words, this.scopeSignal.peek()).ask, (answer) => {
      this.answered = words
      this.answerSignal.value = answer
    })
  }

  readonly clear = (): void => this.type('')

  private drop() {
    clearTimeout(this.timer)
    this.waiting.value = false
    this.loads.drop()
  }
}
