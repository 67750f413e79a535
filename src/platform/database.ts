import { type IDBPDatabase, type IDBPObjectStore, openDB } from 'idb'
import { Failure } from './failure'
import { attempt } from './texts-under-way'
import { within } from './within'

/** The device would not read or write: no space left, storage switched off, an entry damaged. */
export class StorageFailure extends Failure {}

/**
 * Some browsers leave a request without any answer, and then mostly all later ones, such as WebKit when a page was left while
 * it made the table. So the next ones are given a second only.
 */
const patience = 10_000

/** A database that is one table of keys and values, the only shape our stores need. */
export class Table {
  private connection: Promise<IDBPDatabase> | null = null
  private patience = patience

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
    const stay = watchStay()
    return this.request(async () => {
      const transaction = await this.begin('readwrite')
      stay.refuseIfBack()
      const requests = [...changes].map(([key, value]) => put(transaction.store, key, value))
      // Sent along with the changes, so that they survive the page being closed at this very moment.
      transaction.commit()
      await Promise.all([...requests, transaction.done])
      stay.refuseIfLeft()
    })
  }

  /** Makes new values from the stored ones, all or none. No other tab changes them in between. */
  change(keys: readonly string[], make: (key: string, stored: unknown) => unknown): Promise<void> {
    const stay = watchStay()
    return this.request(async () => {
      stay.refuseIfLeft()
      const transaction = await this.begin('readwrite')
      const changes = keys.map(async (key) => {
        const stored = await transaction.store.get(key)
        const value = make(key, stored)
        if (value !== stored) await put(transaction.store, key, value)
      })
      await Promise.all([...changes, transaction.done]).catch((error) => {
        stop(transaction)
        throw error
      })
      stay.refuseIfLeft()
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
    this.connection ??= connect(this.name)
    return this.connection
  }

  /** Reads that were stopped because the page was left are done when it comes back. */
  private async repeatable<T>(work: () => Promise<T>): Promise<T> {
    await untilBack()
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
      const giveUp = () => {
        this.patience = 1000
        reject(new StorageFailure(`${this.name}: no answer`))
      }
      timer = setTimeout(giveUp, this.patience)
    })
    try {
      const answer = await Promise.race([work(), silence])
      this.patience = patience
      return answer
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

/**
 * For what is written while the page may go. WebKit loses what it is given from then on, though it says that it has it;
 * and once the page comes back, others may have written since.
 */
export function watchStay() {
  const [left, back] = [timesLeft, timesBack]
  const refuseIf = (isSo: boolean) => {
    if (isSo) throw new StorageFailure('The page was left')
  }
  return {
    refuseIfLeft: () => refuseIf(isLeft || timesLeft !== left),
    refuseIfBack: () => refuseIf(timesBack !== back),
  }
}

/** Waits while the page is left, for good when it doesn't come back. Returns whether it had to. */
export async function untilBack(): Promise<boolean> {
  if (!isLeft) return false
  await new Promise((resolve) => addEventListener('pageshow', resolve, { once: true }))
  return true
}

async function connect(name: string): Promise<IDBPDatabase> {
  const isNew = isPageOfWebKit() && !attempt((storage) => storage.getItem(name))
  if (isNew) {
    await untilBack()
    await makeApart(name)
  }
  const database = await openDB(name, 1, { upgrade: (database) => void database.createObjectStore(tableName) })
  if (isNew) attempt((storage) => storage.setItem(name, 'made'))
  return database
}

/** A service worker opens tables as well, but nobody leaves it. */
const isPageOfWebKit = () => globalThis.document && /Apple/.test(navigator.vendor)

/**
 * With a page that was left, WebKit also keeps a table that it was just making, and the next page would wait for it in vain.
 * So a frame makes it, which can be taken away at that moment, and the making with it. What a frame can't do, the page tries
 * itself.
 */
async function makeApart(name: string): Promise<void> {
  const frame = document.createElement('iframe')
  frame.hidden = true
  document.body.append(frame)
  const making = { abort: () => frame.remove() }
  running.add(making)
  const made = new Promise((resolve) => {
    const request = frame.contentWindow!.indexedDB.open(name, 1)
    request.onupgradeneeded = () => void request.result.createObjectStore(tableName)
    request.onsuccess = request.onerror = resolve
  })
  await within(1000, made).catch(() => {})
  running.delete(making)
  frame.remove()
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

const tableName = 'entries'

const put = (
  store: IDBPObjectStore<unknown, [typeof tableName], typeof tableName, 'readwrite'>,
  key: string,
  value: unknown,
) => (value === null ? store.delete(key) : store.put(value, key))

const startingWith = (prefix: string) => IDBKeyRange.bound(prefix, `${prefix}\uffff`)
