import { Table } from './database'
import { asFailure } from './failure'

/** Makes a value from the stored one; null stands for none. */
export type TextChange = (stored: string | null) => string | null

/** Texts under keys, read and written at once. */
export interface VarnelKeyValueStore {
  getString(key: string): string | null
  setString(key: string, value: string): void
  remove(key: string): void
  /**
   * For lists and whatever else several tabs add to: the change is made at once, and again on top of what another tab
   * has stored meanwhile.
   */
  change(key: string, change: TextChange): void
}

/** One named store on the device. */
export interface ScopedPlatformKvStore extends VarnelKeyValueStore {
  keys(): readonly string[]
  clearAll(): void
}

/** Reads the named store into memory once; from then on reads need not wait. */
export async function openPlatformKvStore(name: string): Promise<ScopedPlatformKvStore> {
  const store = new MirroredStore(name)
  await store.load()
  return store
}

/** The same for what can be had again: when the device doesn't give the store back, it starts empty. */
export async function openPlatformCache(name: string): Promise<ScopedPlatformKvStore> {
  const store = new MirroredStore(name)
  await store.load().catch((error) => warn('A cache starts empty', error))
  return store
}

/**
 * Memory holds the values, the device a copy that is written behind at once. A value that the device doesn't take
 * serves on from memory. Open tabs follow each other's changes.
 */
class MirroredStore implements ScopedPlatformKvStore {
  private readonly values = new Map<string, string>()
  private unsaved = new Map<string, string | null | TextChange>()
  /** What is being written at the moment. */
  private onItsWay: ReadonlyMap<string, string | null | TextChange> = new Map()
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
    this.keep(key, value)
    this.saveSoon(key, value)
  }

  remove(key: string): void {
    if (this.values.delete(key)) this.saveSoon(key, null)
  }

  change(key: string, change: TextChange): void {
    const value = change(this.getString(key))
    this.keep(key, value)
    const earlier = this.unsaved.get(key)
    if (earlier === undefined) this.saveSoon(key, change)
    else this.saveSoon(key, typeof earlier === 'function' ? (stored) => change(earlier(stored)) : value)
  }

  clearAll(): void {
    for (const key of this.keys()) this.remove(key)
  }

  private keep(key: string, value: string | null): void {
    if (value === null) this.values.delete(key)
    else this.values.set(key, value)
  }

  private saveSoon(key: string, change: string | null | TextChange): void {
    this.unsaved.set(key, change)
    if (!this.saving) void this.save()
    // A page that is about to go may not live to see the end of the write that is under way.
    else if (document.hidden && typeof change !== 'function') void this.write([[key, change]])
  }

  private async save(): Promise<void> {
    this.saving = true
    try {
      // What changes together in one turn is written together.
      await null
      while (this.unsaved.size > 0) {
        const changes = [...this.unsaved]
        this.onItsWay = this.unsaved
        this.unsaved = new Map()
        await this.write(changes.filter(([, change]) => typeof change !== 'function'))
        for (const [key, change] of changes) if (typeof change === 'function') await this.makeChange(key, change)
        this.onItsWay = new Map()
        this.tabs.postMessage(changes.map(([key]) => key))
      }
    } finally {
      this.saving = false
    }
  }

  private async write(changes: readonly (readonly [string, unknown])[]): Promise<void> {
    if (changes.length === 0) return
    try {
      await this.table.write(changes)
    } catch (error) {
      if (changes.length === 1) warn('A value stays in memory only', error)
      // One value too large for the device must not hold back the others.
      else for (const change of changes) await this.write([change])
    }
  }

  private async makeChange(key: string, change: TextChange): Promise<void> {
    try {
      const value = await this.table.change(key, (stored) => change(textOrNull(stored)))
      const newer = this.unsaved.get(key)
      if (newer === undefined) this.keep(key, value)
      else if (typeof newer === 'function') this.keep(key, newer(value))
    } catch (error) {
      warn('A value stays in memory only', error)
    }
  }

  private async follow(keys: readonly string[]): Promise<void> {
    try {
      await this.loading
      for (const key of keys) {
        const value = await this.table.get(key)
        if (!this.unsaved.has(key) && !this.onItsWay.has(key)) this.keep(key, textOrNull(value))
      }
    } catch (error) {
      warn('A change of another tab is not seen here', error)
    }
  }
}

/** Tells the failure's own words, which name the store and what went wrong. Its cause may quote what was to be stored. */
const warn = (text: string, error: unknown) => console.warn(`[KeyValueStore] ${text}: ${asFailure(error).message}`)

const textOrNull = (stored: unknown) => (typeof stored === 'string' ? stored : null)
