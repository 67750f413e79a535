import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import type { VarnelKeyValueStore } from '../../platform/key-value-store'

/** What telemetry keeps on the device; it belongs to the installation, not to an account. */
export class BehaviorEventStore {
  constructor(private readonly store: VarnelKeyValueStore) {}

  get deviceId(): string {
    const stored = this.store.getString('device_id')
    if (stored) return stored
    const made = newUuidIdempotencyKey()
    this.store.setString('device_id', made)
    return made
  }

  /** What the reader goes under from now on has nothing to do with what came before. */
  forgetDevice(): void {
    this.store.remove('device_id')
  }

  /** Null until the reader has chosen. */
  get collectionEnabled(): boolean | null {
    const stored = this.store.getString('collection_enabled')
    return stored === null ? null : stored === 'true'
  }
  chooseCollection(enabled: boolean): void {
    this.store.setString('collection_enabled', String(enabled))
  }

  /** The events that wait to be sent as JSON, the oldest first. */
  get queue(): readonly string[] {
    return linesOf(this.store.getString('queue'))
  }

  /** Other tabs add theirs and take away what they have sent, so the change runs again on what they left. */
  changeQueue(change: (events: readonly string[]) => readonly string[]): void {
    this.store.change('queue', (stored) => change(linesOf(stored)).join('\n') || null)
  }
}

const linesOf = (text: string | null) => (text ?? '').split('\n').filter((line) => line !== '')
