import { signal } from '@preact/signals'
import type { PersonalLibraryBookDetail } from '../../api/own-books/library-book'
import type { PersonalLibraryUnit } from '../../api/own-books/library-unit'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { isGuest } from '../../core/present-account'
import { find } from '../../core/registry'
import { SignalMap } from '../../core/signal-map'
import { BackendApiError } from '../../net/backend-api-error'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { asFailure, type Failure } from '../../platform/failure'
import { type Lock, LockFailure } from '../../platform/locks'
import { isLibraryOff, type LibraryCatalogue } from './library-catalogue'
import type { LibraryPictures } from './library-pictures'
import type { LibraryPlaces } from './library-places'
import type { LibraryUnits } from './library-units'
import type { PersonalLibraryCache } from './personal-library-cache'

/** How much of a book can be read without a network. */
export interface PersonalLibraryCacheStatus {
  readonly cachedUnitIds: ReadonlySet<string>
  readonly totalUnits: number
  /** It is being fetched now. */
  readonly caching: boolean
  readonly complete: boolean
}

/** Between two units, so that the reader's own requests get through, in milliseconds. */
const pause = 250
const firstBackoff = 5000
const longestBackoff = 60_000

/** What follows on a failure: the next unit, the next book, or nothing for now. */
type Next = 'unit' | 'book' | 'nothing'

/**
 * Fetches the reader's own books onto the device, unit by unit and beginning where the reader stands. Only while the app is in
 * front, and in one tab at a time.
 */
export class LibraryOffline {
  private readonly api = find(readerLibraryApi)
  private readonly cachedUnitIds = new SignalMap<string, ReadonlySet<string>>()
  private readonly cachingBookId = signal<string | null>(null)
  /** The first is worked on. */
  private queue: readonly string[] = []
  private running: Promise<void> | null = null
  private isInFront = true
  private failures = 0
  private restsUntil = 0
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly catalogue: LibraryCatalogue,
    private readonly places: LibraryPlaces,
    private readonly units: LibraryUnits,
    private readonly cache: PersonalLibraryCache,
    private readonly pictures: LibraryPictures,
    private readonly oneTabAtATime: Lock,
  ) {
    catalogue.onForget(this.forget)
    const inFront = (isInFront: boolean) => () => {
      this.isInFront = isInFront
      this.schedule()
    }
    listenToLifecycle({ paused: inFront(false), resumed: inFront(true) })
  }

  /** Followed like a signal. Null for a book that is not the reader's own. */
  cacheStatusOf = (bookId: string): PersonalLibraryCacheStatus | null => {
    if (!this.catalogue.books.value.get(bookId)?.isOwner) return null
    const cachedUnitIds = this.cachedUnitIds.get(bookId) ?? new Set()
    const totalUnits = this.units.detailOf(bookId)?.units.length ?? 0
    return {
      cachedUnitIds,
      totalUnits,
      caching: this.cachingBookId.value === bookId,
      complete: totalUnits > 0 && cachedUnitIds.size >= totalUnits,
    }
  }

  /** Looks again which units of a book are on the device. */
  refreshCacheStatus = async (bookId: string): Promise<void> => {
    const detail = this.units.detailOf(bookId)
    if (!detail?.book.isOwner) return
    const isCurrent = this.catalogue.guard(bookId)
    const ids = await this.cache.cachedSourceUnitIds(bookId, unitIdsOf(detail))
    if (isCurrent()) this.cachedUnitIds.set(bookId, ids)
  }

  /** Fetches this book before the others. */
  prioritizeBook = (bookId: string): void => {
    const isShared = this.catalogue.books.peek().get(bookId)?.isOwner === false
    if (bookId === '' || isShared || this.catalogue.isLost(bookId)) return
    this.queue = [bookId, ...this.queue.filter((other) => other !== bookId)]
    this.schedule()
  }

  /** The reader wants it now, also right after a failure. */
  cacheWholeBook = (bookId: string): void => {
    this.forgetFailures()
    this.prioritizeBook(bookId)
  }

  private schedule = (): void => {
    clearTimeout(this.timer)
    if (!this.isInFront || isGuest() || this.queue.length === 0 || this.running) return
    const rest = this.restsUntil - Date.now()
    if (rest > 0) this.timer = setTimeout(this.schedule, rest)
    else void this.run()
  }

  private async run(): Promise<void> {
    const isCurrent = this.catalogue.guard()
    const isWanted = () => isCurrent() && this.isInFront && Date.now() >= this.restsUntil
    const task = this.inOneTab(async () => {
      for (let bookId = this.queue[0]; bookId !== undefined && isWanted(); bookId = this.queue[0]) {
        this.cachingBookId.value = bookId
        if ((await this.fetchBook(bookId, isWanted)) === 'nothing') break
      }
    })
    this.running = task
    await task
    if (this.running !== task) return
    this.running = null
    this.cachingBookId.value = null
    if (this.restsUntil > Date.now()) this.schedule()
  }

  /** The book leaves the queue unless another one was put before it, or it is to be tried again later. */
  private async fetchBook(bookId: string, isWanted: () => boolean): Promise<Next> {
    const isSameBook = this.catalogue.guard(bookId)
    const isNext = () => isWanted() && isSameBook() && this.queue[0] === bookId
    let next: Next = 'book'
    try {
      const detail = await this.units.currentBookDetail(bookId)
      if (!isNext()) return 'book'
      for (const unitId of detail.book.isOwner ? await this.missingUnits(detail) : []) {
        if (!isNext()) return 'book'
        next = await this.fetchUnit(bookId, unitId)
        if (next !== 'unit') break
        await new Promise((resolve) => setTimeout(resolve, pause))
      }
    } catch (thrown) {
      next = this.after(bookId, asFailure(thrown))
    }
    if (next !== 'nothing') this.queue = this.queue.filter((other) => other !== bookId)
    return next
  }

  /** From the reader's place to the end, then what lies before. */
  private async missingUnits(detail: PersonalLibraryBookDetail): Promise<readonly string[]> {
    const unitIds = unitIdsOf(detail)
    const cached = await this.cache.cachedSourceUnitIds(detail.book.bookId, unitIds)
    const start = Math.max(0, unitIds.indexOf(this.places.readingStateOf(detail.book)?.unitId ?? ''))
    return [...unitIds.slice(start), ...unitIds.slice(0, start)].filter((unitId) => !cached.has(unitId))
  }

  private async fetchUnit(bookId: string, unitId: string): Promise<Next> {
    const isCurrent = this.catalogue.guard(bookId)
    try {
      const { data, storable } = await this.api.unit(bookId, unitId, 'source')
      if (isCurrent() && storable) await this.bringPictures(bookId, data)
      if (isCurrent()) await this.units.storeUnit({ bookId, unitId, view: 'source', locale: null }, data, storable)
      if (!storable) return 'book'
      this.forgetFailures()
      return 'unit'
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isCurrent()) return 'book'
      return this.after(bookId, failure, 'unit')
    }
  }

  /** A picture that the server won't give is left out. */
  private async bringPictures(bookId: string, { unitId, illustrations }: PersonalLibraryUnit): Promise<void> {
    for (const sha256 of illustrations.keys()) {
      try {
        await this.pictures.keepIllustration(bookId, unitId, sha256)
      } catch (thrown) {
        const failure = asFailure(thrown)
        if (!(failure instanceof BackendApiError) || mayPass(failure)) throw failure
      }
    }
  }

  /** `skip` is what follows on a refusal that says nothing of the rest. */
  private after(bookId: string, failure: Failure, skip: Next = 'book'): Next {
    if (this.catalogue.absorbAccessError(bookId, failure)) return isLibraryOff(failure) ? 'nothing' : 'book'
    if (!(failure instanceof BackendApiError)) return 'book'
    if (failure.isSessionExpired || failure.code === 'unauthorized') return 'nothing'
    if (failure.code === 'personal_library_unit_not_found') this.units.forgetDetail(bookId)
    if (!mayPass(failure)) return isOfOneUnit(failure) ? skip : 'book'
    this.restsUntil = Date.now() + Math.min(firstBackoff * 2 ** this.failures++, longestBackoff)
    return 'nothing'
  }

  private forgetFailures(): void {
    this.failures = 0
    this.restsUntil = 0
  }

  private forget = (bookId: string | null): void => {
    if (bookId !== null) {
      this.cachedUnitIds.delete(bookId)
      this.queue = this.queue.filter((other) => other !== bookId)
      return
    }
    this.cachedUnitIds.clear()
    this.queue = []
    this.running = null
    this.cachingBookId.value = null
    this.forgetFailures()
    clearTimeout(this.timer)
  }

  private async inOneTab(work: () => Promise<void>): Promise<void> {
    try {
      await this.oneTabAtATime(work)
    } catch (thrown) {
      if (!(thrown instanceof LockFailure)) throw thrown
      // Another tab is at it, with books of its own.
      this.restsUntil = Date.now() + longestBackoff
    }
  }
}

const unitIdsOf = ({ units }: PersonalLibraryBookDetail) => units.map(({ unitId }) => unitId)

/** The server may take it later. */
const mayPass = ({ isRateLimited, httpStatus, code }: BackendApiError) =>
  isRateLimited || code === 'network_error' || httpStatus === 0 || (httpStatus ?? 0) >= 500

/** A refusal that says nothing of the other units. */
const isOfOneUnit = ({ httpStatus }: BackendApiError) =>
  httpStatus === null || (httpStatus >= 400 && httpStatus < 500 && ![401, 403, 404].includes(httpStatus))
