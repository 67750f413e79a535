import { type ReadonlySignal, signal } from '@preact/signals'
import {
  type ReaderRetranslationChapterVariants,
  ReaderRetranslationRange,
  ReaderRetranslationRequest,
  type ReaderRetranslationSelection,
  ReaderRetranslationStyles,
  type ReaderRetranslationVariant,
  readerRetranslationApi,
} from '../../../api/reader/reader-retranslation-api'
import { developerLog } from '../../../core/developer-log'
import { newIdempotencyKey } from '../../../core/idempotency-key'
import { find } from '../../../core/registry'
import { BackendApiError, needsNewKey } from '../../../net/backend-api-error'
import { insistently, sendAgain } from '../../../net/sent'
import { listenToLifecycle } from '../../../platform/app-lifecycle'
import { asFailure, type Failure } from '../../../platform/failure'
import { RetranslationChoices } from './retranslation-choices'

export type ReaderRetranslationPhase =
  'loading' | 'compose' | 'generating' | 'ready' | 'slow' | 'failed' | 'unknown' | 'error'

type Rounds = readonly ReaderRetranslationVariant[]

export interface RetranslationFlow {
  readonly range: ReaderRetranslationRange
  readonly phase: ReaderRetranslationPhase
  readonly rounds: Rounds
  /** The round that the reader looks at. */
  readonly shown: ReaderRetranslationVariant | null
  /** Why nothing came, in the phase "error". */
  readonly failure: Failure | null
}

/** How long somebody waits for a translation, and how long at most between two questions, in milliseconds. */
const patience = 60_000
const longestWait = 8000

/** Has a few paragraphs translated anew, round by round, and lets the reader choose what to read. */
export class ReaderRetranslationSession {
  private readonly api = find(readerRetranslationApi)
  private readonly flowSignal = signal<RetranslationFlow | null>(null)
  private readonly stylesSignal = signal<ReaderRetranslationStyles | null>(null)
  private readonly stylesFailedSignal = signal(false)
  private readonly choosingSignal = signal(false)
  readonly choices = new RetranslationChoices()
  /** None for the server's usual one. */
  readonly style = signal<string | null>(null)
  /** A round of each passage, by which all of them are found again. */
  private readonly threads = new Map<string, string>()
  /** A request that the server may have got, with its key: the same one again is no second request. */
  private sent: { readonly words: string; readonly key: string } | null = null
  /** What failed, to be done once more. */
  private again: (() => Promise<void>) | null = null
  private visit = 0
  private isOpen = false
  private generation = 0
  private deadline = 0
  private readonly stopListening = listenToLifecycle({ resumed: () => this.comeBack() })

  /** What was opened last; it stays while the sheet around it slides away. Null before, and for another account. */
  get flow(): ReadonlySignal<RetranslationFlow | null> {
    return this.flowSignal
  }

  get styles(): ReadonlySignal<ReaderRetranslationStyles | null> {
    return this.stylesSignal
  }

  get haveStylesFailed(): ReadonlySignal<boolean> {
    return this.stylesFailedSignal
  }

  get isChoosing(): ReadonlySignal<boolean> {
    return this.choosingSignal
  }

  /** What may be asked for; what is usual, until the server has said. */
  get limits() {
    return (this.stylesSignal.value ?? ReaderRetranslationStyles({})).limits
  }

  /** `chosen` is the translation that the reader has chosen for these paragraphs before. */
  readonly open = (range: ReaderRetranslationRange, chosen: ReaderRetranslationSelection | null): void => {
    this.visit++
    this.isOpen = true
    this.style.value = null
    this.flowSignal.value = { range, phase: 'compose', rounds: [], shown: null, failure: null }
    if (chosen) this.threads.set(ReaderRetranslationRange.key(range), chosen.variantId)
    if (!this.stylesSignal.peek()) void this.loadStyles()
    const known = this.threads.get(ReaderRetranslationRange.key(range))
    if (known) void this.loadThread(range, known)
  }

  readonly close = (): void => {
    this.visit++
    this.isOpen = false
  }

  /** Chooses a style, or takes the choice back. */
  readonly selectStyle = (key: string): void => {
    this.style.value = this.style.peek() === key ? null : key
  }

  readonly loadStyles = async (): Promise<void> => {
    const { generation } = this
    this.stylesFailedSignal.value = false
    try {
      const styles = await this.api.styles().ask()
      if (generation === this.generation) this.stylesSignal.value = styles
    } catch (thrown) {
      developerLog('ReaderRetranslationSession', '重译风格读取失败', asFailure(thrown))
      if (generation === this.generation) this.stylesFailedSignal.value = true
    }
  }

  /** `onArrived` is told once the server has the wish, also after the sheet has closed. */
  readonly submit = async (wish: string, onArrived = () => {}): Promise<void> => {
    const flow = this.flowSignal.peek()
    if (!flow || flow.phase === 'generating') return
    const { chapterId, sourceVersion, paragraphStart, paragraphEnd, preview } = flow.range
    const about = { chapterId, sourceVersion, paragraphStart, paragraphEnd, preview }
    const request = { ...about, styleKey: this.style.peek(), instruction: wish.trim() || null }
    await this.create(flow.range, request, onArrived)
  }

  /** Does once more what has failed. */
  readonly retry = async (): Promise<void> => {
    if (this.flowSignal.peek()?.phase !== 'generating') await this.again?.()
  }

  /** Goes on waiting. */
  readonly checkAgain = async (): Promise<void> => {
    const pending = this.flowSignal.peek()?.rounds.findLast(({ isPending }) => isPending)
    if (pending) await this.follow(pending, ++this.visit)
  }

  readonly showRound = (shown: ReaderRetranslationVariant): void => this.change({ shown })

  readonly isAdopted = ({ variantId }: ReaderRetranslationVariant): boolean => {
    const { range } = this.flowSignal.value ?? {}
    const chosen = range && this.choices.of(range.chapterId, range.locale)
    return chosen?.selections.some((selection) => selection.variantId === variantId) ?? false
  }

  /** Reads the shown round from now on. Returns whether that came about; throws when the server doesn't agree. */
  readonly adopt = (): Promise<boolean> => this.choose((shown) => this.api.select(shown.chapterId, shown.variantId))

  /** Goes back to the translation that everybody reads. */
  readonly restore = (): Promise<boolean> => this.choose((shown) => this.api.unselect(shown.chapterId, shown.variantId))

  reset(): void {
    this.generation++
    this.close()
    this.choices.reset()
    this.threads.clear()
    this.sent = this.again = null
    this.flowSignal.value = this.stylesSignal.value = null
    this.choosingSignal.value = false
  }

  dispose(): void {
    this.stopListening()
    this.reset()
  }

  /** The time that the phone lay aside doesn't count. */
  private comeBack() {
    this.deadline = Date.now() + patience
    if (this.isOpen && this.flowSignal.peek()?.phase === 'slow') void this.checkAgain()
  }

  private change(change: Partial<RetranslationFlow>) {
    const flow = this.flowSignal.peek()
    if (flow) this.flowSignal.value = { ...flow, ...change }
  }

  private async choose(
    save: (shown: { chapterId: string; variantId: string }) => Promise<ReaderRetranslationChapterVariants>,
  ): Promise<boolean> {
    const { range, shown } = this.flowSignal.peek() ?? {}
    if (!range || !shown?.isReady || this.choosingSignal.peek()) return false
    const { generation } = this
    this.choosingSignal.value = true
    const sent = await sendAgain(() => save({ chapterId: range.chapterId, variantId: shown.variantId }))
    // Counts also when the sheet has been closed, but not for another account.
    if (generation !== this.generation) return false
    this.choosingSignal.value = false
    if (sent.end !== 'done') throw sent.failure
    this.choices.set(range.chapterId, range.locale, sent.answer)
    return true
  }

  private async create(
    range: ReaderRetranslationRange,
    request: ReaderRetranslationRequest,
    onArrived: () => void,
  ): Promise<void> {
    const visit = ++this.visit
    const words = JSON.stringify([request.chapterId, ReaderRetranslationRequest.toJson(request)])
    const { key } = this.sent?.words === words ? this.sent : { key: newIdempotencyKey() }
    this.sent = { words, key }
    this.again = () => this.create(range, request, onArrived)
    this.change({ phase: 'generating', failure: null })
    try {
      const variant = await insistently(() => this.api.create(request, key))
      this.sent = null
      onArrived()
      this.threads.set(ReaderRetranslationRange.key(range), variant.variantId)
      if (visit === this.visit) await this.follow(variant, visit)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (needsNewKey(failure)) this.sent = null
      this.fail(failure, visit)
    }
  }

  private async loadThread(range: ReaderRetranslationRange, variantId: string): Promise<void> {
    const visit = ++this.visit
    this.again = () => this.loadThread(range, variantId)
    this.change({ phase: 'loading', failure: null })
    try {
      const rounds = await this.api.thread(variantId).ask()
      if (visit !== this.visit) return
      const wanted = rounds.find((round) => round.variantId === variantId) ?? rounds.at(-1)
      const shown = rounds.findLast(({ isPending }) => isPending) ?? wanted
      // A round that has failed can't be had again by looking at it: the reader says anew what they wish for.
      this.again = async () => this.change({ phase: 'compose' })
      this.change({ rounds, shown: shown ?? null, phase: 'compose' })
      if (shown) await this.follow(shown, visit)
    } catch (thrown) {
      const failure = asFailure(thrown)
      const isGone = failure instanceof BackendApiError && failure.code === 'retranslation_variant_not_found'
      if (!isGone) return this.fail(failure, visit)
      this.threads.delete(ReaderRetranslationRange.key(range))
      if (visit === this.visit) this.change({ phase: 'compose' })
    }
  }

  /** Shows a round, and asks for it until it is finished. A failed question is no reason to give up. */
  private async follow(first: ReaderRetranslationVariant, visit: number): Promise<void> {
    let variant = first
    let pause = first.pollAfterMs
    this.deadline = Date.now() + patience
    this.put(variant)
    while (variant.isPending) {
      this.change({ phase: 'generating' })
      const left = this.deadline - Date.now()
      if (left <= 0) return this.change({ phase: 'slow' })
      await new Promise((resolve) => setTimeout(resolve, Math.min(left, pause)))
      if (visit !== this.visit) return
      try {
        variant = await this.api.variant(variant.variantId).ask()
        if (visit !== this.visit) return
        pause = variant.pollAfterMs
        this.put(variant)
      } catch (thrown) {
        const failure = asFailure(thrown)
        if (visit !== this.visit) return
        if (failure instanceof BackendApiError && failure.isGone) return this.fail(failure, visit)
        pause = Math.min(pause * 2, longestWait)
      }
    }
    if (visit !== this.visit) return
    this.change({ phase: variant.isReady ? 'ready' : variant.status === 'unknown' ? 'unknown' : 'failed' })
    // How many rounds are left today.
    if (variant !== first) void this.loadStyles()
  }

  private put(shown: ReaderRetranslationVariant) {
    const others = this.flowSignal.peek()?.rounds.filter(({ variantId }) => variantId !== shown.variantId) ?? []
    this.change({ shown, rounds: [...others, shown].sort((a, b) => a.roundNo - b.roundNo) })
  }

  private fail(failure: Failure, visit: number) {
    if (visit === this.visit) this.change({ phase: 'error', failure })
  }
}
