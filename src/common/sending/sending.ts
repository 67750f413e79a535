import { type ReadonlySignal, signal } from '@preact/signals'
import { developerLog } from '../../core/developer-log'
import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import { type Sent, sendAgain, sendOnce } from '../../net/sent'
import { asFailure, type Failure } from '../../platform/failure'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { accountValue } from './account-value'

interface Ways<R, T, K> {
  /** The key is for servers that do the same request only once. */
  readonly send: (request: R, idempotencyKey: string) => Promise<T>
  /**
   * For what makes something new and takes no key: looks for it among the reader's own; null when it isn't there. What was
   * there before is another one of the same words.
   */
  readonly find?: (request: R, before: K) => Promise<T | null>
  /** What `find` has to know of the moment before the request leaves, such as the ids that are there already. */
  readonly before?: (request: R) => K
  /** Said when the server refuses without words of its own. */
  readonly failed: () => string
  /** Goes before the server's words, unless it is null. */
  readonly explain?: (failure: Failure) => string | null
  /** Names what is written about, as for `typedText`: then a request without an answer is known after a restart too. */
  readonly place?: string
}

interface Open<R, K> {
  readonly request: R
  readonly key: string
  readonly before: K
}

/**
 * Something that the reader sends, one at a time: a form, a comment, a change. It arrives once. After a lost answer the same
 * request goes out with the same key, or is looked for first; a change of how things shall stand is simply sent again.
 *
 *     readonly sending = new Sending('FeedbackController', { send: (message, key) => api.submit(message, key), failed })
 *     const sent = await this.sending.run({ body: this.body.peek().trim() })
 *
 * Requests are plain data: they are compared, and with a `place` kept.
 */
export class Sending<R, T, K = unknown> {
  private readonly busy = signal(false)
  /** What the reader has to hear of the last try. */
  readonly error = signal<VarnelInlineError | null>(null)
  /** Sent, and nobody knows whether it has arrived. */
  private readonly open

  constructor(
    private readonly name: string,
    private readonly ways: Ways<R, T, K>,
  ) {
    this.open = accountValue<Open<R, K>>(ways.place && `sent.${ways.place}`)
  }

  get isBusy(): ReadonlySignal<boolean> {
    return this.busy
  }

  /** `error` in the present language. */
  get words(): string | null {
    return this.error.value && VarnelInlineError.value(this.error.value)
  }

  /** The reader writes on. */
  forgetError = (): void => {
    this.error.value = null
  }

  /** Null when nothing was sent: one is under way, or an earlier text has arrived after all and this one is changed. */
  async run(request: R): Promise<Sent<T> | null> {
    if (this.busy.peek()) return null
    this.busy.value = true
    this.error.value = null
    try {
      const sent = await this.settle(request)
      if (sent && sent.end !== 'done') developerLog(this.name, `was not sent: ${sent.end}`, sent.failure)
      this.error.value = this.explain(sent)
      return sent
    } finally {
      this.busy.value = false
    }
  }

  private explain(sent: Sent<T> | null): VarnelInlineError | null {
    if (!sent) return () => textNow(VarnelSendingText).earlierArrived
    if (sent.end === 'done') return null
    if (sent.end === 'unknown') return () => textNow(VarnelSendingText).unsure
    return this.ways.explain?.(sent.failure) || backendMessageOr(sent.failure, '') || this.ways.failed
  }

  private async settle(request: R): Promise<Sent<T> | null> {
    const { send, find, before } = this.ways
    const earlier = this.open.read()
    const isSame = JSON.stringify(earlier?.request) === JSON.stringify(request)
    if (find && earlier) {
      const found = await this.look(find, earlier)
      if (found) return isSame || found.end !== 'done' ? found : null
    }
    const open = isSame && earlier ? earlier : { request, key: newUuidIdempotencyKey(), before: before?.(request) as K }
    this.open.write(open)
    const write = () => send(request, open.key)
    const sent = await (find ? sendOnce(write) : sendAgain(write, isSame))
    if (sent.end === 'unknown') return (find && (await this.look(find, open))) ?? sent
    this.open.write(null)
    return sent
  }

  /** Null when it isn't there, and may be sent. */
  private async look(find: NonNullable<Ways<R, T, K>['find']>, open: Open<R, K>): Promise<Sent<T> | null> {
    try {
      const answer = await find(open.request, open.before)
      if (answer === null) return null
      this.open.write(null)
      return { end: 'done', answer }
    } catch (thrown) {
      const failure = asFailure(thrown)
      // What it answered is gone, and the answer with it.
      if (failure instanceof BackendApiError && failure.isGone) return null
      return { end: 'unknown', failure }
    }
  }
}
