import { computed, signal } from '@preact/signals'
import { developerLog } from '../../core/developer-log'
import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { isJsonObject } from '../../core/json'
import { onChange } from '../../core/on-change'
import { isGuest, presentAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import { type Sent, sendAgain } from '../../net/sent'

interface KeptRequest<R> {
  readonly request: R
  readonly key: string
}

type Open<R> = Readonly<Record<string, KeptRequest<R>>>

/**
 * Requests that cost or publish. Each is on the device with its key until the server has said yes or no, so that also
 * after a restart it is done once. `thing` names what there may be one of at a time, such as the work that gets a tip.
 */
export class KeptRequests<R, T> {
  private readonly record: AccountRecord<Open<R>>
  private readonly revision = signal(0)
  private readonly underWay = new Map<string, Promise<Sent<T>>>()

  constructor(
    private readonly name: string,
    private readonly send: (request: R, key: string) => Promise<T>,
    /** Tells how a request of an earlier day has ended: its page is gone. */
    private readonly onSettled: (sent: Sent<T>) => void,
  ) {
    this.record = { key: `kept.${name}`, fromJson: (json) => (isJsonObject(json) ? (json as Open<R>) : {}) }
    onChange(presentAccount, this.resume)
    this.resume()
  }

  private readonly open = computed(() => {
    presentAccount()
    void this.revision.value
    return find(localStorageService).readRecord(this.record)
  })

  /** What nobody knows the end of yet; no other one for the same thing may be sent. */
  openFor = (thing: string): R | null => this.open.value[thing]?.request ?? null

  /** Goes on with the one that is open, if there is one: look at `openFor` before. */
  run(thing: string, request: R): Promise<Sent<T>> {
    const kept = this.open.peek()[thing] ?? { request, key: newUuidIdempotencyKey() }
    const name = `${presentAccount()} ${thing}`
    const running = this.underWay.get(name) ?? this.settle(thing, kept).finally(() => this.underWay.delete(name))
    this.underWay.set(name, running)
    return running
  }

  resume = (): void => {
    if (isGuest()) return
    for (const [thing, { request }] of Object.entries(this.open.peek()))
      void this.run(thing, request).then(this.onSettled)
  }

  private async settle(thing: string, kept: KeptRequest<R>): Promise<Sent<T>> {
    const userId = find(localStorageService).userId ?? undefined
    this.change((open) => ({ ...open, [thing]: kept }), userId)
    const sent = await sendAgain(() => this.send(kept.request, kept.key))
    if (sent.end === 'unknown') developerLog('KeptRequests', `${this.name}: no answer yet`, sent.failure)
    else this.change(({ [thing]: _settled, ...others }) => others, userId)
    return sent
  }

  private change(change: (open: Open<R>) => Open<R>, userId?: string): void {
    find(localStorageService).changeRecord(this.record, change, userId)
    this.revision.value++
  }
}
