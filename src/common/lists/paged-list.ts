import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { type Latest, type Read, readAs } from '../../core/latest'
import type { Page } from '../../core/model'
import { isGuest } from '../../core/present-account'
import { Failure } from '../../platform/failure'
import { within } from '../../platform/within'

type Items<T> = readonly T[]
type Edit<T> = (items: Items<T>) => Items<T>
type Key = string | number

/**
 * What stands below the last item: more to come, on its way, not to be had, or nothing. `paused` is more for who asks: the
 * last pages have brought nothing new, and nobody knows how many such pages follow.
 */
export type ListEnd = 'more' | 'loading' | 'failed' | 'paused' | 'end'

/** So many pages in a row that bring nothing are followed unasked. */
const mostEmptyPages = 3

/** How long the first items wait for what stands above them, and would push them down, in milliseconds. */
const patience = 1000

interface PagedListOptions<T> {
  /** The first load waits for `load`, such as that of a section nobody has opened yet. */
  readonly startsLater?: boolean
  /** What stands is left to the next account as well. */
  readonly isForEverybody?: boolean
  /** A refresh reads as far as the reader has come, for a list that is asked for again under their eyes. */
  readonly keepsLength?: boolean
  /** Of a list that is narrowed on the device: pages without any of these count as bringing nothing. */
  readonly isWanted?: (item: T) => boolean
  /** Loads what stands around the list, whenever its first page is loaded. */
  readonly alongside?: () => Promise<unknown>
}

/** For a list that the server may send whole, less what isn't wanted of it. */
export const onePage = <T>(read: Read<Items<T> | Page<T>>, isWanted: (item: T) => boolean = () => true) =>
  readAs(read, (answer): Page<T> => {
    const { items, nextCursor } = 'items' in answer ? answer : { items: answer, nextCursor: null }
    return { items: items.filter(isWanted), nextCursor }
  })

/** The same for what only readers with an account have: for a guest it is empty, and nobody is asked. */
export const onePageOfOwn = <T>(read: Read<Items<T>>): Read<Page<T>> =>
  isGuest() ? { kept: () => null, ask: async () => ({ items: [], nextCursor: null }) } : onePage(read)

/**
 * A list that comes in pages: shows first what the device has kept, loads itself, and takes care of what goes wrong with
 * such lists: items and cursors that come twice, next pages that arrive after a refresh, an account that changes.
 *
 *     this.list = new PagedList(this.latest(), (cursor) => this.api.followers(userId, cursor), (user) => user.userId)
 */
export class PagedList<T, Facts = unknown> {
  private readonly shown = signal<Items<T>>([])
  private readonly loaded = signal(false)
  private readonly below = signal<ListEnd>('end')
  private readonly firstPage = signal<Facts | null>(null)
  private cursor: string | null = null
  private readonly usedCursors = new Set<string>()
  private emptyPages = 0
  /** What was changed here while an answer was on its way that cannot know of it yet. */
  private edits: Edit<T>[] = []
  private loadsUnderWay = 0

  constructor(
    private readonly loads: Latest,
    private readonly fetchPage: (cursor?: string) => Read<Page<T> & Facts>,
    private readonly keyOf: (item: T) => Key,
    private readonly options: PagedListOptions<T> = {},
  ) {
    const { startsLater = false, isForEverybody = false } = options
    // The owner is still being made, and the page's question may need the rest of it.
    if (!startsLater) queueMicrotask(() => void this.load())
    loads.onAccountChange((wasGuest) => {
      if ((startsLater && !this.loaded.peek()) || (isForEverybody && this.loaded.peek())) return
      if (!wasGuest) this.clear()
      void this.load()
    })
  }

  get items(): ReadonlySignal<Items<T>> {
    return this.shown
  }

  get end(): ReadonlySignal<ListEnd> {
    return this.below
  }

  /** For what the server says with it of the whole list, such as how many items there are. */
  get first(): ReadonlySignal<Facts | null> {
    return this.firstPage
  }

  /** Nothing to show yet, but soon. */
  readonly isLoading = computed(() => !this.loaded.value && this.failure.value === null)
  readonly isRefreshing = computed(() => this.loaded.value && this.loads.busy.value)
  /** Why there is nothing to show. A list that stands stays when its refresh fails. */
  readonly failure = computed(() => (this.loaded.value || this.loads.busy.value ? null : this.loads.failure.value))
  readonly isEmpty = computed(
    () => this.loaded.value && this.shown.value.length === 0 && this.below.value === 'end' && !this.loads.busy.value,
  )

  /** The first page, beginning with what the device has kept; also for a retry, and when what is asked for changes. */
  load = (): Promise<void> => this.fetchFirst(false)

  /** Asks the server for the first page, whatever is kept. False when that failed, which the reader should hear. */
  refresh = async (): Promise<boolean> => {
    await this.fetchFirst(true)
    return this.loads.failure.peek() === null
  }

  /** Empties the list, for another question: `list.clear(); list.load()`. */
  clear(): void {
    this.loads.drop()
    this.shown.value = []
    this.firstPage.value = null
    this.loaded.value = false
    this.below.value = 'end'
  }

  /** The next page, when there is one and none is on its way. */
  more = async (): Promise<void> => {
    const { cursor } = this
    if (cursor === null || this.below.peek() === 'loading' || this.loads.busy.peek()) return
    this.below.value = 'loading'
    const isWanted = this.loads.guard()
    await this.whileEditsCount(async (withEdits) => {
      try {
        const page = await this.fetchPage(cursor).ask(isWanted)
        if (!isWanted()) return
        const before = this.shown.peek()
        this.shown.value = withEdits(this.unique([...before, ...page.items]))
        const brought = this.shown.peek().slice(before.length)
        this.emptyPages = brought.some(this.options.isWanted ?? (() => true)) ? 0 : this.emptyPages + 1
        this.follow(page.nextCursor)
      } catch (thrown) {
        if (!(thrown instanceof Failure)) throw thrown
        if (isWanted()) this.below.value = 'failed'
      }
    })
  }

  /**
   * Changes the items here and now. An answer that was asked for before, and so doesn't know of the change, gets it as
   * well: `edit` must do no harm when it is applied twice.
   */
  edit(edit: Edit<T>): void {
    if (this.loadsUnderWay > 0) this.edits.push(edit)
    this.shown.value = edit(this.shown.peek())
  }

  update = (key: Key, change: (item: T) => T): void =>
    this.edit((items) => items.map((item) => (this.keyOf(item) === key ? change(item) : item)))

  /** Puts an item first, or in the place of the one with its key. */
  put = (item: T): void =>
    this.edit((items) => {
      const key = this.keyOf(item)
      const isThere = items.some((other) => this.keyOf(other) === key)
      return isThere ? items.map((other) => (this.keyOf(other) === key ? item : other)) : [item, ...items]
    })

  /** Takes an item out. Returns a function that puts it back, for when the server refuses. */
  remove(key: Key): () => void {
    const place = this.shown.peek().findIndex((item) => this.keyOf(item) === key)
    const item = this.shown.peek()[place]
    this.edit((items) => items.filter((other) => this.keyOf(other) !== key))
    return () => {
      if (item !== undefined) this.edit((items) => this.unique(items.toSpliced(place, 0, item)))
    }
  }

  private async fetchFirst(isAnew: boolean): Promise<void> {
    // A next page that is on its way will be dropped. Should this load fail, it must be asked for again.
    if (this.below.peek() === 'loading') this.below.value = 'more'
    const read = this.fetchPage()
    const around = this.options.alongside?.()
    await this.whileEditsCount((withEdits) => {
      const take = (page: Page<T> & Facts) => {
        this.shown.value = withEdits(this.unique(page.items))
        this.firstPage.value = page
        this.usedCursors.clear()
        this.emptyPages = 0
        this.follow(page.nextCursor)
        this.loaded.value = true
      }
      const together: typeof read.ask = async (isCurrent) => {
        const page = await read.ask(isCurrent)
        if (around && !this.loaded.peek()) await within(patience, around)
        return page
      }
      if (!isAnew) return this.loads.show({ ...read, ask: together }, take)
      return this.loads.run(this.options.keepsLength ? this.asFarAsNow(read) : read.ask, take)
    })
    await around
  }

  /** Reads on after the first page until there are as many items as now. */
  private asFarAsNow(first: Read<Page<T> & Facts>): Read<Page<T> & Facts>['ask'] {
    const count = this.shown.peek().length
    return async (isCurrent) => {
      let page = await first.ask(isCurrent)
      const cursors = new Set<string>()
      while (page.nextCursor && page.items.length < count && !cursors.has(page.nextCursor)) {
        cursors.add(page.nextCursor)
        const next = await this.fetchPage(page.nextCursor).ask(isCurrent)
        page = { ...page, items: [...page.items, ...next.items], nextCursor: next.nextCursor }
      }
      return page
    }
  }

  /** A cursor that was followed before would load the same pages for ever. */
  private follow(cursor: string | null): void {
    const isNew = cursor !== null && cursor !== '' && !this.usedCursors.has(cursor)
    if (isNew) this.usedCursors.add(cursor)
    this.cursor = isNew ? cursor : null
    const isPaused = this.emptyPages > 0 && this.emptyPages % mostEmptyPages === 0
    this.below.value = !isNew ? 'end' : isPaused ? 'paused' : 'more'
  }

  private unique(items: Items<T>): Items<T> {
    const keys = new Set<Key>()
    return items.filter((item) => !keys.has(this.keyOf(item)) && keys.add(this.keyOf(item)))
  }

  private async whileEditsCount(load: (withEdits: Edit<T>) => Promise<void>): Promise<void> {
    const before = this.edits.length
    this.loadsUnderWay++
    try {
      await load((items) => this.edits.slice(before).reduce((edited, edit) => edit(edited), items))
    } finally {
      this.loadsUnderWay--
      if (this.loadsUnderWay === 0) this.edits = []
    }
  }
}
