import { type ReadonlySignal, signal } from '@preact/signals'
import { developerLog } from '../../core/developer-log'
import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { backendMessageOr } from '../../net/backend-api-error'
import { type Sent, sendAgain, sendOnce } from '../../net/sent'
import { asFailure } from '../../platform/failure'
import type { VarnelInlineError } from '../../text/inline-error'

interface Ways<R, T> {
  readonly send: (request: R, key: string) => Promise<T>
  /** For what has no key: looks among the reader's own for what was sent; null when it isn't there. */
  readonly find?: (request: R) => Promise<T | null>
  readonly failed: () => string
}

/**
 * A form that the reader sends, one at a time. After a lost answer the same request goes out with the same key, or is
 * looked for first.
 */
export class Sending<R, T> {
  private readonly busy = signal(false)
  readonly error = signal<VarnelInlineError | null>(null)
  /** Sent, and nobody knows whether it has arrived. */
  private open: { readonly request: R; readonly key: string } | null = null

  constructor(
    private readonly name: string,
    private readonly ways: Ways<R, T>,
  ) {}

  get isBusy(): ReadonlySignal<boolean> {
    return this.busy
  }

  /** Null when it was already under way. */
  async run(request: R): Promise<Sent<T> | null> {
    if (this.busy.peek()) return null
    this.busy.value = true
    this.error.value = null
    try {
      const sent = await this.settle(request)
      if (!sent) return null
      if (sent.end === 'done') return sent
      developerLog(this.name, `was not sent: ${sent.end}`, sent.failure)
      this.error.value = (sent.end === 'refused' && backendMessageOr(sent.failure, '')) || this.ways.failed
      return sent
    } finally {
      this.busy.value = false
    }
  }

  /** Null when an earlier request turned out to have arrived: the changed one stays with the reader. */
  private async settle(request: R): Promise<Sent<T> | null> {
    const { send, find } = this.ways
    const isSame = JSON.stringify(this.open?.request) === JSON.stringify(request)
    if (find && this.open) {
      const found = await this.look(find, this.open.request)
      if (found) return isSame || found.end !== 'done' ? found : null
    }
    const { key } = (isSame && this.open) || { key: newUuidIdempotencyKey() }
    this.open = { request, key }
    const sent = await (find ? sendOnce : sendAgain)(() => send(request, key))
    if (sent.end !== 'unknown') this.open = null
    else if (find) return (await this.look(find, request)) ?? sent
    return sent
  }

  /** Null when it isn't there, and may be sent. */
  private async look(find: (request: R) => Promise<T | null>, request: R): Promise<Sent<T> | null> {
    try {
      const answer = await find(request)
      if (answer === null) return null
      this.open = null
      return { end: 'done', answer }
    } catch (thrown) {
      return { end: 'unknown', failure: asFailure(thrown) }
    }
  }
}
