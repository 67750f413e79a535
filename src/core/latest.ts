import { type ReadonlySignal, signal } from '@preact/signals'
import { Failure } from '../platform/failure'
import { findAwake } from './registry'
import { localStorageService } from './storage/local-storage-service'

/** Thrown by whatever gives up because its answer is no longer wanted. */
export class Superseded extends Failure {
  constructor(message = 'superseded') {
    super(message)
  }
}

export interface Load {
  /** False once a newer run started, the owner closed, its scope moved on or another account signed in. */
  readonly isCurrent: () => boolean
}

export interface LatestOwner {
  readonly isClosed: boolean
}

/**
 * Runs loads of one thing, of which only the newest counts. Guards against the two commonest faults of a client: an old
 * answer that overwrites a newer one, and a dropped answer that leaves a spinner behind. For reads only: the answer to
 * a write belongs to a session that outlives the page.
 */
export class Latest {
  private readonly busySignal = signal(false)
  private readonly failureSignal = signal<Failure | null>(null)
  private serial = 0

  constructor(
    private readonly owner: LatestOwner,
    private readonly scope: () => unknown = () => null,
  ) {}

  get busy(): ReadonlySignal<boolean> {
    return this.busySignal
  }

  /** Why the newest finished run failed; null after a success. */
  get failure(): ReadonlySignal<Failure | null> {
    return this.failureSignal
  }

  async run(work: (load: Load) => Promise<void>): Promise<void> {
    const serial = ++this.serial
    const scope = this.scope()
    const account = signedInAccount()
    const isCurrent = () =>
      serial === this.serial && !this.owner.isClosed && scope === this.scope() && account === signedInAccount()
    this.busySignal.value = true
    try {
      await work({ isCurrent })
      if (isCurrent()) this.failureSignal.value = null
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      if (isCurrent() && !(thrown instanceof Superseded)) this.failureSignal.value = thrown
    } finally {
      if (serial === this.serial) this.busySignal.value = false
    }
  }

  /** Makes every run under way an old one. */
  drop(): void {
    this.serial++
    this.busySignal.value = false
  }
}

const signedInAccount = () => findAwake(localStorageService)?.sessionIdentity ?? ''
