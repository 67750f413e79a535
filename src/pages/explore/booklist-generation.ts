import { signal } from '@preact/signals'
import { CollectionGenerationRun, collectionGenerationApi } from '../../api/collections/collection-generation-api'
import type { ExploreWorkCard } from '../../api/explore/explore-lists'
import { Behavior } from '../../core/behavior'
import { newIdempotencyKey } from '../../core/idempotency-key'
import { jsonMap } from '../../core/json'
import type { LatestOwner } from '../../core/latest'
import { model, textOrNull } from '../../core/model'
import { startPoller } from '../../core/poller'
import { sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import { BackendApiError } from '../../net/backend-api-error'
import { insistently } from '../../net/sent'
import { asFailure, Failure } from '../../platform/failure'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelAiBooklistCreatePageText } from '../../text/groups/explore/ai-booklist-create-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import type { GenerationForm } from './generation-form'

/** A booklist as it is proposed, or as it was saved. */
export interface BooklistDraft {
  readonly title: string
  readonly description: string
  /** By the server's rules, without AI. */
  readonly isByRules: boolean
  readonly books: readonly Pick<ExploreWorkCard, 'workId' | 'title' | 'author' | 'coverUrl' | 'sourceLocale'>[]
}

interface OpenRun {
  /** Null until the server has answered. */
  readonly runId: string | null
  /** Names the request that began it, and what it was for. */
  readonly createKey?: string | null
  readonly wish?: string | null
  /** Names the reader's wish to save it, so that a second try saves it no second time. */
  readonly saveKey: string | null
}

const readOpenRun = model<OpenRun>({
  runId: textOrNull('runId'),
  createKey: textOrNull('createKey'),
  wish: textOrNull('wish'),
  saveKey: textOrNull('saveKey'),
})

/** The run that readers find again when they come back. */
export const openRun: AccountRecord<OpenRun> = {
  key: 'reader.collection_generation_run',
  fromJson: (json) => readOpenRun(jsonMap(json)),
}

export const said = (pick: (text: VarnelAiBooklistCreatePageText) => string) => () =>
  pick(textNow(VarnelAiBooklistCreatePageText))

const failureTexts: ReadonlyMap<number | null, VarnelInlineError> = new Map([
  [410, said((text) => text.expired)],
  [422, said((text) => text.noCandidates)],
  [429, said((text) => text.tooManyRequests)],
  [503, said((text) => text.providerUnavailable)],
])

/** The server's own words, where it said any. */
export const serverWords = (failure: Failure): string | null =>
  failure instanceof BackendApiError && failure.httpStatus !== 0 ? failure.message : null

export const statusOf = (failure: unknown) => (failure instanceof BackendApiError ? failure.httpStatus : null)

/** How the server puts one booklist together: asked for, followed until it is there, and found again after a pause. */
export class BooklistGeneration {
  private readonly api = find(collectionGenerationApi)
  private readonly storage = find(localStorageService)
  private turn = 0
  private lastWish = ''
  private createKey = newIdempotencyKey()
  private againKey = newIdempotencyKey()
  private startedAt: number | null = null
  readonly run = signal<CollectionGenerationRun | null>(null)
  readonly draft = signal<BooklistDraft | null>(null)
  /** From the first request until the books are there. */
  readonly isBusy = signal(false)
  readonly failure = signal<VarnelInlineError | null>(null)

  constructor(
    private readonly form: GenerationForm,
    private readonly page: LatestOwner,
  ) {}

  /** The run has come to an end from which only a new one leads on. */
  get isOver(): boolean {
    const run = this.run.value
    return run !== null && (run.status === null || run.status === 'expired' || run.status === 'failed_terminal')
  }

  /** The server has begun a run for the reader, whether or not it could be fetched. */
  get hasOpenRun(): boolean {
    return Boolean(this.storage.readRecord(openRun).runId)
  }

  /** Tells later whether the reader still wants what is under way now. */
  guard(): () => boolean {
    const { turn } = this
    return () => turn === this.turn && !this.page.isClosed
  }

  generate = async (): Promise<void> => {
    const run = this.run.peek()
    if (run?.isPending) return this.attempt((isCurrent) => this.follow(run, isCurrent))
    if (this.form.isTooLong) {
      this.failure.value = said((text) => text.preferencesTooLong)
      return
    }
    const { preferences, hasPreferences } = this.form
    const prompt = this.form.prompt.peek().trim()
    const { wish } = this
    const isSameWish = wish === this.lastWish
    const isAgain = run?.isReady === true && (isSameWish || (prompt === '' && !hasPreferences))
    if (!isAgain && prompt === '') {
      this.failure.value = said((text) => text.expired)
      return
    }
    // A request that failed before the server answered goes out again under its old name.
    if (!isAgain && (run || !isSameWish)) {
      this.forget()
      this.lastWish = wish
    }
    if (!isAgain) this.storage.writeRecord(openRun, { runId: null, createKey: this.createKey, wish, saveKey: null })
    this.startedAt = Date.now()
    const properties = { prompt_chars: ContentTextLimits.length(prompt), regenerate: isAgain }
    Behavior.track('ai_collection_generate_start', { properties })
    await this.attempt(async (isCurrent) => {
      const isSameReader = sameAccount()
      const [createKey, againKey] = [this.createKey, this.againKey]
      const begun = await insistently(() =>
        isAgain ? this.api.regenerate(run.runId, againKey) : this.api.create(prompt, preferences, createKey),
      )
      // Also for a reader who has left the page: they find it when they come back.
      if (isSameReader()) this.storage.writeRecord(openRun, { runId: begun.runId, saveKey: null })
      if (!isCurrent()) return
      this.againKey = newIdempotencyKey()
      await this.follow(begun, isCurrent)
    })
  }

  /** Goes on with the run that the reader left, if there is anything left of it. */
  resume = async (): Promise<void> => {
    const { runId, createKey, wish } = this.storage.readRecord(openRun)
    if (!runId && createKey && wish === this.wish) {
      // The reader left before the server answered. Sent again, the request leads to the same run.
      this.createKey = createKey
      this.lastWish = wish
      return this.generate()
    }
    if (!runId) return
    await this.attempt(async (isCurrent) => {
      try {
        const run = await this.api.run(runId).ask(isCurrent)
        const isFresh = run.expiresAt === null || run.expiresAt > new Date()
        if (run.isPending || (run.isReady && isFresh)) return await this.follow(run, isCurrent)
      } catch (thrown) {
        if (![404, 410].includes(statusOf(thrown) ?? 0)) throw thrown
      }
      if (isCurrent()) this.storage.writeRecord(openRun, null)
    })
  }

  /** What is on its way for the last wish counts for nothing any more. */
  forget = (): void => {
    this.turn++
    this.run.value = null
    this.draft.value = null
    this.createKey = newIdempotencyKey()
    this.againKey = newIdempotencyKey()
    this.lastWish = ''
    this.failure.value = null
    this.isBusy.value = false
  }

  /** The run ends here, whatever the server last said of it. The books that it proposed stay in sight. */
  end(status: 'expired' | 'failed_retryable'): void {
    this.run.value = CollectionGenerationRun({ run_id: this.run.peek()?.runId, status })
    if (status === 'expired') this.storage.writeRecord(openRun, null)
  }

  fail = (failure: Failure): void => {
    const status = statusOf(failure)
    if (status === 410) this.end('expired')
    else if (status && !this.hasOpenRun) this.storage.writeRecord(openRun, null)
    this.failure.value = failureTexts.get(status) ?? serverWords(failure) ?? said((text) => text.generateFailed)
    this.reportResult(status === 410 ? 'expired' : 'failed', 0)
    const code = failure instanceof BackendApiError ? failure.code : 'network_error'
    Behavior.track('error_shown', {
      properties: { code, http_status: status ?? undefined, surface: 'ai_collection' },
    })
  }

  private get wish(): string {
    return JSON.stringify([this.form.prompt.peek().trim(), this.form.preferences])
  }

  private async attempt(work: (isCurrent: () => boolean) => Promise<void>): Promise<void> {
    const isCurrent = this.guard()
    this.isBusy.value = true
    this.failure.value = null
    try {
      await work(isCurrent)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (isCurrent()) this.fail(failure)
    } finally {
      if (isCurrent()) this.isBusy.value = false
    }
  }

  /** Asks again as often as the server wants it, until the run has come to its end. */
  private async follow(first: CollectionGenerationRun, isCurrent: () => boolean): Promise<void> {
    this.run.value = first
    const run = first.isPending ? await this.untilOver(first, isCurrent) : first
    if (!isCurrent()) return
    this.reportResult(run.status ?? 'failed', run.workIds.length)
    if (run.isReady) {
      const books = await this.api.booksOf(run, isCurrent)
      const { title, description, source } = run
      if (isCurrent()) this.draft.value = { title, description, isByRules: source === 'rules', books }
      return
    }
    this.storage.writeRecord(openRun, null)
    const hasExpired = run.status === 'expired'
    this.failure.value = said((text) => (hasExpired ? text.expired : text.generateFailed))
  }

  private untilOver(first: CollectionGenerationRun, isCurrent: () => boolean): Promise<CollectionGenerationRun> {
    return new Promise((resolve, reject) => {
      let run = first
      let pause = first.pollAfterMs ?? 1000
      const end = (settle: () => void) => {
        stop()
        settle()
      }
      const poll = async () => {
        if (!isCurrent()) return end(() => resolve(run))
        try {
          run = await this.api.run(run.runId).ask(isCurrent)
        } catch (thrown) {
          return end(() => reject(thrown))
        }
        pause = run.pollAfterMs ?? pause
        if (isCurrent()) this.run.value = run
        if (!run.isPending) end(() => resolve(run))
      }
      const stop = startPoller({
        wanted: () => first.runId,
        interval: () => pause,
        isSeen: () => true,
        poll,
        onBroken: () => reject(new Failure('The run could not be followed')),
      })
      this.page.onClose?.(stop)
    })
  }

  private reportResult(status: string, items: number): void {
    if (this.startedAt === null) return
    const known = (['ready', 'ready_degraded', 'expired'] as const).find((it) => it === status) ?? 'failed'
    const wait_ms = Date.now() - this.startedAt
    this.startedAt = null
    Behavior.track('ai_collection_generate_result', { properties: { status: known, item_count: items, wait_ms } })
  }
}
