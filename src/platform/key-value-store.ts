import { Table } from './database'
import { asFailure } from './failure'

/** Texts under keys, read and written at once. */
export interface VarnelKeyValueStore {
  getString(key: string): string | null
  setString(key: string, value: string): void
  remove(key: string): void
}

/** One named store on the device. */
export interface ScopedPlatformKvStore extends VarnelKeyValueStore {
  keys(): readonly string[]
  clearAll(): void
}

/** Reads the named store into memory, from where it answers from then on. */
export async function openPlatformKvStore(name: string): Promise<ScopedPlatformKvStore> {
  const store = new MirroredStore(name)
  await store.load()
  return store
}

/** The same for what can be had again: when the device doesn't give the store back, it starts empty. */
export async function openPlatformCache(name: string): Promise<ScopedPlatformKvStore> {
  const store = new MirroredStore(name)
  await store.load().catch((error) => console.warn(`[KeyValueStore] ${name} is lost`, asFailure(error)))
  return store
}

/**
 * Memory holds the values, the device a copy that is written behind at once. A value that the device doesn't take
 * serves on from memory. Open tabs follow each other's changes; otherwise one would write lists back that lack what
 * another has added.
 */
class MirroredStore implements ScopedPlatformKvStore {
  private readonly values = new Map<string, string>()
  private readonly unsaved = new Map<string, string | null>()
  private readonly table: Table
  private readonly tabs: BroadcastChannel
  private loading: Promise<void> = Promise.resolve()
  private saving = false

  constructor(name: string) {
    this.table = new Table(name)
    this.tabs = new BroadcastChannel(name)
    this.tabs.onmessage = ({ data }) => void this.follow(data)
  }

  load(): Promise<void> {
    this.loading = this.table.entries().then((entries) => {
      for (const [key, value] of entries) this.values.set(key, String(value))
    })
    return this.loading
  }

  getString = (key: string) => this.values.get(key) ?? null

  keys = () => [...this.values.keys()]

  setString(key: string, value: string): void {
    this.values.set(key, value)
    this.saveSoon(key, value)
  }

  remove(key: string): void {
    if (this.values.delete(key)) this.saveSoon(key, null)
  }

  clearAll(): void {
    for (const key of this.keys()) this.remove(key)
  }

  private saveSoon(key: string, value: string | null): void {
    this.unsaved.set(key, value)
    if (!this.saving) void this.save()
  }

  private async save(): Promise<void> {
    this.saving = true
    try {
      // What changes together in one turn is written together.
      await null
      while (this.unsaved.size > 0) {
        const changes = [...this.unsaved]
        await this.write(changes)
        for (const [key, value] of changes) if (this.unsaved.get(key) === value) this.unsaved.delete(key)
        this.tabs.postMessage(changes.map(([key]) => key))
      }
    } finally {
      this.saving = false
    }
  }

  private async write(changes: readonly (readonly [string, string | null])[]): Promise<void> {
    try {
      await this.table.write(changes)
    } catch (error) {
      const failure = asFailure(error)
      if (changes.length === 1) console.warn(`[KeyValueStore] ${this.table.name} keeps a value in memory only`, failure)
      // One value too large for the device must not hold back the others.
      else for (const change of changes) await this.write([change])
    }
  }

  private async follow(keys: readonly string[]): Promise<void> {
    try {
      await this.loading
      for (const key of keys) {
        const value = await this.table.get(key)
        if (this.unsaved.has(key)) continue
        if (typeof value === 'string') this.values.set(key, value)
        else this.values.delete(key)
      }
    } catch (error) {
      console.warn(`[KeyValueStore] ${this.table.name} could not follow another tab`, asFailure(error))
    }
  }
}
