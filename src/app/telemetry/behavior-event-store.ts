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

  /** Who never chose has not refused. */
  get collectionEnabled(): boolean {
    return (this.store.getString('collection_enabled') ?? 'true') === 'true'
  }
  set collectionEnabled(enabled: boolean) {
    this.store.setString('collection_enabled', String(enabled))
  }

  /** The events that wait to be sent as JSON, the oldest first. Read anew each time, since other tabs add theirs. */
  get queue(): readonly string[] {
    return (this.store.getString('queue') ?? '').split('\n').filter((line) => line !== '')
  }
  set queue(events: readonly string[]) {
    if (events.length === 0) this.store.remove('queue')
    else this.store.setString('queue', events.join('\n'))
  }
}
