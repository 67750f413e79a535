import { batch, type ReadonlySignal, signal } from '@preact/signals'
import { ReaderAccessStatus } from '../../api/reader/chapter/chapter-access'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import type { ReaderEdition } from '../../api/reader/reader-chapter-api'
import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { developerLog } from '../../core/developer-log'
import { onChange } from '../../core/on-change'
import { isGuest } from '../../core/present-account'
import { asFailure, type Failure } from '../../platform/failure'
import { denied, isAccessDenied, isDenial } from './reader-access'
import { ReaderDirectory } from './reader-directory'
import { ReaderPages } from './reader-pages'
import type { ReaderPlace } from './reader-place'
import { ReaderRefresh } from './reader-refresh'
import { ReaderSource } from './reader-source'
import { shownFailure } from './shown-failure'

type Chapter = ReaderChapterResponse
type Work = ReaderWorkDetailResponse

/** The end of what the reader may read. */
export interface ReaderBarrier {
  /** The chapter behind it that they wanted, where one is known. */
  readonly chapterId: string | null
}

/**
 * What is open in one reader: the work with its directory, the text that is asked for, the chapters and the place in them.
 * Every matter of reading (progress, translations, panels ...) is a class of its own around it. It owns its signals, is
 * given the core, and says by `onClear` what it forgets when the work is opened anew.
 */
export class ReaderCore {
  private readonly workSignal = signal<Work | null>(null)
  private readonly loadingSignal = signal(true)
  private readonly failureSignal = signal<Failure | null>(null)
  private readonly barrierSignal = signal<ReaderBarrier | null>(null)
  private readonly forgets: (() => void)[] = []
  private readonly endings: (() => void)[] = []
  private closed = false
  /** Rises when the work is opened anew, is refused or closes: answers of before are dropped. */
  private session = 0
  /** Rises with every chapter that is wanted: only the last one opens, whichever answer comes first. */
  private wish = 0

  readonly workId: string
  readonly source: ReaderSource
  readonly pages: ReaderPages
  readonly directory: ReaderDirectory
  readonly refresh = new ReaderRefresh(this)
  /** Where the reader wants to be while a load is under way or has failed. */
  wanted: ReaderPlace | null = null

  constructor({ workId, options }: ReaderRouteArgs) {
    this.workId = workId
    this.source = new ReaderSource(workId, options.contentLocale ?? null)
    this.pages = new ReaderPages({
      displayNumberOf: (chapterId) => this.directory.displayNumbers.peek().get(chapterId) ?? null,
    })
    this.directory = new ReaderDirectory(this.workSignal, this.pages)
  }

  get work(): ReadonlySignal<Work | null> {
    return this.workSignal
  }

  /** The text that chapters are asked for in. */
  get edition(): ReadonlySignal<ReaderEdition> {
    return this.source.edition
  }

  /** Nothing can be read yet. */
  get isLoading(): ReadonlySignal<boolean> {
    return this.loadingSignal
  }

  /** Why nothing can be read. */
  get failure(): ReadonlySignal<Failure | null> {
    return this.failureSignal
  }

  /** What the reader has run into; none while nothing is in their way. */
  get barrier(): ReadonlySignal<ReaderBarrier | null> {
    return this.barrierSignal
  }

  get chapter(): ReadonlySignal<Chapter | null> {
    return this.pages.chapter
  }

  get isClosed(): boolean {
    return this.closed
  }

  /** Tells whether an answer is still wanted: until the work is opened anew or closes. */
  guard(): () => boolean {
    const { session } = this
    return () => session === this.session
  }

  /** Registers what a matter forgets when the work is opened anew. */
  onClear(forget: () => void): void {
    this.forgets.push(forget)
  }

  onClose(end: () => void): void {
    this.endings.push(end)
  }

  /** Runs `react` whenever `read` gives another value, for as long as the reader is open. */
  watch<T>(read: () => T, react: (value: T, previous: T) => void): void {
    this.onClose(onChange(read, react))
  }

  /** Forgets all that is open, and shows why, or that something else is on its way. */
  clear(failure: Failure | null = null): void {
    this.session++
    this.wish++
    this.source.forget()
    this.refresh.forget()
    batch(() => {
      this.pages.clear()
      this.workSignal.value = null
      this.barrierSignal.value = null
      this.directory.forget()
      this.loadingSignal.value = failure === null
      this.failureSignal.value = failure
      for (const forget of this.forgets) forget()
    })
  }

  close(): void {
    this.closed = true
    this.session++
    for (const end of this.endings.splice(0).reverse()) end()
    this.pages.close()
  }

  /** Shows the work; returns whether it may be read. */
  openWork(work: Work): boolean {
    if (work.hasAccessStatus && work.accessStatus === ReaderAccessStatus.unknown) {
      this.fail(denied())
      return false
    }
    this.workSignal.value = work
    this.pages.expect(work.title, work.metadataLocale)
    return true
  }

  /** From now on chapters are asked for in another text. Those that are open stay until somebody replaces them. */
  setEdition(edition: ReaderEdition): void {
    this.wish++
    this.refresh.forget()
    this.source.setEdition(edition)
  }

  /** Ends the loading without opening anything. */
  endLoading(): void {
    this.loadingSignal.value = false
  }

  /**
   * Goes to a place in any chapter: at once where the chapter is open or on the device, else when the server has sent it.
   * Of several wishes the last one counts.
   */
  async goTo(place: ReaderPlace): Promise<void> {
    const { chapterId } = place
    const wish = ++this.wish
    const isCurrent = () => wish === this.wish
    this.barrierSignal.value = null
    if (this.pages.goTo(place)) return this.endLoading()
    const entry = this.directory.find(chapterId)
    // Nobody needs to ask for what is known to be closed.
    if (entry && this.directory.isLocked(entry) && this.meetsBarriers) return this.standBefore(chapterId, null)
    const kept = await this.source.kept(chapterId)
    if (!isCurrent()) return
    if (kept) {
      this.show(kept.value, place)
      if (!this.source.isFresh(chapterId)) void this.refresh.chapter(chapterId)
      return
    }
    this.wanted = place
    const hadText = this.chapter.peek() !== null
    const takeBack = this.pages.clear()
    this.loadingSignal.value = true
    this.failureSignal.value = null
    try {
      const chapter = await this.source.fetch(chapterId)
      if (!isCurrent()) return
      if (chapter.accessStatus === ReaderAccessStatus.entitlementRequired && this.meetsBarriers) {
        await this.standBefore(chapterId, hadText ? takeBack : null)
      } else this.show(chapter, place)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isCurrent()) return
      if (isAccessDenied(failure)) return this.fail(failure, place)
      developerLog('ReaderCore', 'a chapter could not be fetched', failure)
      // The directory stays: it leads to chapters that the device has.
      this.loadingSignal.value = false
      this.failureSignal.value = shownFailure(failure)
    }
  }

  /** Shows another text of a chapter that is open; the reader stays at the same words unless told otherwise. */
  replace(chapter: Chapter, spot?: ReaderPlace['spot']): void {
    if (this.accepts(chapter)) this.pages.replace(chapter, spot)
  }

  /** The reader wants to go on where they may not; null when they turn away from there. */
  setBarrier(barrier: ReaderBarrier | null): void {
    this.barrierSignal.value = barrier
  }

  /** Shows the failure in the place of the work. After a refusal nothing of the work stays on the device either. */
  fail(failure: Failure, place: ReaderPlace | null = null): void {
    developerLog('ReaderCore', 'nothing to read', failure)
    if (isDenial(failure)) this.source.forgetKept()
    if (place) this.wanted = place
    this.clear(shownFailure(failure))
  }

  private show(chapter: Chapter, place: ReaderPlace): void {
    if (!this.accepts(chapter)) return
    this.wanted = null
    batch(() => {
      this.loadingSignal.value = false
      this.failureSignal.value = null
      this.pages.open(chapter, place)
    })
  }

  /** What was opened is not for this reader, or the server contradicts itself. */
  private accepts(chapter: Chapter): boolean {
    const { unknown, entitlementRequired } = ReaderAccessStatus
    const isRefused =
      chapter.hasAccessStatus && (chapter.accessStatus === unknown || chapter.accessStatus === entitlementRequired)
    if (!isRefused && !chapter.hasAccessConflict) return true
    this.fail(denied())
    return false
  }

  /** Whether a closed chapter has something to offer: the rest of a trial, or a price. */
  private get meetsBarriers(): boolean {
    return this.workSignal.peek()?.accessStatus === ReaderAccessStatus.trial || !isGuest()
  }

  /** The reader stays where they were, or comes to the end of what they may read. */
  private async standBefore(chapterId: string, takeBack: (() => void) | null): Promise<void> {
    this.wanted = null
    this.directory.refuse(chapterId)
    if (takeBack) takeBack()
    else if (!this.chapter.peek()) {
      const before = this.directory.lastOpenBefore(chapterId)
      if (before && before !== chapterId) await this.goTo({ chapterId: before, spot: 'end' })
    }
    batch(() => {
      if (this.failureSignal.peek()) return
      this.loadingSignal.value = false
      this.barrierSignal.value = { chapterId }
    })
  }
}
