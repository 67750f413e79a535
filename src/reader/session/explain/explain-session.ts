import { batch, computed, type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderExplainProblem, ReaderExplainRecord } from '../../../api/reader/explain-record'
import {
  type AnyExplainRequest,
  isPersonalExplainRequest,
  ReaderExplainRequest,
} from '../../../api/reader/explain-request'
import { type ReaderExplainQuota, ReaderExplanation, readerExplainApi } from '../../../api/reader/reader-explain-api'
import { developerLog } from '../../../core/developer-log'
import { newUuidIdempotencyKey } from '../../../core/idempotency-key'
import { find } from '../../../core/registry'
import { SignalMap } from '../../../core/signal-map'
import { BackendApiError, needsNewKey } from '../../../net/backend-api-error'
import { insistently, sendAgain, untilGone } from '../../../net/sent'
import { listenToLifecycle } from '../../../platform/app-lifecycle'
import { asFailure, type Failure } from '../../../platform/failure'
import { alignUtf16Offset } from '../reader-place'
import { ExplainRecords, type ExplainScope } from './explain-records'

export type ReaderExplainPhase = 'loading' | 'ready' | 'slow' | 'dailyLimit' | 'unavailable' | 'contentChanged'

export interface ShownExplanation {
  readonly phase: ReaderExplainPhase
  /** Of an explanation that isn't to be had now, but may be later. */
  readonly canRetry?: boolean
  readonly words: string
  readonly isPersonal: boolean
  /** None for an explanation from an earlier day. */
  readonly request: AnyExplainRequest | null
  readonly explanation: ReaderExplanation | null
}

/** How long somebody waits for an answer, in milliseconds. */
const patience = 45_000
const longestComment = 200

/**
 * Asks what passages mean and follows the server's work until there is an answer. Who opens the same passage again finds
 * the work where it was, also after a lost answer.
 */
export class ReaderExplainSession {
  private readonly api = find(readerExplainApi)
  private readonly shownSignal = signal<ShownExplanation | null>(null)
  private readonly quotaSignal = signal<ReaderExplainQuota | null>(null)
  private readonly sendingSignal = signal(false)
  private readonly deletingSignal = signal(false)
  /** What the reader thought of explanations, by their id. */
  private readonly verdicts = new SignalMap<string, boolean>()
  private readonly ready = new Map<string, ReaderExplanation>()
  /** The server's work on each passage, until it has ended. */
  private readonly requestIds = new Map<string, string>()
  readonly records = new ExplainRecords()
  /** Rises with everything that is opened or closed: only the newest one is shown. */
  private visit = 0
  private isOpen = false
  private generation = 0
  private deadline = 0
  private readonly stopListening = listenToLifecycle({ resumed: () => this.comeBack() })

  /** What was opened last; it stays while the sheet around it slides away. Null before, and for another account. */
  get shown(): ReadonlySignal<ShownExplanation | null> {
    return this.shownSignal
  }

  get quota(): ReadonlySignal<ReaderExplainQuota | null> {
    return this.quotaSignal
  }

  get isSendingFeedback(): ReadonlySignal<boolean> {
    return this.sendingSignal
  }

  get isDeleting(): ReadonlySignal<boolean> {
    return this.deletingSignal
  }

  /** What the reader has said of the explanation; null before they did. */
  readonly verdict: ReadonlySignal<boolean | null> = computed(
    () => this.verdicts.get(this.shownSignal.value?.explanation?.requestId ?? '') ?? null,
  )

  readonly open = (request: AnyExplainRequest): void => {
    const explanation = this.ready.get(ReaderExplainRequest.selectionKey(request))
    const base = { words: request.selectedText, isPersonal: isPersonalExplainRequest(request), request }
    this.visit++
    this.isOpen = true
    if (explanation) this.shownSignal.value = { ...base, phase: 'ready', explanation }
    else void this.run({ ...base, phase: 'loading', explanation: null }, request)
  }

  /** Shows an explanation that was made earlier. */
  readonly reopen = (record: ReaderExplainRecord, isPersonal = false): void => {
    this.visit++
    this.isOpen = true
    const { requestId, explanation, explainLocale, canDelete } = record
    this.shownSignal.value = {
      phase: 'ready',
      words: record.selectedText,
      isPersonal,
      request: null,
      explanation: { ...ReaderExplanation({}), status: 'ready', requestId, explanation, explainLocale, canDelete },
    }
  }

  readonly retry = (): void => {
    const shown = this.shownSignal.peek()
    if (shown?.request && shown.canRetry) this.open(shown.request)
  }

  readonly close = (): void => {
    this.visit++
    this.isOpen = false
  }

  /** Returns whether the server has taken it. */
  readonly sendFeedback = async (
    isHelpful: boolean,
    problem: ReaderExplainProblem | null = null,
    comment = '',
  ): Promise<boolean> => {
    const { explanation, isPersonal = false } = this.shownSignal.peek() ?? {}
    if (!explanation || this.isBusy) return false
    const { generation } = this
    const words = comment.trim()
    const text = isHelpful ? null : words.slice(0, alignUtf16Offset(words, longestComment)) || null
    this.sendingSignal.value = true
    const feedback = { isHelpful, problem: isHelpful ? null : problem, text }
    const sent = await sendAgain(() => this.api.feedback(explanation.requestId, isPersonal, feedback))
    if (generation !== this.generation) return false
    this.sendingSignal.value = false
    if (sent.end === 'done') this.verdicts.set(explanation.requestId, isHelpful)
    return sent.end === 'done'
  }

  /** Deletes what is shown. Throws when the server doesn't agree. */
  readonly delete = async (): Promise<void> => {
    const { explanation, isPersonal = false } = this.shownSignal.peek() ?? {}
    if (!explanation?.canDelete || this.isBusy) return
    const { generation } = this
    const { requestId } = explanation
    this.deletingSignal.value = true
    const sent = await sendAgain(untilGone(() => this.api.delete(requestId, isPersonal)))
    if (generation !== this.generation) return
    this.deletingSignal.value = false
    if (sent.end !== 'done') throw sent.failure
    // Others may have gone with it.
    this.ready.clear()
    await this.records.remove(requestId)
  }

  reset(): void {
    this.generation++
    this.close()
    this.ready.clear()
    this.requestIds.clear()
    this.verdicts.clear()
    this.records.reset()
    batch(() => {
      this.shownSignal.value = this.quotaSignal.value = null
      this.sendingSignal.value = this.deletingSignal.value = false
    })
  }

  dispose(): void {
    this.stopListening()
    this.reset()
  }

  private get isBusy() {
    return this.sendingSignal.peek() || this.deletingSignal.peek()
  }

  /** The time that the phone lay aside doesn't count, and what it lost is asked for again. */
  private comeBack() {
    const { request, phase, canRetry } = this.shownSignal.peek() ?? {}
    this.deadline = Date.now() + patience
    if (this.isOpen && request && (phase === 'slow' || canRetry) && this.requestIds.has(keyOf(request)))
      this.open(request)
  }

  private async run(start: ShownExplanation, request: AnyExplainRequest): Promise<void> {
    const { visit, generation } = this
    const key = keyOf(request)
    const requestId = this.requestIds.get(key) ?? newUuidIdempotencyKey()
    this.requestIds.set(key, requestId)
    this.deadline = Date.now() + patience
    this.shownSignal.value = start
    const show = (change: Partial<ShownExplanation>) => {
      if (visit === this.visit) this.shownSignal.value = { ...start, ...change }
    }
    let isCreated = false
    try {
      let answer = await insistently(() => this.api.create(request, requestId))
      isCreated = true
      for (;;) {
        if (generation !== this.generation) return
        if (answer.status === 'ready') this.keep(request, answer)
        if (answer.status === 'ready' || answer.status === 'failed') this.requestIds.delete(key)
        if (visit !== this.visit) return
        this.quotaSignal.value = answer.quota ?? this.quotaSignal.peek()
        if (answer.status === 'ready') return show({ phase: 'ready', explanation: answer })
        if (answer.status === 'failed') return show(outcomeOf(answer.errorCode))
        const left = this.deadline - Date.now()
        if (left <= 0) return show({ phase: 'slow' })
        await new Promise((resolve) => setTimeout(resolve, Math.min(left, answer.pollAfterMs)))
        if (visit !== this.visit) return
        answer = await this.api.get(answer.requestId, start.isPersonal).ask()
      }
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (generation !== this.generation) return
      if (endsWork(failure, isCreated)) this.requestIds.delete(key)
      if (visit !== this.visit) return
      developerLog('ReaderExplainSession', 'AI 解释请求失败', failure)
      show(failureOf(failure))
    }
  }

  /** A finished explanation stays, also when the reader didn't wait for it. */
  private keep(request: AnyExplainRequest, answer: ReaderExplanation) {
    const { paragraphs, startOffset, endOffset, selectedText } = request
    const { requestId, explanation, explainLocale, canDelete } = answer
    this.ready.set(ReaderExplainRequest.selectionKey(request), answer)
    const [first, last] = [paragraphs[0], paragraphs.at(-1)]
    if (!explanation || !first || !last) return
    const scope: ExplainScope = request
    this.records.add(scope, {
      requestId,
      paragraphStart: first.paragraphIndex,
      paragraphEnd: last.paragraphIndex,
      startOffset,
      endOffset,
      selectedText,
      explanation,
      explainLocale,
      createdAt: new Date(),
      mine: true,
      canDelete,
    })
  }
}

/** A term's own words may also be selected; the server counts the two apart. */
const keyOf = (request: AnyExplainRequest) =>
  `${ReaderExplainRequest.selectionKey(request)}${'isTermMark' in request && request.isTermMark ? '|term_mark' : ''}`

/** Whether asking again has to be a new request. Work that had begun ends only when the server knows nothing of it. */
const endsWork = (failure: Failure, isCreated: boolean): boolean =>
  isCreated ? failure instanceof BackendApiError && failure.isGone : needsNewKey(failure)

type Outcome = Pick<ShownExplanation, 'phase' | 'canRetry'>

function outcomeOf(errorCode: string | null): Outcome {
  if (errorCode === 'explain_outcome_unknown') return { phase: 'slow' }
  return { phase: 'unavailable', canRetry: errorCode !== 'rights_not_available' }
}

function failureOf(failure: Failure): Outcome {
  if (!(failure instanceof BackendApiError)) return { phase: 'unavailable', canRetry: true }
  const { httpStatus, code, params } = failure
  const isSpent = code === 'explain_quota_exceeded' && params.reason === 'user_daily_free_uses'
  if (httpStatus === 429 && isSpent) return { phase: 'dailyLimit' }
  if (httpStatus === 409 && code === 'explain_content_changed') return { phase: 'contentChanged' }
  return { phase: 'unavailable', canRetry: ![400, 401, 403, 404, 422, 451].includes(httpStatus ?? 0) }
}
