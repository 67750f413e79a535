import { asFailure } from '../../platform/failure'
import type { ScopedPlatformKvStore, TextChange, VarnelKeyValueStore } from '../../platform/key-value-store'
import type { Lock } from '../../platform/locks'
import { developerLog } from '../developer-log'
import { CredentialEntry, SecureCredentialStorageException } from './credential-entry'
import type { StorageDevice } from './storage-device'

/**
 * What a change does to the session. One that goes on with it (new tokens, a dropped one) gives way when another tab
 * has meanwhile ended or replaced the session on the device.
 */
export type SessionChange = 'continues' | 'replaces'

/** Credentials in memory with a sealed copy on the device that all tabs share; every other key in the plain store. */
export class SecureKeyValueStore implements VarnelKeyValueStore {
  /** Called when credentials stored by another tab have taken the place of these. */
  onAdopted: (previous: ReadonlyMap<string, string>) => void = () => {}

  private values: Map<string, string>
  private writeChain: Promise<void> = Promise.resolve()
  private failed = false
  private inTransaction = false
  private dirty = false
  private unsaved: SessionChange | null = null

  private constructor(
    private readonly plainStore: ScopedPlatformKvStore,
    private readonly entry: CredentialEntry,
    private readonly lock: Lock,
    /** The entry as this tab last found or left it; another text there is another tab's. */
    private lastSeen: string | null,
  ) {
    this.values = entry.parse(lastSeen ?? '{}')
  }

  static async open(device: StorageDevice, namespace: string): Promise<SecureKeyValueStore> {
    const name = CredentialEntry.nameFor(namespace)
    const lock = device.lock(name)
    try {
      return await lock(async () => {
        const plainStore = await device.openStore('varnel_library_app')
        const entry = new CredentialEntry(namespace, device.vault, plainStore)
        const store = new SecureKeyValueStore(plainStore, entry, lock, await entry.open())
        device.vault.watch(name, () => void store.followOtherTab())
        return store
      })
    } catch (error) {
      throw SecureCredentialStorageException.from(error)
    }
  }

  getString(key: string): string | null {
    return this.entry.holds(key) ? (this.values.get(key) ?? null) : this.plainStore.getString(key)
  }

  setString(key: string, value: string): void {
    if (this.entry.holds(key)) {
      this.values.set(key, value)
      this.changed()
    } else this.plainStore.setString(key, value)
  }

  remove(key: string): void {
    if (!this.entry.holds(key)) this.plainStore.remove(key)
    else if (this.values.delete(key)) this.changed()
  }

  /** Not for credentials: those change in a `transaction`. */
  change(key: string, change: TextChange): void {
    if (this.entry.holds(key)) throw new TypeError(`${key} is no shared value`)
    this.plainStore.change(key, change)
  }

  /** Waits until the device has a value of the plain store; fails when it doesn't take it. */
  saved = (key: string): Promise<void> => this.plainStore.saved(key)

  /** The keys of the plain store. */
  plainKeys = () => this.plainStore.keys()

  /** Saves all credentials that the action changes with one write, also when it fails half-way. */
  transaction(change: SessionChange, action: () => void): void {
    const joinsOuter = this.inTransaction
    this.inTransaction = true
    try {
      action()
    } finally {
      this.inTransaction = joinsOuter
      if (this.dirty && !joinsOuter) this.saveSoon(change)
    }
  }

  /** Waits for all writes so far; fails when the last one did. */
  async flush(): Promise<void> {
    await this.writeChain
    if (this.failed) throw new SecureCredentialStorageException()
  }

  /** Takes over what another tab has stored, unless this tab has changes of its own to save that don't give way. */
  async adoptNewer(): Promise<void> {
    try {
      await this.lock(async () => {
        const found = await this.entry.read()
        const givesWay = this.unsaved === 'continues' && !this.entry.isSameSession(found, this.lastSeen)
        if (found !== this.lastSeen && (!this.unsaved || givesWay)) this.adopt(found)
      })
    } catch (error) {
      throw SecureCredentialStorageException.from(error)
    }
  }

  private async followOtherTab(): Promise<void> {
    try {
      await this.adoptNewer()
      // What this tab could not save while it was left, though it goes on with it.
      if (this.unsaved === 'continues') this.saveSoon('continues')
    } catch (error) {
      developerLog('SecureKeyValueStore', 'Could not follow another tab', asFailure(error))
    }
  }

  private changed(): void {
    if (this.inTransaction) this.dirty = true
    else this.saveSoon('replaces')
  }

  private saveSoon(change: SessionChange): void {
    this.dirty = false
    if (this.unsaved !== 'replaces') this.unsaved = change
    this.writeChain = this.lock(() => this.save()).then(
      () => {
        this.failed = false
      },
      (error) => {
        this.failed = true
        developerLog('SecureKeyValueStore', 'Credentials are kept in memory only', asFailure(error))
      },
    )
  }

  private async save(): Promise<void> {
    // An earlier write may have taken this change along.
    if (!this.unsaved) return
    if (this.unsaved === 'continues') {
      const found = await this.entry.read()
      if (!this.entry.isSameSession(found, this.lastSeen)) return this.adopt(found)
    }
    while (this.unsaved) {
      const text = this.text
      await this.entry.write(text)
      this.lastSeen = text
      if (text === this.text) this.unsaved = null
    }
  }

  private adopt(found: string | null): void {
    const previous = this.values
    this.values = this.entry.parse(found ?? '{}')
    this.lastSeen = found
    this.unsaved = null
    this.onAdopted(previous)
  }

  private get text(): string {
    return JSON.stringify(Object.fromEntries(this.values))
  }
}
