import { type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { startPoller } from '../../core/poller'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import type { ReaderCore } from './reader-core'
import { isTrialChapter } from './reader-directory'
import type { ReaderTurns } from './reader-turns'

type Chapter = ReaderChapterResponse

const minute = 60_000
/** After so long nobody asks by themselves any more. */
const patience = 5 * minute
/** Notes that are translated after their chapter come soon, or not while anybody waits. */
const mostNoteChecks = 6

/** How the translation of the chapter in view fares while something else is shown, or nothing. */
export type ReaderTranslationState =
  | { readonly kind: 'awaited'; readonly since: number }
  /** Nobody asks any more, until the reader does. */
  | { readonly kind: 'stopped' }
  | { readonly kind: 'failed' }
  /** Finished, and held until the reader wants it: a text isn't exchanged under their eyes. */
  | { readonly kind: 'ready'; readonly chapter: Chapter }

interface WaitOptions {
  readonly isShowingSource: ReadonlySignal<boolean>
  /** Whether the reader is in front. */
  readonly isSeen: () => boolean
}

/** Asks the server again and again for what the chapter in view still lacks. */
export class TranslationWait {
  readonly state = signal<ReaderTranslationState | null>(null)
  private readonly noteChecks = new Map<string, number>()
  private askingSince = Date.now()

  constructor(
    private readonly core: ReaderCore,
    private readonly turns: ReaderTurns,
    private readonly options: WaitOptions,
  ) {
    const { wanted, interval, poll } = this
    const onBroken = () => {
      this.state.value = { kind: 'stopped' }
    }
    core.watch(wanted, () => {
      this.askingSince = Date.now()
    })
    core.onClose(startPoller({ wanted, interval, isSeen: options.isSeen, poll, onBroken }))
    core.onClose(listenToLifecycle({ resumed: () => this.isWaiting && this.start() }))
  }

  /** The patience of who waits begins anew. */
  start(): void {
    this.state.value = { kind: 'awaited', since: Date.now() }
  }

  /** Whether a finished text would be news. */
  get isWaiting(): boolean {
    const { kind } = this.state.peek() ?? {}
    return kind === 'awaited' || kind === 'stopped'
  }

  private readonly wanted = (): string | null => {
    const chapter = this.core.chapter.value
    const state = this.state.value
    if (!chapter) return null
    const { chapterId } = chapter
    if (state?.kind === 'awaited') return `${chapterId} since ${state.since}`
    return this.lacksNotes(chapter) || this.isAtEnd() ? chapterId : null
  }

  private readonly interval = () => (Date.now() - this.askingSince < minute ? 5000 : 15_000)

  private readonly poll = async () => {
    const chapter = this.core.chapter.peek()
    if (!chapter) return
    const { chapterId } = chapter
    if (this.state.peek()?.kind === 'awaited') {
      await this.core.refresh.chapter(chapterId)
      const state = this.state.peek()
      if (state?.kind === 'awaited' && Date.now() - state.since >= patience) this.state.value = { kind: 'stopped' }
    } else if (this.lacksNotes(chapter)) {
      this.noteChecks.set(chapterId, (this.noteChecks.get(chapterId) ?? 0) + 1)
      await this.core.refresh.chapter(chapterId)
    }
    if (this.isAtEnd()) this.turns.lookAhead()
  }

  private lacksNotes({ chapterId, footnotesTranslationStatus }: Chapter): boolean {
    const isPending = footnotesTranslationStatus === 'pending' && !this.options.isShowingSource.value
    return isPending && (this.noteChecks.get(chapterId) ?? 0) < mostNoteChecks
  }

  /** The next chapter may be finished while the reader looks at the end of this one. */
  private isAtEnd(): boolean {
    const { slice, page } = this.core.pages.location.value ?? {}
    return page?.isChapterEnd === true && !isTrialChapter(slice?.item)
  }
}
