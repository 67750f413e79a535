import { PersonalLibraryBookDetail, type PersonalLibraryViewMode } from '../../api/own-books/library-book'
import type { PersonalLibraryUnit } from '../../api/own-books/library-unit'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { find } from '../../core/registry'
import { SignalMap } from '../../core/signal-map'
import type { LibraryCatalogue } from './library-catalogue'
import type { LibraryPlaces } from './library-places'
import type { PersonalLibraryCache, PersonalLibraryUnitKey } from './personal-library-cache'

const unitsInMemory = 20

interface UnitOptions {
  readonly view?: PersonalLibraryViewMode
  /** Of the translation. */
  readonly locale?: string | null
}

interface UnitLoad extends UnitOptions {
  /** Asks the server also for what is kept. */
  readonly fresh?: boolean
}

/** What stands in the books: their directories and texts, from memory, from the device or from the server. */
export class LibraryUnits {
  private readonly api = find(readerLibraryApi)
  private readonly details = new SignalMap<string, PersonalLibraryBookDetail>()
  /** The least recently used first. */
  private readonly memory = new Map<string, PersonalLibraryUnit>()

  constructor(
    private readonly catalogue: LibraryCatalogue,
    private readonly places: LibraryPlaces,
    private readonly cache: PersonalLibraryCache,
    /** Called when the device has got or lost a unit of a book. */
    private readonly onStored: (bookId: string) => void,
  ) {
    catalogue.onForget((bookId) => {
      if (bookId === null) {
        this.details.clear()
        this.memory.clear()
        return
      }
      this.details.delete(bookId)
      for (const key of this.memory.keys()) if (key.startsWith(`${bookId}|`)) this.memory.delete(key)
    })
  }

  /** The unit if it is in memory, for who wants to show it in this very frame. */
  cachedUnit(bookId: string, unitId: string, options: UnitOptions = {}): PersonalLibraryUnit | null {
    const key = keyOf(bookId, unitId, options)
    const unit = this.memory.get(memoryKey(key)) ?? null
    if (unit) this.remember(key, unit)
    return unit
  }

  /** The unit if this device has it. Asks no server. */
  async keptUnit(bookId: string, unitId: string, options: UnitOptions = {}): Promise<PersonalLibraryUnit | null> {
    const remembered = this.cachedUnit(bookId, unitId, options)
    if (remembered || !this.mayBeOwned(bookId)) return remembered
    const key = keyOf(bookId, unitId, options)
    const isCurrent = this.catalogue.guard(bookId)
    const stored = await this.cache.readUnit(key)
    if (stored && isCurrent()) this.remember(key, stored)
    return stored
  }

  /** Fails as the server's answer does. */
  async loadUnit(bookId: string, unitId: string, { fresh, ...options }: UnitLoad = {}): Promise<PersonalLibraryUnit> {
    const isCurrent = this.catalogue.guard(bookId)
    const kept = fresh ? null : await this.keptUnit(bookId, unitId, options)
    if (kept) return kept
    const key = keyOf(bookId, unitId, options)
    const { data, storable } = await this.api.unit(bookId, unitId, key.view, key.locale)
    if (isCurrent()) {
      this.remember(key, data)
      void this.storeUnit(key, data, storable)
    }
    return data
  }

  /** Keeps a unit on the device where that is allowed: of the reader's own books, and no translation that is under way. */
  async storeUnit(key: PersonalLibraryUnitKey, unit: PersonalLibraryUnit, storable: boolean): Promise<void> {
    if (!isWhole(key, unit)) return
    const isKept = storable && this.catalogue.books.peek().get(key.bookId)?.isOwner
    await (isKept ? this.cache.writeUnit(key, unit) : this.cache.removeUnit(key))
    if (key.view === 'source') this.onStored(key.bookId)
  }

  /** The directory that the device has, if any. Asks no server. */
  async cachedBookDetail(bookId: string): Promise<PersonalLibraryBookDetail | null> {
    const isCurrent = this.catalogue.guard(bookId)
    await this.catalogue.restore()
    if (!isCurrent()) return null
    const detail = this.details.peek(bookId) ?? (this.mayBeOwned(bookId) ? await this.cache.readDetail(bookId) : null)
    if (!detail || !isCurrent()) return null
    this.details.set(bookId, detail)
    this.onStored(bookId)
    return this.upToDate(detail)
  }

  /** The directory as it must be for this state of the book: the server is asked only when it has changed. */
  async currentBookDetail(bookId: string): Promise<PersonalLibraryBookDetail> {
    const isCurrent = this.catalogue.guard(bookId)
    const kept = this.details.peek(bookId) ?? (this.mayBeOwned(bookId) ? await this.cache.readDetail(bookId) : null)
    const { syncVersion = 0 } = this.catalogue.books.peek().get(bookId) ?? {}
    if (!kept || kept.book.syncVersion < syncVersion) return this.fetchBookDetail(bookId)
    if (isCurrent()) this.details.set(bookId, kept)
    return kept
  }

  /** Asks the server. */
  async fetchBookDetail(bookId: string): Promise<PersonalLibraryBookDetail> {
    const isCurrent = this.catalogue.guard(bookId)
    const { data, storable } = await this.api.book(bookId)
    if (isCurrent()) this.cacheBookDetail(data, storable)
    return this.upToDate(data)
  }

  /** Takes over what the server has said of a book, which belongs to the reader's from then on. */
  cacheBookDetail(detail: PersonalLibraryBookDetail, persist = this.catalogue.mayPersist): void {
    const { bookId, isOwner } = detail.book
    if (bookId === '') return
    this.catalogue.upsert(detail.book)
    this.details.set(bookId, detail)
    if (persist && isOwner) this.cache.writeDetail(detail)
    else this.cache.removeBook(bookId)
    this.onStored(bookId)
  }

  /** What is in memory; followed like a signal. */
  detailOf = (bookId: string): PersonalLibraryBookDetail | null => {
    const detail = this.details.get(bookId)
    return detail ? this.upToDate(detail) : null
  }

  forgetDetail = (bookId: string): void => this.details.delete(bookId)

  /** The catalogue hears of a new title or place before the directory is asked for again. */
  private upToDate(detail: PersonalLibraryBookDetail): PersonalLibraryBookDetail {
    const book = this.places.withLocalReading(this.catalogue.books.value.get(detail.book.bookId) ?? detail.book)
    return book === detail.book ? detail : PersonalLibraryBookDetail.with(detail, { book })
  }

  private mayBeOwned = (bookId: string): boolean => this.catalogue.books.peek().get(bookId)?.isOwner !== false

  private remember(key: PersonalLibraryUnitKey, unit: PersonalLibraryUnit): void {
    if (!isWhole(key, unit)) return
    this.memory.delete(memoryKey(key))
    this.memory.set(memoryKey(key), unit)
    const [oldest] = this.memory.keys()
    if (this.memory.size > unitsInMemory && oldest !== undefined) this.memory.delete(oldest)
  }
}

const keyOf = (
  bookId: string,
  unitId: string,
  { view = 'source', locale = null }: UnitOptions,
): PersonalLibraryUnitKey => ({ bookId, unitId, view, locale: view === 'translated' ? locale : null })

/** A translation that is still under way is asked for again each time. */
const isWhole = ({ view }: PersonalLibraryUnitKey, { translationStatus }: PersonalLibraryUnit): boolean =>
  view === 'source' || translationStatus === 'ready'

const memoryKey = ({ bookId, unitId, view, locale }: PersonalLibraryUnitKey) =>
  `${bookId}|${unitId}|${view}|${locale ?? ''}`
