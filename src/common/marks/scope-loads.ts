import { developerLog } from '../../core/developer-log'
import { SignalMap } from '../../core/signal-map'
import { asFailure, type Failure } from '../../platform/failure'

/**
 * Loads what belongs to a work or to a book of the reader's own: each once at a time, whoever asks. What comes after
 * another account signed in, or after the right to a book has gone, is dropped.
 */
export class ScopeLoads {
  private generation = 0
  private epochs: ReadonlyMap<string, number> = new Map()
  private readonly running = new SignalMap<string, Promise<void>>()
  private readonly failures = new SignalMap<string, Failure>()
  private readonly loaded = new Set<string>()

  /** `name` says in the developer log what could not be read. */
  constructor(
    private readonly source: string,
    private readonly name: string,
  ) {}

  isLoading = (key: string): boolean => this.running.get(key) !== undefined

  /** Why the last load failed. */
  failureOf = (key: string): Failure | null => this.failures.get(key) ?? null

  /** Whether all there is has been loaded, and not only what was made here. */
  hasLoaded = (key: string): boolean => this.loaded.has(key)

  /** Tells later whether an answer still counts: for this account, and for what belongs to one scope. */
  guard(): (key?: string) => boolean {
    const { generation, epochs } = this
    return (key = '') => generation === this.generation && epochs.get(key) === this.epochs.get(key)
  }

  load(key: string, work: (isCurrent: () => boolean) => Promise<void>): Promise<void> {
    const running = this.running.peek(key)
    if (running) return running
    const load = this.start(key, work)
    this.running.set(key, load)
    return load
  }

  /** Forgets what was loaded, so that everything is asked for again. */
  forgetAll(): void {
    this.loaded.clear()
    this.failures.clear()
  }

  /** The reader has lost the right to it. */
  evict(key: string): void {
    this.epochs = new Map(this.epochs).set(key, (this.epochs.get(key) ?? 0) + 1)
    this.loaded.delete(key)
    this.running.delete(key)
    this.failures.delete(key)
  }

  reset(): void {
    this.generation++
    this.epochs = new Map()
    this.running.clear()
    this.forgetAll()
  }

  private async start(key: string, work: (isCurrent: () => boolean) => Promise<void>): Promise<void> {
    const guard = this.guard()
    const isCurrent = () => guard(key)
    this.failures.delete(key)
    try {
      await work(isCurrent)
      if (isCurrent()) this.loaded.add(key)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isCurrent()) return
      developerLog(this.source, this.name, failure)
      this.failures.set(key, failure)
    } finally {
      if (isCurrent()) this.running.delete(key)
    }
  }
}
