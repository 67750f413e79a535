import { type ReadonlySignal, signal, untracked } from '@preact/signals'
import { betterMoment } from '../platform/better-moment'
import { Failure } from '../platform/failure'
import { onChange } from './on-change'
import { presentAccount } from './present-account'

/** Thrown by whatever gives up because its answer is no longer wanted. */
export class Superseded extends Failure {
  constructor(message = 'superseded') {
    super(message)
  }
}

/** An answer that the device has kept. */
export interface Kept<T> {
  readonly value: T
  readonly savedAt: Date
  /** Young enough to need no new request. */
  readonly isFresh: boolean
}

/** A question to the server, not yet asked. */
export interface Read<T> {
  /** What the device has kept of an earlier answer; null when there is nothing to show. */
  readonly kept: () => Kept<T> | null
  readonly ask: (isCurrent?: () => boolean) => Promise<T>
}

/** The same question, with something else made of its answers. */
export const readAs = <T, U>(read: Read<T>, change: (answer: T) => U): Read<U> => ({
  kept: () => {
    const kept = read.kept()
    return kept && { ...kept, value: change(kept.value) }
  },
  ask: async (isCurrent) => change(await read.ask(isCurrent)),
})

/** Whose loads these are: a page's controller, or a session that lives as long as the app. */
export interface LatestOwner {
  readonly isClosed: boolean
  onClose?(end: () => void): void
}

type Take<T> = (value: T) => void

/**
 * Loads of one thing, of which only the newest counts. Guards against the two commonest faults of a client: an old
 * answer that overwrites a newer one, and a dropped answer that leaves a spinner behind. For reads only: the answer to
 * a write belongs to a session that outlives the page.
 *
 *     this.details.show(this.api.workDetail(workId), (work) => { this.work.value = work })
 */
export class Latest {
  private readonly busySignal = signal(false)
  private readonly failureSignal = signal<Failure | null>(null)
  private serial = 0
  private hasTaken = false

  constructor(
    private readonly owner: LatestOwner,
    /** Names what is loaded where that can change, such as the chosen tab. An answer for another one is dropped. */
    private readonly scope: () => unknown = () => null,
  ) {}

  get busy(): ReadonlySignal<boolean> {
    return this.busySignal
  }

  /** Why the newest finished load failed; null after a success. */
  get failure(): ReadonlySignal<Failure | null> {
    return this.failureSignal
  }

  /** Hands on what the device has kept, and then what the server says, unless what was kept is still fresh. */
  async show<T>(read: Read<T>, take: Take<T>): Promise<void> {
    const kept = read.kept()
    if (kept) {
      this.hasTaken = true
      take(kept.value)
    }
    if (!kept?.isFresh) return this.run(read.ask, take)
    this.drop()
    this.failureSignal.value = null
  }

  /**
   * Hands on what `work` brings, if it is still wanted then. When another account signed in meanwhile, the same is done
   * once more for that one, so that nobody waits for an answer that was dropped.
   */
  async run<T>(work: (isCurrent: () => boolean) => Promise<T>, take: Take<T>): Promise<void> {
    const serial = ++this.serial
    const account = this.account()
    const isCurrent = this.guard()
    this.busySignal.value = true
    try {
      const value = await work(isCurrent)
      if (isCurrent()) {
        this.failureSignal.value = null
        this.hasTaken = true
        take(value)
      }
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      if (isCurrent() && !(thrown instanceof Superseded)) {
        this.failureSignal.value = thrown
        // Nobody should have to try again only because of a tunnel or a restart. What stands already isn't changed unasked.
        const isAwaited = !this.hasTaken && thrown.isServerAway
        if (isAwaited) void betterMoment().then(() => isCurrent() && void this.run(work, take))
      }
    } finally {
      if (serial === this.serial) this.busySignal.value = false
    }
    const isOnlyForAnother = serial === this.serial && !this.owner.isClosed && account !== this.account()
    if (isOnlyForAnother) await this.run(work, take)
  }

  /**
   * For what comes after the newest load and belongs to it, such as a next page. Returns a function that tells whether
   * its answer is still wanted: until something newer is loaded, the page closes, its scope moves on or another account
   * signs in.
   */
  guard(): () => boolean {
    const [serial, scope, account] = [this.serial, untracked(this.scope), this.account()]
    return () =>
      serial === this.serial && !this.owner.isClosed && scope === untracked(this.scope) && account === this.account()
  }

  /** Drops the answers of all loads under way. */
  drop(): void {
    this.serial++
    this.busySignal.value = false
  }

  /** Runs `react` whenever another account signs in or out, with whether it was a guest's place before. */
  onAccountChange(react: (wasGuest: boolean) => void): void {
    const stop = onChange(presentAccount, (_account, previous) => react(previous.startsWith('anonymous:')))
    this.owner.onClose?.(stop)
  }

  private account = () => untracked(presentAccount)
}
