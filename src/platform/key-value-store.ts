import { Table, untilBack } from './database'
import { asFailure, type Failure, ignoreFailure } from './failure'
import { openTabChannel } from './tab-channel'
import { TextsUnderWay, type TextVersion } from './texts-under-way'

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
  /**
   * Waits until the device has the latest value; fails when it doesn't take it. On a page that was left it ends only when
   * that comes back: until then the value is the next page's.
   */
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

/** The same for what can be had again: when the device doesn't give the store back, it starts empty, and says so. */
export async function openPlatformCache(name: string, onEmptied?: () => void): Promise<ScopedPlatformKvStore> {
  const store = new MirroredStore(name, new TextsUnderWay(name, true))
  await store.load().catch((error) => {
    warn('A cache starts empty', error)
    onEmptied?.()
  })
  return store
}

/** A text that the device doesn't surely have yet, and how it came about. */
interface Unsaved extends TextVersion {
  /** Makes it from another one; null where it was simply set. */
  readonly change: TextChange | null
  /** The count of the text that it was made from. */
  readonly base: number
}

const nothing: TextVersion = { text: null, count: 0 }

/** So many changes later no browser brings back a text from before its removal. */
const longAgo = 1000

/**
 * Memory holds the values, the device a copy that is written behind at once. A value that the device doesn't take
 * serves on from memory. Open tabs follow each other's changes.
 */
class MirroredStore implements ScopedPlatformKvStore {
  private readonly texts = new Map<string, TextVersion>()
  private readonly unsaved = new Map<string, Unsaved>()
  /** The keys of what is yet to be written. */
  private readonly waiting = new Set<string>()
  /** Why the device didn't take a key's latest text. */
  private readonly failures = new Map<string, Failure>()
  private readonly table: Table
  private readonly tabs: BroadcastChannel | null
  private loading: Promise<void> = Promise.resolve()
  private saving: Promise<void> | null = null
  private highestCount = 0

  constructor(
    name: string,
    private readonly underWay: TextsUnderWay,
  ) {
    this.table = new Table(name)
    this.tabs = openTabChannel(name)
    this.tabs?.addEventListener('message', ({ data }) => void this.follow(data))
    underWay.watch((key, version) => this.adopt(key, version))
    addEventListener('pageshow', ({ persisted }) => void (persisted && this.comeBack()))
    document.addEventListener('visibilitychange', () => void (document.hidden && this.leaveUnsaved()))
  }

  load(): Promise<void> {
    this.loading = this.table.entries().then((entries) => {
      const stored = new Map(entries.map(([key, value]) => [key, this.read(value)]))
      const keys = new Set([...this.texts.keys(), ...stored.keys(), ...this.underWay.keys()])
      for (const key of keys) this.goOnWithNewest(key, stored.get(key) ?? nothing)
      void this.forgetRemovals(stored).catch(ignoreFailure)
    })
    return this.loading
  }

  getString = (key: string) => this.texts.get(key)?.text ?? null

  keys = () => [...this.texts].flatMap(([key, { text }]) => (text === null ? [] : [key]))

  setString(key: string, value: string): void {
    this.put(key, value)
  }

  remove(key: string): void {
    if (this.getString(key) !== null) this.put(key, null)
  }

  change(key: string, change: TextChange): void {
    const own = this.texts.get(key) ?? nothing
    const left = this.underWay.find(key) ?? nothing
    const earlier = this.waiting.has(key) && this.unsaved.get(key)
    // A page that went may have left a newer one, which nobody has taken over.
    if (left.count > own.count) this.put(key, change(left.text), change, left.count)
    else if (!earlier) this.put(key, change(own.text), change, own.count)
    else {
      const { change: first, base } = earlier
      this.put(key, change(own.text), first && ((stored) => change(first(stored))), base)
    }
  }

  clearAll(): void {
    for (const key of this.keys()) this.remove(key)
  }

  async saved(key: string): Promise<void> {
    do {
      // What had to stop when the page was left begins anew once it is back and has loaded.
      await this.loading.catch(ignoreFailure)
      while (this.saving) await this.saving
    } while (await untilBack())
    const failure = this.failures.get(key)
    if (failure) throw failure
  }

  private put(key: string, text: string | null, change: TextChange | null = null, base = 0): void {
    this.highestCount = this.underWay.countOn(this.highestCount)
    this.saveSoon(key, { text, count: this.highestCount, change, base })
    this.underWay.put(key, { text, count: this.highestCount })
  }

  private saveSoon(key: string, text: Unsaved): void {
    this.texts.set(key, text)
    this.unsaved.set(key, text)
    this.failures.delete(key)
    this.waiting.add(key)
    this.saving ??= this.save()
  }

  private async save(): Promise<void> {
    // What changes together in one turn is written together.
    await null
    try {
      while (this.waiting.size > 0) {
        const texts = [...this.unsaved].filter(([key]) => this.waiting.has(key))
        this.waiting.clear()
        await this.write(new Map(texts))
      }
    } finally {
      this.saving = null
    }
  }

  private async write(texts: ReadonlyMap<string, Unsaved>): Promise<void> {
    const written = new Map<string, TextVersion>()
    try {
      await this.table.change([...texts.keys()], (key, value) => {
        const stored = this.read(value)
        const newest = merge(stored, texts.get(key)!)
        written.set(key, newest)
        return newest === stored ? value : newest
      })
    } catch (error) {
      if (texts.size === 1) {
        for (const key of texts.keys()) this.failures.set(key, asFailure(error))
        warn('A value stays in memory only', error)
        // One value too large for the device must not hold back the others.
      } else for (const entry of texts) await this.write(new Map([entry]))
      return
    }
    for (const [key, text] of texts) this.arrived(key, text, written.get(key)!)
    this.tabs?.postMessage([...texts.keys()])
  }

  private arrived(key: string, sent: Unsaved, stored: TextVersion): void {
    this.failures.delete(key)
    this.underWay.arrived(key, stored.count)
    const newer = this.unsaved.get(key)
    if (newer === sent) {
      this.unsaved.delete(key)
      this.adopt(key, stored)
    } else if (newer?.change && newer.base === sent.count && stored.text !== sent.text) {
      // It was made before this one had met what other tabs have written.
      const text = newer.change(stored.text)
      this.saveSoon(key, { ...newer, text, base: stored.count })
      this.underWay.put(key, { text, count: newer.count })
    }
  }

  /** Another tab's text, or the one that the device has. */
  private adopt(key: string, text: TextVersion): void {
    if (!this.unsaved.has(key) && text.count >= (this.texts.get(key)?.count ?? 0)) this.texts.set(key, text)
  }

  private async follow(keys: readonly string[]): Promise<void> {
    try {
      await this.loading
      for (const key of keys) this.adopt(key, this.read(await this.table.get(key)))
    } catch (error) {
      warn('A change of another tab is not seen here', error)
    }
  }

  /** What a busy device has yet to write is not lost when the page goes now, even where it can be had again. */
  private leaveUnsaved(): void {
    for (const [key, text] of this.unsaved) {
      if (text.count > (this.underWay.find(key)?.count ?? 0)) this.underWay.put(key, text)
    }
  }

  /** The browser had kept the page for the way back. Others have taken over what was under way here, and gone on. */
  private async comeBack(): Promise<void> {
    for (const [key, text] of this.unsaved) this.unsaved.set(key, { ...text, change: null })
    await this.load().catch((error) => warn('What has changed meanwhile is not seen here', error))
  }

  /** Pages that went may have left a newer one than the device has, and so may this page before it came back. */
  private goOnWithNewest(key: string, stored: TextVersion): void {
    const own = this.unsaved.get(key)
    const left = this.underWay.find(key)
    if (own && own.count > stored.count && own.count >= (left?.count ?? 0)) this.saveSoon(key, own)
    else if (left && left.count > stored.count) this.saveSoon(key, { ...left, change: null, base: 0 })
    else {
      this.texts.set(key, stored)
      this.unsaved.delete(key)
      this.failures.delete(key)
      this.underWay.arrived(key, stored.count)
    }
  }

  private async forgetRemovals(stored: ReadonlyMap<string, TextVersion>): Promise<void> {
    const isForgotten = ({ text, count }: TextVersion) => text === null && count < this.highestCount - longAgo
    const keys = [...stored].filter(([, text]) => isForgotten(text)).map(([key]) => key)
    if (keys.length > 0) await this.table.change(keys, (_key, value) => (isForgotten(this.read(value)) ? null : value))
  }

  private read(value: unknown): TextVersion {
    const text = versionOf(value)
    this.highestCount = Math.max(this.highestCount, text.count)
    return text
  }
}

/** What the device is to have, where other tabs may have written meanwhile. */
function merge(stored: TextVersion, { text, count, change, base }: Unsaved): TextVersion {
  if (change && stored.count > base) return { text: change(stored.text), count: Math.max(count, stored.count) }
  return stored.count > count ? stored : { text, count }
}

/** Earlier builds stored texts without a count. */
function versionOf(value: unknown): TextVersion {
  if (typeof value === 'string') return { text: value, count: 0 }
  return value instanceof Object ? (value as TextVersion) : nothing
}

/** Tells the failure's own words, which name the store and what went wrong. Its cause may quote what was to be stored. */
const warn = (text: string, error: unknown) => console.warn(`[KeyValueStore] ${text}: ${asFailure(error).message}`)
