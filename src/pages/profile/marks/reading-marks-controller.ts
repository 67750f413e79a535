import { computed, signal } from '@preact/signals'
import { ReaderAnnotationScope } from '../../../api/reader/annotation-scope'
import { type ReaderReadingHistoryItem, readerReadingHistoryApi } from '../../../api/reader/reader-reading-history-api'
import { readerBookmarkSession } from '../../../common/marks/reader-bookmark-session'
import { readerHighlightSession } from '../../../common/marks/reader-highlight-session'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { coversOf } from '../../../common/works/work-covers'
import { compareNewestFirst } from '../../../core/newest-first'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { VarnelReadingMarksBookPageText } from '../../../text/groups/profile/reading-marks-book-text'
import { textNow } from '../../../text/use-text'
import { gatherMarks } from './gather-marks'
import {
  byPosition,
  groupMarks,
  matchesFilter,
  type ReadingMark,
  type ReadingMarkFilter,
  readingMarkFilters,
  titleOf,
} from './reading-mark'

export interface MarkedBook {
  readonly key: string
  readonly title: string
  /** In reading order; those that are wanted now. */
  readonly marks: readonly ReadingMark[]
  readonly lastReadAt: Date | null
  readonly coverUrl: string | null
  readonly progress: number | null
}

/** All highlights, notes and bookmarks: the latest first, or book by book. */
export class ReadingMarksController extends PageController {
  private readonly loads = this.latest()
  private readonly historyLoads = this.latest()
  private readonly marks = signal<readonly ReadingMark[] | null>(null)
  private readonly history = signal<ReadonlyMap<string, ReaderReadingHistoryItem>>(new Map())
  private readonly covers = signal<ReadonlyMap<string, string>>(new Map())
  private readonly openBooks = signal<ReadonlySet<string>>(new Set())
  readonly view = signal<'recent' | 'byBook'>('recent')
  readonly filter = signal<ReadingMarkFilter>('all')
  readonly search = signal('')

  constructor() {
    super()
    void this.load()
    // How far the reader has come in their own books.
    void find(personalLibrarySession).catalogue.restore()
    // A mark may have been changed where it stands in its book.
    this.watch(
      () => find(readerHighlightSession).revision.value + find(readerBookmarkSession).revision.value,
      () => void this.load(),
    )
  }

  readonly isLoading = computed(() => this.marks.value === null && this.failure.value === null)
  readonly failure = computed(() => (this.marks.value || this.loads.busy.value ? null : this.loads.failure.value))
  readonly isEmpty = computed(() => this.marks.value?.length === 0)

  load = async (): Promise<void> => {
    const history = find(readerReadingHistoryApi).list()
    void this.historyLoads.show(history, (items) => {
      this.history.value = latestByWork(items)
    })
    await this.loads.run(
      (isWanted) => gatherMarks({ isWanted }),
      (marks) => {
        this.marks.value = marks
        void this.findCovers(marks)
      },
    )
  }

  /** False when it failed while there is something to show. */
  refresh = async (): Promise<boolean> => {
    await this.load()
    return this.loads.failure.peek() === null || !this.marks.peek()
  }

  /** By kind, how many hold the searched words. */
  readonly counts = computed(() =>
    Object.fromEntries(
      readingMarkFilters.map((filter) => [
        filter,
        this.found.value.filter((mark) => matchesFilter(mark, filter)).length,
      ]),
    ),
  )

  readonly recent = computed(() =>
    this.wanted.value.toSorted(
      (a, b) => compareNewestFirst(a.addedAt, b.addedAt) || compare(a.bookKey, b.bookKey) || compare(a.id, b.id),
    ),
  )

  readonly books = computed((): readonly MarkedBook[] => {
    return groupMarks(this.wanted.value, ({ bookKey }) => bookKey)
      .map((marks) => this.bookOf(marks))
      .sort((a, b) => compareNewestFirst(a.lastReadAt, b.lastReadAt) || compare(a.key, b.key))
  })

  isOpen = (book: MarkedBook): boolean => this.openBooks.value.has(book.key)

  toggleBook = ({ key }: MarkedBook): void => {
    const open = new Set(this.openBooks.peek())
    if (!open.delete(key)) open.add(key)
    this.openBooks.value = open
  }

  private readonly found = computed(() => {
    const query = this.search.value.trim().toLowerCase()
    const marks = (this.marks.value ?? []).filter(({ bookKey }) => bookKey !== '')
    if (query === '') return marks
    const text = textNow(VarnelReadingMarksBookPageText)
    return marks.filter(({ workTitle, chapterTitle, chapterNo, quote, note }) =>
      [workTitle, chapterTitle, chapterNo > 0 ? text.chapter({ chapter: chapterNo }) : '', quote, note].some((words) =>
        words.toLowerCase().includes(query),
      ),
    )
  })

  private readonly wanted = computed(() => this.found.value.filter((mark) => matchesFilter(mark, this.filter.value)))

  private bookOf(marks: readonly [ReadingMark, ...ReadingMark[]]): MarkedBook {
    const [{ bookKey: key, isPersonal }] = marks
    const read = this.history.value.get(key)
    const own = isPersonal
      ? find(personalLibrarySession).books.value.find(({ bookId }) => key === ReaderAnnotationScope.personalKey(bookId))
      : undefined
    return {
      key,
      title: titleOf(marks),
      marks: marks.toSorted(byPosition),
      lastReadAt: read?.updatedAt ?? own?.readingState?.clientUpdatedAt ?? null,
      coverUrl: this.covers.value.get(key) ?? null,
      progress: read?.progressRatio ?? own?.readingState?.progressRatio ?? null,
    }
  }

  private async findCovers(marks: readonly ReadingMark[]): Promise<void> {
    const works = marks.filter(({ isPersonal }) => !isPersonal).map(({ bookKey }) => bookKey)
    this.covers.value = await coversOf([...new Set(works)], { fetchMissing: false })
  }
}

/** Works may come twice. */
function latestByWork(items: readonly ReaderReadingHistoryItem[]): ReadonlyMap<string, ReaderReadingHistoryItem> {
  const oldestFirst = items.toSorted((a, b) => compareNewestFirst(b.updatedAt, a.updatedAt))
  return new Map(oldestFirst.map((item) => [item.workId, item]))
}

const compare = (a: string, b: string) => Number(a > b) - Number(a < b)
