import { Table } from './database'
import { asFailure, type Failure } from './failure'
import { TextsUnderWay } from './texts-under-way'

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
  /** Waits until the device has the latest value; fails when it doesn't take it. */
  saved(key: string): Promise<void>
}

/**
 * Reads the named store into memory once; from then on reads need not wait. What is set while the page goes is there at
 * the next start.
 */
export async function openPlatformKvStore(name: string): Promise<ScopedPlatformKvStore> {
  const store = new MirroredStore(name, new TextsUnderWay(name))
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
  /** Why the device didn't take a key's latest value. */
  private readonly failures = new Map<string, Failure>()
  private readonly table: Table
  private readonly tabs: BroadcastChannel
  private loading: Promise<void> = Promise.resolve()
  private saving = false

  constructor(
    name: string,
    private readonly underWay?: TextsUnderWay,
  ) {
    this.table = new Table(name)
    this.tabs = new BroadcastChannel(name)
    this.tabs.onmessage = ({ data }) => void this.follow(data)
    if (!underWay) return
    underWay.watch((key) => this.adopt(key, this.getString(key)))
    addEventListener('pageshow', ({ persisted }) => void (persisted && this.comeBack()))
  }

  load(): Promise<void> {
    this.loading = this.table.entries().then((entries) => {
      const stored = new Map(entries)
      this.underWay?.dropArrived(stored.get(arrivedBefore))
      stored.delete(arrivedBefore)
      for (const key of new Set([...this.values.keys(), ...stored.keys()])) this.adopt(key, stored.get(key))
      // A page that went has left these to whoever comes next.
      for (const key of this.underWay?.keys() ?? []) this.change(key, (text) => this.newest(key, text))
    })
    return this.loading
  }

  /** The browser had kept the page for the way back. Others have taken over what was under way here, and gone on. */
  private async comeBack(): Promise<void> {
    this.unsaved.clear()
    this.onItsWay = new Map()
    await this.load().catch((error) => warn('What has changed meanwhile is not seen here', error))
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

  async saved(key: string): Promise<void> {
    // The table answers in turn, so that each answer is later than the writes before it.
    while (this.unsaved.has(key) || this.onItsWay.has(key)) await this.table.get(key)
    const failure = this.failures.get(key)
    if (failure) throw failure
  }

  private keep(key: string, value: string | null): void {
    if (value === null) this.values.delete(key)
    else this.values.set(key, value)
  }

  private saveSoon(key: string, change: string | null | TextChange): void {
    this.unsaved.set(key, change)
    this.failures.delete(key)
    this.underWay?.put(key, this.getString(key))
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
        await this.write(changes.filter((change): change is [string, string | null] => typeof change[1] !== 'function'))
        for (const [key, change] of changes) if (typeof change === 'function') await this.makeChange(key, change)
        this.onItsWay = new Map()
        this.tabs.postMessage(changes.map(([key]) => key))
      }
    } finally {
      this.saving = false
    }
  }

  private async write(changes: readonly (readonly [string, string | null])[]): Promise<void> {
    if (changes.length === 0) return
    const { loading } = this
    try {
      await this.table.write([...changes, ...this.times()])
      // What is written as the page is left may be lost, though it passes for written when the page comes back.
      if (loading === this.loading) for (const [key, value] of changes) this.underWay?.arrived(key, value)
    } catch (error) {
      // The page was left and has come back: others may have written since.
      if (loading !== this.loading) return
      if (changes.length === 1) this.staysInMemory(changes[0]![0], error)
      // One value too large for the device must not hold back the others.
      else for (const change of changes) await this.write([change])
    }
  }

  private async makeChange(key: string, change: TextChange): Promise<void> {
    // Once the page has come back, others have taken the change over, and may have undone it.
    const isOnItsWay = () => this.onItsWay.get(key) === change
    try {
      const make = (text: string | null) => (isOnItsWay() ? change(text) : text)
      const times = () => (isOnItsWay() ? this.times() : [])
      const value = await this.table.change(key, (stored) => make(textOrNull(stored)), times)
      if (!isOnItsWay()) return
      const newer = this.unsaved.get(key)
      if (newer === undefined) {
        this.underWay?.arrived(key, this.getString(key))
        this.keep(key, value)
      } else if (typeof newer === 'function') {
        this.keep(key, newer(value))
        this.underWay?.put(key, this.getString(key))
      }
    } catch (error) {
      this.staysInMemory(key, error)
    }
  }

  private staysInMemory(key: string, error: unknown): void {
    this.failures.set(key, asFailure(error))
    warn('A value stays in memory only', error)
  }

  /** What the table is to know besides. */
  private times(): readonly (readonly [string, number])[] {
    return this.underWay ? [[arrivedBefore, this.underWay.arrivedBefore]] : []
  }

  private adopt(key: string, stored: unknown): void {
    if (!this.unsaved.has(key) && !this.onItsWay.has(key)) this.keep(key, this.newest(key, textOrNull(stored)))
  }

  /** The table may have yet to take what another page has set. */
  private newest(key: string, stored: string | null): string | null {
    return this.underWay ? this.underWay.newest(key, stored) : stored
  }

  private async follow(keys: readonly string[]): Promise<void> {
    try {
      await this.loading
      for (const key of keys) {
        this.adopt(key, await this.table.get(key))
      }
    } catch (error) {
      warn('A change of another tab is not seen here', error)
    }
  }
}

/** The table's own entry for `TextsUnderWay`. */
const arrivedBefore = 'arrived-before'

/** Tells the failure's own words, which name the store and what went wrong. Its cause may quote what was to be stored. */
const warn = (text: string, error: unknown) => console.warn(`[KeyValueStore] ${text}: ${asFailure(error).message}`)

const textOrNull = (stored: unknown) => (typeof stored === 'string' ? stored : null)
