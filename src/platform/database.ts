import { type IDBPDatabase, type IDBPObjectStore, openDB } from 'idb'
import { Failure } from './failure'

/** The device would not read or write: no space left, storage switched off, an entry damaged. */
export class StorageFailure extends Failure {}

/** A database that is one table of keys and values, the only shape our stores need. */
export class Table {
  private connection: Promise<IDBPDatabase> | null = null

  constructor(readonly name: string) {}

  get(key: string): Promise<unknown> {
    return this.repeatable(async () => (await this.begin('readonly')).store.get(key))
  }

  /** All entries whose keys begin with the prefix, by key. */
  entries(prefix = ''): Promise<readonly (readonly [key: string, value: unknown])[]> {
    return this.repeatable(async () => {
      const { store } = await this.begin('readonly')
      const [keys, values] = await Promise.all([
        store.getAllKeys(startingWith(prefix)),
        store.getAll(startingWith(prefix)),
      ])
      return keys.map((key, index) => [String(key), values[index]])
    })
  }

  /** Makes all changes or none. A value `null` removes the entry. */
  write(changes: Iterable<readonly [key: string, value: unknown]>): Promise<void> {
    const refuseIfBack = watchForReturn()
    return this.request(async () => {
      const transaction = await this.begin('readwrite')
      refuseIfBack()
      const requests = [...changes].map(([key, value]) => put(transaction.store, key, value))
      // Sent along with the changes, so that they survive the page being closed at this very moment.
      transaction.commit()
      await Promise.all([...requests, transaction.done])
    })
  }

  /** Makes a new value from the stored one, and writes others along with it. No other tab changes it in between. */
  change<T>(
    key: string,
    make: (stored: unknown) => T,
    others: () => readonly (readonly [key: string, value: unknown])[] = () => [],
  ): Promise<T> {
    return this.repeatable(async () => {
      const transaction = await this.begin('readwrite')
      const value = make(await transaction.store.get(key))
      const requests = [[key, value] as const, ...others()].map((entry) => put(transaction.store, ...entry))
      await Promise.all([...requests, transaction.done])
      return value
    })
  }

  /** Removes all entries whose keys begin with one of the prefixes. */
  removeAll(prefixes: readonly string[]): Promise<void> {
    return this.request(async () => {
      const transaction = await this.begin('readwrite')
      const requests = prefixes.map((prefix) => transaction.store.delete(startingWith(prefix)))
      transaction.commit()
      await Promise.all([...requests, transaction.done])
    })
  }

  private async begin<Mode extends IDBTransactionMode>(mode: Mode) {
    try {
      return runningUntilLeft((await this.open()).transaction(tableName, mode))
    } catch {
      // Phones close databases of pages in the background.
      this.connection = null
      return runningUntilLeft((await this.open()).transaction(tableName, mode))
    }
  }

  private open(): Promise<IDBPDatabase> {
    if (!globalThis.indexedDB)
      return Promise.reject(new DOMException('The browser offers no databases', 'SecurityError'))
    this.connection ??= openDB(this.name, 1, { upgrade: (database) => void database.createObjectStore(tableName) })
    return this.connection
  }

  /**
   * What was stopped because the page was left is done when it comes back. A plain write isn't: others may have written
   * since.
   */
  private async repeatable<T>(work: () => Promise<T>): Promise<T> {
    if (isLeft) await new Promise((resolve) => addEventListener('pageshow', resolve, { once: true }))
    const earlier = timesLeft
    try {
      return await this.request(work)
    } catch (failure) {
      if (timesLeft === earlier) throw failure
      return this.repeatable(work)
    }
  }

  private async request<T>(work: () => Promise<T>): Promise<T> {
    let timer: ReturnType<typeof setTimeout> | undefined
    const silence = new Promise<never>((_resolve, reject) => {
      timer = setTimeout(() => reject(new StorageFailure(`${this.name}: no answer`)), patience)
    })
    try {
      return await Promise.race([work(), silence])
    } catch (error) {
      if (error instanceof DOMException) throw new StorageFailure(`${this.name}: ${error.name}`, { cause: error })
      throw error
    } finally {
      clearTimeout(timer)
    }
  }
}

/**
 * WebKit keeps a page that was left, for the way back, with the transactions that still wait for it: the next page would
 * get no answer from the same table.
 */
const running = new Set<{ abort(): void }>()
let isLeft = false
let timesLeft = 0
let timesBack = 0
globalThis.addEventListener?.('pagehide', () => {
  isLeft = true
  timesLeft++
  for (const transaction of running) stop(transaction)
})
globalThis.addEventListener?.('pageshow', () => {
  if (isLeft) timesBack++
  isLeft = false
})

/** For what was to be written when the page was left. Returns a check that fails once the page has come back. */
export function watchForReturn(): () => void {
  const earlier = timesBack
  return () => {
    if (timesBack !== earlier) throw new StorageFailure('The page was left, and others may have written since')
  }
}

function stop(transaction: { abort(): void }) {
  try {
    transaction.abort()
  } catch {
    // It is being committed, and needs the page no more.
  }
}

function runningUntilLeft<T extends { abort(): void; readonly done: Promise<void> }>(transaction: T): T {
  running.add(transaction)
  const end = () => void running.delete(transaction)
  transaction.done.then(end, end)
  // Its first requests are made in this turn; one that needs no answer is committed by then.
  if (isLeft) queueMicrotask(() => queueMicrotask(() => stop(transaction)))
  return transaction
}

/** Some browsers leave a request without any answer, after which only a new start of theirs helps. */
const patience = 10_000

const tableName = 'entries'

const put = (
  store: IDBPObjectStore<unknown, [typeof tableName], typeof tableName, 'readwrite'>,
  key: string,
  value: unknown,
) => (value === null ? store.delete(key) : store.put(value, key))

const startingWith = (prefix: string) => IDBKeyRange.bound(prefix, `${prefix}\uffff`)
