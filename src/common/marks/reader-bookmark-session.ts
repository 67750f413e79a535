import { type ReadonlySignal, signal } from '@preact/signals'
import { ReaderAnnotationScope } from '../../api/reader/annotation-scope'
import { ReaderBookmark } from '../../api/reader/bookmark'
import { readerHighlightApi } from '../../api/reader/reader-highlight-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { isGuest } from '../../core/present-account'
import { find, service } from '../../core/registry'
import { SignalMap } from '../../core/signal-map'
import { invalidResponse } from '../../net/backend-api-error'
import { sendAgain, sendOnce, untilGone } from '../../net/sent'
import { betterMoment } from '../../platform/better-moment'
import { type Failure, ignoreFailure } from '../../platform/failure'
import { isMarkFor } from './is-mark-for'
import { type ChapterBookmarkChange, openBookmarkChanges, type UnitBookmarkChange } from './open-bookmark-changes'
import { ScopeLoads } from './scope-loads'

type Bookmarks = readonly ReaderBookmark[]
/** By the chapter, or the unit of a book of the reader's own, in which they lie. */
type ByContainer = ReadonlyMap<string, Bookmarks>

const none: Bookmarks = []

/** Between two questions how things stand, in milliseconds. */
const pause = 30_000

const isSameBookmark = (one: ReaderBookmark, { bookmarkId, locale }: ReaderBookmark): boolean =>
  one.bookmarkId === bookmarkId && (bookmarkId !== '' || one.locale === locale)

/** Others may have been made and taken away since. */
function isDone(change: ChapterBookmarkChange | UnitBookmarkChange, there: Bookmarks): boolean {
  if ('bookId' in change) return there.length > 0 === change.isMarked
  const { existing, locale, position } = change
  if (existing) return !there.some((other) => isSameBookmark(other, existing))
  const isAtPlace = (other: ReaderBookmark['position']) =>
    other?.paragraphId === position?.paragraphId && other?.offset === position?.offset
  const isForText = (other: ReaderBookmark) => isMarkFor(other.position?.sourceLocale ?? other.locale, locale)
  return there.some((other) => isForText(other) && isAtPlace(other.position))
}

/**
 * All bookmarks of the signed-in reader. Lives as long as the app. A change shows at once, and goes back when the server
 * refuses it; each chapter has one change under way at most. It waits on the device until the server has answered, also
 * over a restart.
 */
export class ReaderBookmarkSession {
  private readonly api = find(readerHighlightApi)
  private readonly loads = new ScopeLoads('ReaderHighlightSession', '书签读取失败')
  private readonly confirmed = new SignalMap<string, ByContainer>()
  /** How chapters will be once the server has agreed. */
  private readonly wanted = new SignalMap<string, Bookmarks>()
  /** Rises with every change that the server has agreed to. */
  private readonly revisionSignal = signal(0)
  /** Changes that a list under way may not know yet, with the revision that each made. */
  private readonly finished = new Map<string, { readonly bookmarks: Bookmarks; readonly revision: number }>()

  constructor() {
    registerAccountReset({ order: AccountResetOrder.readerHighlightSession, name: 'bookmarks', reset: this.reset })
    this.resume()
  }

  get revision(): ReadonlySignal<number> {
    return this.revisionSignal
  }

  /** Whether places within a chapter can be marked. */
  get canBookmarkPositions(): boolean {
    return this.api.canBookmarkPositions
  }

  /** Those of one chapter or unit, the oldest load's order first. */
  within = (scope: ReaderAnnotationScope, containerId: string): Bookmarks =>
    this.wanted.get(placeKey(scope, containerId)) ?? this.known(scope, containerId)

  isPending = (scope: ReaderAnnotationScope, containerId: string): boolean =>
    this.wanted.get(placeKey(scope, containerId)) !== undefined

  /** Whether the server's whole list has been here. */
  hasLoaded = ({ key }: ReaderAnnotationScope): boolean => this.loads.hasLoaded(key)
  failureOf = ({ key }: ReaderAnnotationScope): Failure | null => this.loads.failureOf(key)

  /** Loads a scope's bookmarks, if nobody has tried yet. */
  readonly ensure = async (scope: ReaderAnnotationScope, { force = false } = {}): Promise<void> => {
    const { key } = scope
    if (!force && (this.loads.hasLoaded(key) || this.loads.failureOf(key))) return
    await this.loads.load(key, async (isCurrent) => {
      const revision = this.revisionSignal.peek()
      const all = scope.isPersonal ? await this.readBook(scope.id) : await this.readWork(scope.id)
      if (!isCurrent()) return
      const fetched = new Map<string, Bookmarks>()
      for (const one of all) {
        const id = one.personalUnitId || one.chapterId
        fetched.set(id, [...(fetched.get(id) ?? none), one])
      }
      for (const [place, change] of this.finished) {
        const [owner, containerId = ''] = place.split('\n')
        if (owner !== key) continue
        if (change.revision > revision) fetched.set(containerId, change.bookmarks)
        else this.finished.delete(place)
      }
      this.confirmed.set(key, fetched)
    })
  }

  /** Puts a bookmark into a chapter, or takes one away. */
  readonly change = (change: ChapterBookmarkChange): Promise<void> => {
    const { workId, chapterId, locale, position, existing } = change
    const scope = ReaderAnnotationScope.work(workId)
    if (existing) {
      const left = () => this.known(scope, chapterId).filter((other) => !isSameBookmark(other, existing))
      return this.write(scope, change, left(), async () => {
        // The chapter's own call would take all of its bookmarks.
        if (existing.bookmarkId !== '') await untilGone(() => this.api.removeBookmarkPosition(existing))()
        else await this.api.setBookmark(chapterId, false, existing.locale)
        return left()
      })
    }
    const kind = position ? 'position' : 'chapter_heading'
    const made = { ...ReaderBookmark({}), workId, chapterId, locale, position, anchorKind: kind }
    const hasPosition = this.canBookmarkPositions
    const add = async () => {
      const one = hasPosition ? await this.addPosition(made) : await this.markChapter(made)
      return [...this.known(scope, chapterId).filter((other) => !isSameBookmark(other, one)), one]
    }
    return this.write(scope, change, [...this.known(scope, chapterId), made], add, hasPosition ? sendOnce : sendAgain)
  }

  /** Marks a unit of a book of the reader's own, or takes that back. */
  readonly setPersonal = (change: UnitBookmarkChange): Promise<void> => {
    const { bookId, unitId, isMarked, position: personalPosition } = change
    const scope = ReaderAnnotationScope.personalBook(bookId)
    const of = (bookmarked: boolean) =>
      bookmarked ? [{ ...ReaderBookmark({}), personalBookId: bookId, personalUnitId: unitId, personalPosition }] : none
    return this.write(scope, change, of(isMarked), async () => {
      if (isMarked && !this.loads.hasLoaded(scope.key)) {
        const there = (await this.readBook(bookId)).filter(({ personalUnitId }) => personalUnitId === unitId)
        // It would lose its place to a reader who can't see it yet.
        if (there.length > 0) return there
      }
      const answer = await this.api.setPersonalBookmark(bookId, unitId, isMarked, personalPosition)
      return of(answer.bookmarked)
    })
  }

  /** The reader has lost the right to a book. */
  evict = ({ key }: ReaderAnnotationScope): void => {
    this.loads.evict(key)
    this.confirmed.delete(key)
    for (const place of [...this.finished.keys()]) if (place.startsWith(`${key}\n`)) this.finished.delete(place)
    this.revisionSignal.value++
  }

  private readonly reset = () => {
    this.loads.reset()
    this.confirmed.clear()
    this.wanted.clear()
    this.finished.clear()
    this.revisionSignal.value++
    // The former account is still being forgotten.
    queueMicrotask(this.resume)
  }

  private readonly resume = (): void => {
    if (isGuest()) return
    for (const [place, change] of Object.entries(openBookmarkChanges.all())) {
      void ('bookId' in change ? this.setPersonal(change) : this.goOn(place, change)).catch(ignoreFailure)
    }
  }

  /** Nobody knows whether it has arrived, and the reader may change the chapter anew before the server's list tells. */
  private async goOn(place: string, change: ChapterBookmarkChange): Promise<void> {
    const { workId, chapterId } = change
    const [scope, guard] = [ReaderAnnotationScope.work(workId), this.loads.guard()]
    const there = await this.learn(scope, chapterId, guard)
    if (!guard() || this.isPending(scope, chapterId) || !openBookmarkChanges.all()[place]) return
    if (isDone(change, there)) openBookmarkChanges.forget(place)
    else await this.change(change)
  }

  /**
   * A second tap waits for the first: it does nothing. When no answer comes, the server's own list tells, as soon as it can
   * be had, whether the change has to be sent once more.
   */
  private async write(
    scope: ReaderAnnotationScope,
    change: ChapterBookmarkChange | UnitBookmarkChange,
    wanted: Bookmarks,
    save: () => Promise<Bookmarks>,
    send: typeof sendOnce = sendAgain,
  ): Promise<void> {
    const containerId = 'bookId' in change ? change.unitId : change.chapterId
    const place = placeKey(scope, containerId)
    if (this.isPending(scope, containerId)) return
    const guard = this.loads.guard()
    this.wanted.set(place, wanted)
    const isOpen = openBookmarkChanges.all()[place] !== undefined
    openBookmarkChanges.keep(place, change)
    try {
      let sent = await send(save, isOpen)
      for (let isFirst = true; sent.end === 'unknown'; isFirst = false) {
        if (!isFirst) await betterMoment(pause)
        // A list that is on its way may have left before the change came.
        else if (this.loads.isLoading(scope.key)) await this.ensure(scope, { force: true })
        if (isDone(change, await this.learn(scope, containerId, guard)) || !guard(scope.key)) return
        sent = await send(save, true)
      }
      if (sent.end !== 'done') throw sent.failure
      if (!guard(scope.key)) return
      const bookmarks = sent.answer
      this.finished.set(place, { bookmarks, revision: ++this.revisionSignal.value })
      this.confirmed.set(scope.key, new Map(this.confirmed.peek(scope.key)).set(containerId, bookmarks))
    } finally {
      if (guard()) {
        this.wanted.delete(place)
        openBookmarkChanges.forget(place)
      }
    }
  }

  private async learn(
    scope: ReaderAnnotationScope,
    containerId: string,
    guard: (key: string) => boolean,
  ): Promise<Bookmarks> {
    for (;;) {
      await this.ensure(scope, { force: true })
      if (!this.failureOf(scope) || !guard(scope.key)) return this.known(scope, containerId)
      await betterMoment(pause)
    }
  }

  /** As the server has them. */
  private known = ({ key }: ReaderAnnotationScope, containerId: string): Bookmarks =>
    this.confirmed.get(key)?.get(containerId) ?? none

  private async addPosition(made: ReaderBookmark): Promise<ReaderBookmark> {
    const answer = await this.api.addBookmarkPosition(made.chapterId, made.locale, made.position)
    if (answer.bookmarkId === '' || answer.chapterId !== made.chapterId) throw invalidResponse()
    return answer
  }

  private async markChapter(made: ReaderBookmark): Promise<ReaderBookmark> {
    const { bookmarked, position } = await this.api.setBookmark(made.chapterId, true, made.locale, made.position)
    if (!bookmarked) throw invalidResponse()
    return { ...made, anchorKind: '', position: position ?? made.position }
  }

  private async readWork(workId: string): Promise<Bookmarks> {
    const all: ReaderBookmark[] = []
    let cursor: string | null = null
    do {
      const page = await this.api.bookmarks({ workId, cursor, limit: 200 })
      all.push(...page.items.filter((it) => it.workId === '' || it.workId === workId))
      // The same cursor again would load the same page for ever.
      cursor = page.nextCursor === cursor ? null : page.nextCursor
    } while (cursor !== null)
    return all
  }

  private async readBook(bookId: string): Promise<Bookmarks> {
    const units = await this.api.personalBookmarks(bookId).ask()
    return units
      .filter(({ bookmarked }) => bookmarked)
      .map(({ unitId }) => ({ ...ReaderBookmark({}), personalBookId: bookId, personalUnitId: unitId }))
  }
}

const placeKey = ({ key }: ReaderAnnotationScope, containerId: string) => `${key}\n${containerId}`

export const readerBookmarkSession = service('ReaderBookmarkSession', () => new ReaderBookmarkSession())
