import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { developerLog } from '../../core/developer-log'
import { sha256Hex } from '../../core/digest'
import { jsonInt, jsonMap } from '../../core/json'
import { find, service } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { storageNamespace } from '../../core/storage/storage-namespace'
import { parseStoredJson } from '../../core/storage/stored-json'
import { Failure } from '../../platform/failure'
import { type FileStore, openFileStore } from '../../platform/file-store'

const minute = 60_000
const day = 24 * 60 * minute

export const readerContentLimits = {
  freshFor: 30 * minute,
  serveFor: 14 * day,
  expireAfter: 30 * day,
  copies: 300,
  bytes: 60 * 1024 * 1024,
  bytesOfOne: 2 * 1024 * 1024,
  inMemory: 40,
} as const

/** What a copy is found by: a chapter (or the work itself) in one of its editions. */
export interface ReaderContentKey {
  readonly workId: string
  readonly contentId: string
  /** A language that was asked for, "source", or "auto" for what the server chose. */
  readonly edition: string
}

/** The same object for as long as memory holds the copy, so that others can remember what they have read in it. */
export interface ReaderContentCopy {
  readonly json: string
  readonly savedAt: number
}

export const isFreshCopy = ({ savedAt }: ReaderContentCopy): boolean => isWithin(savedAt, readerContentLimits.freshFor)

/** What is known of a copy without reading it. */
interface Entry {
  readonly savedAt: number
  readonly usedAt: number
  readonly bytes: number
}

interface WriteOptions {
  /** Whether the server lets a copy stay on the device. */
  readonly persist: boolean
}

/**
 * Chapters and the directories that lead to them, as the server sent them: they open without waiting, and without a
 * network. Each copy has a file of its own beside its text, so that two tabs never undo what the other has written.
 */
export class ReaderContentCache {
  private readonly memory = new Map<string, ReaderContentCopy>()

  constructor(
    private readonly files: FileStore,
    private readonly userId: () => string | null,
  ) {
    const reset = () => this.clear()
    registerAccountReset({ order: AccountResetOrder.readerContentCache, name: 'readerContentCache', reset })
  }

  async read(wanted: ReaderContentKey): Promise<ReaderContentCopy | null> {
    const key = this.keyOf(wanted)
    const remembered = this.memory.get(key)
    if (remembered && isServed(remembered)) return this.remember(key, remembered)
    try {
      const [text, json] = await Promise.all([this.files.readText(entryPath(key)), this.files.readText(textPath(key))])
      // The server may have sent a newer one meanwhile.
      const newer = this.memory.get(key)
      if (newer && isServed(newer)) return newer
      const entry = text === null ? null : readEntry(text)
      if (!entry || json === null) return null
      const copy = { json, savedAt: entry.savedAt }
      if (!isServed(copy)) return null
      void this.store({ [entryPath(key)]: JSON.stringify({ ...entry, usedAt: Date.now() }) })
      return this.remember(key, copy)
    } catch (thrown) {
      // A device that won't read costs a request, not the book.
      if (!(thrown instanceof Failure)) throw thrown
      developerLog('ReaderContentCache', 'a copy could not be read', thrown)
      return null
    }
  }

  write(place: ReaderContentKey, json: string, { persist }: WriteOptions): ReaderContentCopy | null {
    const bytes = new TextEncoder().encode(json).length
    if (!place.contentId || bytes > readerContentLimits.bytesOfOne) return null
    const key = this.keyOf(place)
    const savedAt = Date.now()
    const entry: Entry = { savedAt, usedAt: savedAt, bytes }
    const files = { [entryPath(key)]: JSON.stringify(entry), [textPath(key)]: json }
    void (persist ? this.store(files).then(() => this.evict()) : this.removeFiles([key]))
    return this.remember(key, { json, savedAt })
  }

  /** Every copy of it, for whomever and in whatever edition. */
  removeContent = (contentId: string): Promise<void> => this.removeWhere((key) => key.contentId === contentId)

  removeWork = (workId: string): Promise<void> => this.removeWhere((key) => key.workId === workId)

  clear(): void {
    this.memory.clear()
    void this.attempt(() => this.files.removeAll())
  }

  private keyOf({ workId, contentId, edition }: ReaderContentKey): string {
    const reader = sha256Hex(this.userId() ?? 'anonymous').slice(0, 16)
    return [reader, workId, contentId, edition].map(encodeURIComponent).join('/')
  }

  private remember(key: string, copy: ReaderContentCopy): ReaderContentCopy {
    this.memory.delete(key)
    this.memory.set(key, copy)
    const [oldest] = this.memory.keys()
    if (this.memory.size > readerContentLimits.inMemory && oldest !== undefined) this.memory.delete(oldest)
    return copy
  }

  private async removeWhere(isMeant: (key: Pick<ReaderContentKey, 'workId' | 'contentId'>) => boolean): Promise<void> {
    const isKeyMeant = (key: string) => {
      const [, workId = '', contentId = ''] = key.split('/').map(decodeURIComponent)
      return isMeant({ workId, contentId })
    }
    for (const key of [...this.memory.keys()].filter(isKeyMeant)) this.memory.delete(key)
    await this.attempt(async () => {
      const paths = await this.files.list(entryPath(''))
      await this.removeFiles([...paths.keys()].map(keyIn).filter(isKeyMeant))
    })
  }

  /** Lets go what is too old, and then what was used longest ago, until the rest has room. */
  private async evict(): Promise<void> {
    await this.attempt(async () => {
      const texts = await this.files.readTexts(entryPath(''))
      const entries = [...texts].map(([path, text]) => ({ key: keyIn(path), entry: readEntry(text) }))
      const isOver = (entry: Entry | null) => !entry || !isWithin(entry.savedAt, readerContentLimits.expireAfter)
      const gone = entries.filter(({ entry }) => isOver(entry)).map(({ key }) => key)
      const kept = entries.flatMap(({ key, entry }) => (entry && !isOver(entry) ? [{ key, entry }] : []))
      let bytes = kept.reduce((sum, { entry }) => sum + entry.bytes, 0)
      let count = kept.length
      for (const { key, entry } of kept.sort((a, b) => a.entry.usedAt - b.entry.usedAt)) {
        if (count <= readerContentLimits.copies && bytes <= readerContentLimits.bytes) break
        gone.push(key)
        bytes -= entry.bytes
        count--
      }
      await this.removeFiles(gone)
    })
  }

  private async removeFiles(keys: readonly string[]): Promise<void> {
    for (const key of keys) {
      // The page may go in between: a text without an entry would stay for ever.
      await this.attempt(() => this.files.remove(textPath(key)))
      await this.attempt(() => this.files.remove(entryPath(key)))
    }
  }

  private store = (files: Readonly<Record<string, string>>) => this.attempt(() => this.files.write(files))

  private async attempt(work: () => Promise<void>): Promise<void> {
    try {
      await work()
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      developerLog('ReaderContentCache', 'the device did not keep a copy', thrown)
    }
  }
}

const entryPath = (key: string) => `entries/${key}`
const textPath = (key: string) => `texts/${key}`
const keyIn = (path: string) => path.slice(entryPath('').length)

/** A copy from the future comes from a clock that was wrong. */
function isWithin(savedAt: number, age: number): boolean {
  const past = Date.now() - savedAt
  return past >= 0 && past <= age
}

const isServed = ({ savedAt }: ReaderContentCopy) => isWithin(savedAt, readerContentLimits.serveFor)

function readEntry(text: string): Entry | null {
  const map = jsonMap(parseStoredJson(text))
  const [savedAt, usedAt, bytes] = ['savedAt', 'usedAt', 'bytes'].map((name) => jsonInt(map, name))
  if (!savedAt || !usedAt || !bytes) return null
  return { savedAt, usedAt, bytes }
}

export const readerContentCache = service('ReaderContentCache', () => {
  const storage = find(localStorageService)
  const name = `varnel_reader_content.${storageNamespace()}`
  return new ReaderContentCache(openFileStore(name), () => storage.userId)
})
