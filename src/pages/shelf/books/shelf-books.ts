import { computed, signal } from '@preact/signals'
import { readerReadingHistoryApi } from '../../../api/reader/reader-reading-history-api'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import type { Latest } from '../../../core/latest'
import { find } from '../../../core/registry'

export const shelfBookFilters = ['all', 'hasUpdate'] as const
export type ShelfBookFilter = (typeof shelfBookFilters)[number]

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
  /** When something was added that the reader hasn't seen; null when there is nothing new. */
  readonly updatedAt: number | null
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
  recentUpdate: (a, b) => greaterFirst(a.updatedAt, b.updatedAt),
  progress: (a, b) => greaterFirst(a.progress, b.progress),
  title: (a, b) => {
    const [first, second] = [a.title.toLowerCase(), b.title.toLowerCase()]
    return Number(first > second) - Number(first < second)
  },
}

export const sortShelfBooks = (entries: readonly ShelfBookEntry[], sort: ShelfBookSort): readonly ShelfBookEntry[] =>
  entries.toSorted(comparators[sort])

/** The reader's books: which there are, what is new in them, and in which order they stand. */
export class ShelfBooks {
  private readonly session = find(bookshelfSession)
  private readonly historyApi = find(readerReadingHistoryApi)
  private readonly lastReadTimes = signal<Times>(new Map())
  readonly filter = signal<ShelfBookFilter>('all')
  readonly sort = signal<ShelfBookSort>('recentRead')

  constructor(
    private readonly history: Latest,
    /** When the works were last added to. */
    private readonly updateTimes: () => Times,
  ) {}

  readonly entries = computed(() => {
    const [readTimes, updateTimes] = [this.lastReadTimes.value, this.updateTimes()]
    return this.session.works.value
      .filter(({ workId }) => this.session.isInBookshelf(workId, true))
      .map(({ workId, title, author, coverUrl, readingProgress: progress }): ShelfBookEntry => {
        const lastReadAt = readTimes.get(workId) ?? null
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
        }
      })
  })

  readonly visible = computed(() => {
    const entries = this.entries.value
    const kept = this.filter.value === 'all' ? entries : entries.filter(({ updatedAt }) => updatedAt !== null)
    return sortShelfBooks(kept, this.sort.value)
  })

  /** The shelf couldn't be had, or what stands there may be old. */
  readonly hasFailed = computed(() => this.session.hasLoaded.value && this.session.failure.value !== null)
  /** Nothing to show yet, but soon: also while the reader tries again. */
  readonly isLoading = computed(() => {
    const isAwaited = !this.session.hasLoaded.value || (this.hasFailed.value && this.session.isLoading.value)
    return isAwaited && this.entries.value.length === 0
  })
  /** None while nobody knows. */
  readonly count = computed(() => {
    const { length } = this.entries.value
    return this.isLoading.value || (length === 0 && this.hasFailed.value) ? null : length
  })

  load = async (): Promise<void> => {
    await Promise.all([
      this.session.refresh(),
      this.history.show(this.historyApi.list(200), (items) => {
        const times = new Map<string, number>()
        for (const { workId, updatedAt } of items) {
          if (updatedAt) times.set(workId, Math.max(updatedAt.getTime(), times.get(workId) ?? 0))
        }
        this.lastReadTimes.value = times
      }),
    ])
  }
}
