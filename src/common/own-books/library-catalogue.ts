import { batch, computed, type ReadonlySignal, signal } from '@preact/signals'
import type { PersonalLibraryBook } from '../../api/own-books/library-book'
import { PersonalLibraryCapabilities } from '../../api/own-books/library-capabilities'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { developerLog } from '../../core/developer-log'
import { isGuest, sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { asFailure, type Failure } from '../../platform/failure'
import type { PersonalLibraryCache } from './personal-library-cache'

type Books = ReadonlyMap<string, PersonalLibraryBook>

/** What the others forget: what they hold of one book, or with null everything. `isGone` when the reader has it no more. */
type Forget = (bookId: string | null, isGone: boolean) => void

export const logLibraryFailure = (operation: string, failure: Failure): void =>
  developerLog('PersonalLibrarySession', `个人书库请求失败：${operation}`, failure)

/**
 * What the server lets the account do with books of its own, and which there are. Kept on the device, then brought up to date
 * by what has changed since.
 */
export class LibraryCatalogue {
  private readonly api = find(readerLibraryApi)
  private readonly known = signal<PersonalLibraryCapabilities | null>(null)
  private readonly held = signal<Books>(new Map())
  private readonly lost = signal<ReadonlySet<string>>(new Set())
  private readonly period = signal(0)
  /** Rise whenever what is held of a book is dropped. */
  private readonly epochs = new Map<string, number>()
  private readonly underWay = new Map<string, Promise<void>>()
  private readonly listeners: Forget[] = []
  /** Up to where the changes are known; null until all books have been listed. */
  private syncCursor: number | null = null
  private isRestored = false
  private areBooksStorable = false
  private areCapabilitiesStorable = false
  private readonly filled = signal(false)
  /** Why there is nothing to show. */
  readonly loadError = signal<Failure | null>(null)
  /** Why what is shown may be old, after the reader has asked for it. */
  readonly refreshError = signal<Failure | null>(null)

  constructor(private readonly cache: PersonalLibraryCache) {}

  /** Null until the server or the device has said it. */
  get capabilities(): ReadonlySignal<PersonalLibraryCapabilities | null> {
    return this.known
  }

  readonly isEnabled = computed(() => this.known.value?.enabled === true)

  /** Whether none is missing, as far as anybody knows: the device keeps no book that somebody else shares. */
  get isWhole(): boolean {
    return !this.isEnabled.peek() || this.syncCursor !== null
  }

  /** In the order in which they came. */
  get books(): ReadonlySignal<Books> {
    return this.held
  }

  /** Rises when all begins anew: for another account, or because the server has switched own books off. */
  get generation(): ReadonlySignal<number> {
    return this.period
  }

  /** Whether an answer about the account's books may be kept on the device. */
  get mayPersist(): boolean {
    return this.areCapabilitiesStorable
  }

  /** The reader may open it no more. */
  isLost = (bookId: string): boolean => this.lost.value.has(bookId)

  /** Tells later whether an answer is still wanted: for the same account, and for a book that is held as before. */
  guard(bookId = ''): () => boolean {
    const [isSameAccount, period, epoch] = [sameAccount(), this.period.peek(), this.epochs.get(bookId)]
    return () =>
      isSameAccount() &&
      period === this.period.peek() &&
      epoch === this.epochs.get(bookId) &&
      !this.lost.peek().has(bookId)
  }

  onForget = (forget: Forget): void => void this.listeners.push(forget)

  /** Never fails: without an answer, what was known stays. */
  loadCapabilities = async (): Promise<void> => {
    if (isGuest()) this.known.value = null
    else await this.once('capabilities', this.askCapabilities)
  }

  private askCapabilities = async (): Promise<void> => {
    const isCurrent = this.guard()
    await this.restore()
    try {
      const { data, storable } = await this.api.capabilities()
      if (!isCurrent()) return
      if (!data.enabled) this.disable()
      this.areCapabilitiesStorable = storable
      this.known.value = data
      this.persist()
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (isCurrent()) logLibraryFailure('capabilities', failure)
    }
  }

  /** Brings the books up to date. `isForced` when the reader has asked for it, who then hears of a failure. */
  sync = async (isForced = false): Promise<void> => {
    await this.restore()
    if (this.isEnabled.peek() && !isGuest()) await this.once('sync', () => this.bringUpToDate(isForced))
  }

  private async bringUpToDate(isForced: boolean): Promise<void> {
    const isCurrent = this.guard()
    if (!this.filled.peek()) this.loadError.value = null
    try {
      await (this.syncCursor === null ? this.listAll(isCurrent) : this.takeChanges(isCurrent, this.syncCursor))
      if (!isCurrent()) return
      this.filled.value = true
      this.loadError.value = null
      this.refreshError.value = null
      this.persist()
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isCurrent()) return
      logLibraryFailure('sync', failure)
      if (isLibraryOff(failure)) this.disable()
      else if (!this.filled.peek()) this.loadError.value = failure
      else if (isForced) this.refreshError.value = failure
    }
  }

  private async listAll(isCurrent: () => boolean): Promise<void> {
    const before = this.held.peek()
    const books = new Map<string, PersonalLibraryBook>()
    let isStorable = true
    let syncCursor: number | null = null
    let cursor: string | null = null
    do {
      const { data, storable } = await this.api.books(cursor)
      if (!isCurrent()) return
      for (const book of data.items) books.set(book.bookId, book)
      isStorable &&= storable
      // Later pages may know of changes that the first ones lack.
      syncCursor ??= data.syncCursor
      cursor = data.nextCursor
    } while (cursor !== null)
    books.delete('')
    this.addChangesSince(before, books)
    for (const bookId of this.held.peek().keys()) if (!books.has(bookId)) this.evict(bookId)
    this.hold(books)
    this.areBooksStorable = isStorable
    this.syncCursor = syncCursor
  }

  /** The server may have listed the books before it heard what was done here meanwhile. */
  private addChangesSince(before: Books, told: Map<string, PersonalLibraryBook>): void {
    const now = this.held.peek()
    for (const bookId of before.keys()) if (!now.has(bookId)) told.delete(bookId)
    for (const [bookId, book] of now) {
      const isNewer = book.syncVersion >= (told.get(bookId)?.syncVersion ?? 0)
      if (book !== before.get(bookId) && isNewer) told.set(bookId, book)
    }
  }

  private async takeChanges(isCurrent: () => boolean, since: number): Promise<void> {
    let isStorable = true
    let hasMore = true
    for (let next = since; hasMore; ) {
      const before = this.held.peek()
      const { data, storable } = await this.api.changes(next)
      if (!isCurrent()) return
      if (data.resyncRequired) return this.listAll(isCurrent)
      isStorable &&= storable
      const books = new Map(this.held.peek())
      for (const book of data.books) {
        const isGone = before.has(book.bookId) && !books.has(book.bookId)
        const isNewer = book.syncVersion >= (books.get(book.bookId)?.syncVersion ?? 0)
        if (book.bookId !== '' && !isGone && isNewer) books.set(book.bookId, book)
      }
      this.hold(books)
      for (const bookId of data.removed) this.drop(bookId, true)
      hasMore = data.hasMore && data.nextSince > next
      next = data.nextSince
      this.syncCursor = next
    }
    this.areBooksStorable = isStorable
  }

  /** Reads the device, once for each account. */
  restore = async (): Promise<void> => {
    if (isGuest() || (this.isRestored && !this.underWay.has('restore'))) return
    this.isRestored = true
    await this.once('restore', async () => {
      const isCurrent = this.guard()
      const stored = await this.cache.readCatalog()
      if (!stored || !isCurrent()) return
      if (stored.capabilities && !this.known.peek()) {
        this.known.value = stored.capabilities
        this.areCapabilitiesStorable = true
      }
      if (this.filled.peek() || (stored.books.length === 0 && stored.syncCursor === null)) return
      this.held.value = new Map(stored.books.map((book) => [book.bookId, book]))
      this.syncCursor = stored.syncCursor
      this.areBooksStorable = true
      this.filled.value = true
    })
  }

  /** A book that was made, accepted or changed here. */
  upsert(book: PersonalLibraryBook): void {
    if (book.bookId === '') return
    this.hold(new Map(this.held.peek()).set(book.bookId, book))
    this.persist()
  }

  remove(bookId: string): void {
    this.drop(bookId, false)
    this.persist()
  }

  /** The server no longer lets the reader have it. */
  markLost(bookId: string): void {
    this.drop(bookId, true)
    this.persist()
  }

  /** Acts on a refusal that says that the book, or all own books, are gone for this reader. Tells whether it was one. */
  absorbAccessError(bookId: string, failure: unknown): boolean {
    if (isLibraryOff(failure)) this.disable()
    else if (failure instanceof BackendApiError && failure.code === 'personal_library_book_not_found') {
      this.markLost(bookId)
    } else return false
    return true
  }

  /** The server has switched own books off for this account. It is asked again at the next `loadCapabilities`. */
  disable = (): void =>
    batch(() => {
      this.reset()
      this.known.value = PersonalLibraryCapabilities({})
    })

  reset = (): void => batch(this.beginAnew)

  private beginAnew = (): void => {
    this.period.value++
    this.underWay.clear()
    this.epochs.clear()
    this.known.value = null
    this.held.value = new Map()
    this.lost.value = new Set()
    this.syncCursor = null
    this.isRestored = false
    this.filled.value = false
    this.areBooksStorable = false
    this.areCapabilitiesStorable = false
    this.loadError.value = null
    this.refreshError.value = null
    for (const forget of this.listeners) forget(null, false)
    this.cache.clear()
  }

  /** What the server lists is there again, as a shared book whose reader was let in anew. */
  private hold(books: Books): void {
    this.held.value = books
    const lost = [...this.lost.peek()].filter((bookId) => !books.has(bookId))
    if (lost.length < this.lost.peek().size) this.lost.value = new Set(lost)
  }

  private drop(bookId: string, isLost: boolean): void {
    const books = new Map(this.held.peek())
    books.delete(bookId)
    this.held.value = books
    this.evict(bookId, true)
    if (isLost) this.lost.value = new Set(this.lost.peek()).add(bookId)
  }

  private evict(bookId: string, isGone = false): void {
    this.epochs.set(bookId, (this.epochs.get(bookId) ?? 0) + 1)
    for (const forget of this.listeners) forget(bookId, isGone)
    this.cache.removeBook(bookId)
  }

  private persist(): void {
    if (isGuest()) return
    const books = this.areBooksStorable ? [...this.held.peek().values()] : []
    const capabilities = this.areCapabilitiesStorable ? this.known.peek() : null
    if (this.areBooksStorable || capabilities) {
      this.cache.writeCatalog(books, capabilities, this.areBooksStorable ? this.syncCursor : null)
    } else this.cache.removeCatalog()
  }

  /** Who asks for the same while it is under way waits for that. */
  private once(name: string, work: () => Promise<void>): Promise<void> {
    const running = this.underWay.get(name)
    if (running) return running
    const task = work().finally(() => this.underWay.get(name) === task && this.underWay.delete(name))
    this.underWay.set(name, task)
    return task
  }
}

export const isLibraryOff = (failure: unknown): boolean =>
  failure instanceof BackendApiError && failure.code === 'personal_library_disabled'
