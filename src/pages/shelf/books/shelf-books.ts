import { computed, signal } from '@preact/signals'
import type { PersonalLibraryBook } from '../../../api/own-books/library-book'
import { readerReadingHistoryApi } from '../../../api/reader/reader-reading-history-api'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import type { Latest } from '../../../core/latest'
import { find } from '../../../core/registry'
import { localStorageService } from '../../../core/storage/local-storage-service'
import { ReaderLastPlaces } from '../../../reader/session/last-places'

const filtersOfWorks = ['all', 'hasUpdate'] as const
const filtersOfAll = [...filtersOfWorks, 'subscribed', 'imported'] as const
export type ShelfBookFilter = (typeof filtersOfAll)[number]

export const shelfBookSorts = ['recentRead', 'recentUpdate', 'progress', 'title'] as const
export type ShelfBookSort = (typeof shelfBookSorts)[number]

/** Newest times by work id, in milliseconds. */
export type Times = ReadonlyMap<string, number>

export interface ShelfBookEntry {
  /** Tells books of all sources apart. */
  readonly key: string
  readonly id: string
  readonly title: string
  readonly author: string
  readonly coverUrl: string | null
  readonly progress: number | null
  readonly lastReadAt: number | null
  /** When something new came; in works only what the reader hasn't seen. */
  readonly updatedAt: number | null
  readonly hasUpdate: boolean
  /** Null for a work that the reader has saved. */
  readonly own: PersonalLibraryBook | null
}

/** What somebody else shares stays until they take it back. */
export const canRemove = ({ own }: ShelfBookEntry): boolean => own === null || own.isOwner

const isShown: Readonly<Record<ShelfBookFilter, (entry: ShelfBookEntry) => boolean>> = {
  all: () => true,
  hasUpdate: ({ hasUpdate }) => hasUpdate,
  subscribed: ({ own }) => own === null,
  imported: ({ own }) => own !== null,
}

const isStarted = ({ lastReadAt, progress }: ShelfBookEntry) => lastReadAt !== null || (progress ?? 0) > 0

const greaterFirst = (a: number | null, b: number | null): number =>
  a === null || b === null ? Number(a === null) - Number(b === null) : b - a

const comparators: Readonly<Record<ShelfBookSort, (a: ShelfBookEntry, b: ShelfBookEntry) => number>> = {
  recentRead: (a, b) =>
    Number(isStarted(b)) - Number(isStarted(a)) ||
    (isStarted(a)
      ? greaterFirst(a.lastReadAt, b.lastReadAt) || greaterFirst(a.progress, b.progress)
      : greaterFirst(a.updatedAt, b.updatedAt)),
  recentUpdate: (a, b) => Number(b.hasUpdate) - Number(a.hasUpdate) || greaterFirst(a.updatedAt, b.updatedAt),
  progress: (a, b) => greaterFirst(a.progress, b.progress),
  title: (a, b) => {
    const [first, second] = [a.title.toLowerCase(), b.title.toLowerCase()]
    return Number(first > second) - Number(first < second)
  },
}

export const sortShelfBooks = (entries: readonly ShelfBookEntry[], sort: ShelfBookSort): readonly ShelfBookEntry[] =>
  entries.toSorted(comparators[sort])

/** The reader's books, saved works and their own: which there are, what is new in them, and in which order they stand. */
export class ShelfBooks {
  private readonly session = find(bookshelfSession)
  private readonly library = find(personalLibrarySession)
  private readonly historyApi = find(readerReadingHistoryApi)
  private readonly storage = find(localStorageService)
  /** Null until the device or the server has said it. */
  private readonly history = signal<Times | null>(null)
  private readonly hasAskedLibrary = signal(false)
  private readonly chosenFilter = signal<ShelfBookFilter>('all')
  readonly sort = signal<ShelfBookSort>('recentRead')
  /** Where the reader has found each book, by its key. Null while all stand as they are sorted. */
  private readonly heldPlaces = signal<ReadonlyMap<string, number> | null>(null)

  constructor(
    private readonly historyLoads: Latest,
    /** When the works were last added to. */
    private readonly updateTimes: () => Times,
  ) {}

  /** Whether the reader may bring books of their own. */
  get canImport() {
    return this.library.catalogue.isEnabled
  }

  /** Also for who may bring no more books, but has some. */
  readonly hasLibrary = computed(
    () => this.library.catalogue.isEnabled.value || this.library.catalogue.books.value.size > 0,
  )
  readonly filters = computed(() => (this.hasLibrary.value ? filtersOfAll : filtersOfWorks))
  readonly filter = computed(() => {
    const chosen = this.chosenFilter.value
    return this.filters.value.some((filter) => filter === chosen) ? chosen : 'all'
  })

  choose = (filter: ShelfBookFilter): void => {
    this.chosenFilter.value = filter
  }

  sortBy = (sort: ShelfBookSort): void => {
    this.heldPlaces.value = null
    this.sort.value = sort
  }

  readonly entries = computed(() => [...this.works(), ...this.library.books.value.map(ownEntry)])

  private works(): readonly ShelfBookEntry[] {
    const [readTimes, updateTimes] = [this.history.value, this.updateTimes()]
    return this.session.works.value
      .filter(({ workId }) => this.session.isInBookshelf(workId, true))
      .map(({ workId, title, author, coverUrl, readingProgress: progress }): ShelfBookEntry => {
        const lastReadAt = readTimes?.get(workId) ?? null
        const updatedAt = updateTimes.get(workId) ?? null
        // In a work read to its end only chapters that came after the last reading are new.
        const isSeen = (progress ?? 0) >= 1 && !(lastReadAt !== null && updatedAt !== null && lastReadAt < updatedAt)
        return {
          key: `work:${workId}`,
          id: workId,
          title,
          author,
          coverUrl,
          progress,
          lastReadAt,
          updatedAt: isSeen ? null : updatedAt,
          hasUpdate: updatedAt !== null && !isSeen,
          own: null,
        }
      })
  }

  readonly visible = computed(() => {
    const sorted = sortShelfBooks(this.entries.value.filter(isShown[this.filter.value]), this.sort.value)
    const places = this.heldPlaces.value
    if (!places) return sorted
    const placeOf = ({ key }: ShelfBookEntry) => places.get(key) ?? places.size
    return sorted.toSorted((a, b) => placeOf(a) - placeOf(b))
  })

  /**
   * After the first `moment` no book moves any more, and what comes late stands last: until the reader sorts them, pulls or
   * comes back. On a new device they have yet to find their places.
   */
  holdAfter = async (moment: Promise<unknown>): Promise<void> => {
    if (!this.history.peek()) return
    const isNewest = this.historyLoads.guard()
    await moment
    if (!isNewest()) return
    const sorted = sortShelfBooks(this.entries.peek(), this.sort.peek())
    this.heldPlaces.value = new Map(sorted.map(({ key }, place) => [key, place]))
  }

  /** Whether the device has kept all books and their order. */
  areKept = async (): Promise<boolean> => {
    const { catalogue } = this.library
    await catalogue.restore()
    // A new device hasn't heard yet whether there are books of the reader's own.
    if (!catalogue.capabilities.peek()) await catalogue.loadCapabilities()
    return this.session.hasLoaded.peek() && this.history.peek() !== null && catalogue.isWhole
  }

  /** Files that are becoming books. */
  readonly imports = computed(() => (this.filter.value === 'subscribed' ? [] : this.library.imports.imports.value))

  readonly upload = computed(() => (this.filter.value === 'subscribed' ? null : this.library.imports.upload.value))

  private readonly haveWorksFailed = computed(() => this.session.hasLoaded.value && this.session.failure.value !== null)
  private readonly hasLibraryFailed = computed(() => {
    const { loadError, refreshError } = this.library.catalogue
    return this.hasLibrary.value && (loadError.value ?? refreshError.value) !== null
  })
  /** What is to be seen couldn't be had, or may be old. */
  readonly hasFailed = computed(() => {
    const filter = this.filter.value
    return (filter !== 'imported' && this.haveWorksFailed.value) || (isMixed(filter) && this.hasLibraryFailed.value)
  })
  /** Nothing to show yet, but soon: also while the reader tries again. */
  readonly isLoading = computed(() => {
    const isAwaited = !this.session.hasLoaded.value || (this.haveWorksFailed.value && this.session.isLoading.value)
    return (isAwaited || !this.hasAskedLibrary.value) && this.entries.value.length === 0
  })
  /** None while nobody knows: a part of the books would look like all of them. */
  readonly count = computed(() => {
    const { books, loadError } = this.library.catalogue
    const areWorksKnown = this.session.works.value.length > 0 || !this.haveWorksFailed.value
    const areOwnKnown = books.value.size > 0 || loadError.value === null
    const hasAsked = this.session.hasLoaded.value && this.hasAskedLibrary.value
    return hasAsked && areWorksKnown && areOwnKnown ? this.entries.value.length : null
  })

  load = async (): Promise<void> => {
    await Promise.all([
      this.session.refresh(),
      this.loadLibrary(),
      this.historyLoads.show(this.historyApi.list(200), (items) => {
        // What was read here since the server was asked stands first at once.
        const times = ReaderLastPlaces.recentTimes(this.storage)
        for (const { workId, updatedAt } of items) {
          if (updatedAt) times.set(workId, Math.max(updatedAt.getTime(), times.get(workId) ?? 0))
        }
        this.history.value = times
      }),
    ])
  }

  /** The reader's own books alone. `isWanted` when the reader has asked for them, who then hears of a failure. */
  loadLibrary = async (isWanted = true): Promise<void> => {
    this.heldPlaces.value = null
    const { catalogue, imports, places } = this.library
    await catalogue.loadCapabilities()
    if (catalogue.isEnabled.peek()) {
      void places.pushReadingStates()
      await Promise.all([catalogue.sync(isWanted), imports.loadImports()])
    }
    this.hasAskedLibrary.value = true
  }
}

const isMixed = (filter: ShelfBookFilter) => filter === 'all' || filter === 'imported'

const ownEntry = (own: PersonalLibraryBook): ShelfBookEntry => ({
  key: `personal:${own.bookId}`,
  id: own.bookId,
  title: own.title,
  author: own.authorName,
  coverUrl: null,
  progress: own.readingState?.progressRatio ?? null,
  lastReadAt: own.readingState?.clientUpdatedAt?.getTime() ?? null,
  updatedAt: own.updatedAt?.getTime() ?? null,
  hasUpdate: false,
  own,
})
