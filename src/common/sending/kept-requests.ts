import { computed, signal, untracked } from '@preact/signals'
import { developerLog } from '../../core/developer-log'
import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { type Json, jsonMap } from '../../core/json'
import { onChange } from '../../core/on-change'
import { isGuest, presentAccount, sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import { type Sent, sendAgain, sendOnce } from '../../net/sent'
import { betterMoment } from '../../platform/better-moment'
import { Failure } from '../../platform/failure'

export interface KeptRequest<R> {
  readonly request: R
  readonly key: string
  /** When the reader sent it. */
  readonly since: number
}

type Open<R> = Readonly<Record<string, KeptRequest<R>>>

type Kinds<R> = { readonly [Name in keyof R]?: 'string' | 'number' | 'object' }

/** Whether a request has what this version reads of it. */
export const hasFields =
  <R>(kinds: Kinds<R>) =>
  (request: unknown): boolean =>
    Object.entries(kinds).every(([name, kind]) => {
      const value = jsonMap(request)[name]
      return value !== null && typeof value === kind
    })

interface Ways<R, T> {
  /** Another version of the app may have left one of another shape. It is never sent. */
  readonly isKnown: (request: unknown) => boolean
  readonly send: (request: R, idempotencyKey: string) => Promise<T>
  /** Tells the reader of an end that no page waits for any more. Unknown: it was let go after a day. */
  readonly onSettled: (sent: Sent<T>, request: R) => void
  /** For what costs nothing: it goes out also when the device can't keep it. */
  readonly isFree?: boolean
}

/** What has no readable answer for so long is let go, in milliseconds. */
const patience = 24 * 60 * 60 * 1000

const shortestPause = 30_000
const longestPause = 300_000

/**
 * Requests that cost or publish, and what must not get lost on a bad line. Each is on the device with its key before it
 * leaves, until the server has said yes or no: a restart, another tab or the next sign-in go on with it, and it is done
 * once.
 *
 * `thing` names what there may be one of at a time, such as the work that gets a tip. While `openFor` has one, the page says
 * that we are checking, and offers no other.
 *
 * Each kind has its line in `app/kept-requests.ts`, which goes on with them at the next start.
 */
export class KeptRequests<R, T> {
  private readonly record: AccountRecord<Open<R>>
  private readonly revision = signal(0)
  private readonly underWay = new Set<string>()

  constructor(
    private readonly name: string,
    private readonly ways: Ways<R, T>,
  ) {
    const isSound = (kept: unknown) => typeof jsonMap(kept).key === 'string' && ways.isKnown(jsonMap(kept).request)
    this.record = {
      key: `kept.${name}`,
      fromJson: (json) =>
        Object.fromEntries(Object.entries(jsonMap(json)).filter(([, kept]) => isSound(kept))) as Open<R>,
    }
    onChange(presentAccount, this.resume)
    this.resume()
  }

  private readonly open = computed(() => {
    presentAccount()
    void this.revision.value
    return this.read()
  })

  readonly all = computed((): readonly KeptRequest<R>[] => Object.values(this.open.value))

  /** What nobody knows the end of yet. */
  openFor = (thing: string): R | null => this.open.value[thing]?.request ?? null

  /**
   * Sends it, or nothing when the device can't keep it. Null when another one for the same thing is open. Unknown: it goes
   * on without the page, and the reader hears of its end.
   */
  async run(thing: string, request: R): Promise<Sent<T> | null> {
    if (this.read()[thing]) {
      this.resume()
      return null
    }
    const [userId, isSameAccount] = [this.userId, sameAccount()]
    const kept = { request, key: newUuidIdempotencyKey(), since: Date.now() }
    const isDone = this.begin(thing)
    try {
      this.change((open) => (open[thing] ? open : { ...open, [thing]: kept }), userId)
      const saved = await sendOnce(() => find(localStorageService).recordSaved(this.record, userId))
      if (saved.end !== 'done' && !this.ways.isFree) {
        this.drop(thing, kept, userId)
        return { end: 'refused', failure: saved.failure }
      }
      if (!isSameAccount()) return { end: 'unknown', failure: new Failure('It waits for the next sign-in') }
      // Another tab was quicker.
      if (this.read()[thing]?.key !== kept.key) return null
      const sent = await sendAgain(() => this.ways.send(kept.request, kept.key))
      if (sent.end !== 'unknown') this.drop(thing, kept, userId)
      else if (isSameAccount()) void this.goOn(thing, kept)
      return sent
    } finally {
      isDone()
    }
  }

  /** Goes on with what an earlier page, another tab or an earlier day has left. */
  resume = (): void => {
    this.revision.value++
    if (isGuest()) return
    this.putAside()
    for (const [thing, kept] of Object.entries(this.read())) void this.goOn(thing, kept)
  }

  /** What nobody here understands: it stays on the device, but isn't met again. */
  private putAside(): void {
    const [storage, known] = [find(localStorageService), this.read()]
    const all: AccountRecord<Json> = { key: this.record.key, fromJson: (json) => jsonMap(json) }
    const strange = Object.entries(storage.readRecord(all)).filter(([thing]) => !known[thing])
    if (strange.length === 0) return
    storage.writeRecord({ ...all, key: `${all.key}.aside` }, Object.fromEntries(strange))
    this.change((open) => (Object.keys(open).length > 0 ? open : null), this.userId)
    developerLog('KeptRequests', `${this.name}: this version does not know ${strange.length}, put aside`)
  }

  private async goOn(thing: string, kept: KeptRequest<R>): Promise<void> {
    const [userId, isSameAccount] = [this.userId, sameAccount()]
    await null
    if (this.underWay.has(this.nameOf(thing))) return
    const isDone = this.begin(thing)
    try {
      for (let pause = shortestPause; ; pause = Math.min(longestPause, 2 * pause)) {
        const sent = await sendAgain(() => this.ways.send(kept.request, kept.key), true)
        if (!isSameAccount()) return
        if (sent.end !== 'unknown' || Date.now() - kept.since > patience) {
          if (this.read()[thing]?.key === kept.key) this.ways.onSettled(sent, kept.request)
          return this.drop(thing, kept, userId)
        }
        developerLog('KeptRequests', `${this.name}: no answer yet`, sent.failure)
        await betterMoment(pause)
        if (!isSameAccount()) return
      }
    } finally {
      isDone()
    }
  }

  private begin(thing: string): () => void {
    const name = this.nameOf(thing)
    this.underWay.add(name)
    return () => void this.underWay.delete(name)
  }

  /** Who signs in again begins anew: what the former session left ends by itself. */
  private nameOf = (thing: string): string => `${untracked(presentAccount)} ${thing}`

  private get userId(): string {
    return find(localStorageService).userId ?? ''
  }

  private read = (): Open<R> => find(localStorageService).readRecord(this.record)

  private drop(thing: string, { key }: KeptRequest<R>, userId: string): void {
    this.change((open) => {
      const { [thing]: found, ...others } = open
      if (found?.key !== key) return open
      return Object.keys(others).length > 0 ? others : null
    }, userId)
  }

  private change(change: (open: Open<R>) => Open<R> | null, userId: string): void {
    find(localStorageService).changeRecord(this.record, change, userId)
    this.revision.value++
  }
}
