import { batch, computed, type ReadonlySignal, signal } from '@preact/signals'
import { ReaderAccessStatus } from '../../api/reader/chapter/chapter-access'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import type { ReaderEdition } from '../../api/reader/reader-chapter-api'
import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { developerLog } from '../../core/developer-log'
import { isGuest } from '../../core/present-account'
import { asFailure, type Failure } from '../../platform/failure'
import { OpenBook } from './open-book'
import { denied, isAccessDenied, isDenial } from './reader-access'
import { ReaderDirectory } from './reader-directory'
import { ReaderPages } from './reader-pages'
import type { ReaderPlace } from './reader-place'
import { ReaderSource } from './reader-source'
import { hasSameContent } from './same-content'
import { shownFailure } from './shown-failure'

type Chapter = ReaderChapterResponse
type Work = ReaderWorkDetailResponse

/** The end of what the reader may read. */
export interface ReaderBarrier {
  /** The chapter behind it that they wanted, where one is known. */
  readonly chapterId: string | null
}

/** An open work: its directory, the edition that is read, and what may be read of it. */
export class ReaderCore extends OpenBook<Chapter> {
  private readonly workSignal = signal<Work | null>(null)
  private readonly preferred = signal<string | null>(null)
  private readonly barrierSignal = signal<ReaderBarrier | null>(null)
  /** Rises with every place that is wanted, but not when the reader is led to the last open chapter. */
  private wishes = 0

  readonly workId: string
  readonly source: ReaderSource
  readonly pages: ReaderPages
  readonly directory: ReaderDirectory

  /** Of the work, as soon as anybody knows it. */
  readonly title: ReadonlySignal<string | null>

  constructor({ workId, options }: ReaderRouteArgs) {
    super()
    this.title = computed(() => this.workSignal.value?.title ?? options.title ?? null)
    this.workId = workId
    this.source = new ReaderSource(workId, options.contentLocale ?? null)
    this.pages = new ReaderPages({
      displayNumberOf: (chapterId) => this.directory.displayNumbers.peek().get(chapterId) ?? null,
    })
    this.directory = new ReaderDirectory(this.workSignal, this.pages)
    this.onClear(() => {
      this.workSignal.value = null
      this.preferred.value = null
      this.barrierSignal.value = null
      this.directory.forget()
    })
  }

  get work(): ReadonlySignal<Work | null> {
    return this.workSignal
  }

  /** The text that chapters are asked for in. */
  get edition(): ReadonlySignal<ReaderEdition> {
    return this.source.edition
  }

  /** The language that the work is read in unless the reader asks for another one here. */
  get preferredLocale(): ReadonlySignal<string | null> {
    return this.preferred
  }

  /** What the reader has run into; none while nothing is in their way. */
  get barrier(): ReadonlySignal<ReaderBarrier | null> {
    return this.barrierSignal
  }

  /** Shows the work; returns whether it may be read. */
  openWork(work: Work): boolean {
    if (work.hasAccessStatus && work.accessStatus === ReaderAccessStatus.unknown) {
      this.fail(denied())
      return false
    }
    this.workSignal.value = work
    if (this.edition.peek().locale === this.source.usualLocale) this.preferred.value = work.locale?.trim() || null
    this.pages.expect(work.title, work.metadataLocale)
    return true
  }

  /** Asks the server again for the work with its directory. */
  readonly refreshWork = (): Promise<void> =>
    this.refresh.ask('', async (isCurrent) => {
      const work = await this.source.fetchWork()
      if (isCurrent()) this.openWork(work)
    })

  /** From now on chapters are asked for in another text. Those that are open stay until somebody replaces them. */
  setEdition(edition: ReaderEdition): void {
    this.dropWish()
    this.source.setEdition(edition)
  }

  override async goTo(place: ReaderPlace): Promise<void> {
    this.wishes++
    this.barrierSignal.value = null
    await super.goTo(place)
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

  override meetRefusal(failure: Failure, place?: ReaderPlace): boolean {
    const isRefusal = isAccessDenied(failure)
    if (isRefusal) this.fail(failure, place)
    return isRefusal
  }

  override isSame(one: Chapter, other: Chapter): boolean {
    return hasSameContent(one, other)
  }

  /** What was opened is not for this reader, or the server contradicts itself. */
  protected override accepts(chapter: Chapter): boolean {
    const { unknown, entitlementRequired } = ReaderAccessStatus
    const isRefused =
      chapter.hasAccessStatus && (chapter.accessStatus === unknown || chapter.accessStatus === entitlementRequired)
    if (!isRefused && !chapter.hasAccessConflict) return true
    this.fail(denied())
    return false
  }

  /** Nobody needs to ask for what is known to be closed. Guests are told nothing but that they may not read it. */
  protected override isBarred(chapterId: string, answer?: Chapter): boolean {
    const entry = this.directory.find(chapterId)
    const isClosed = answer
      ? answer.accessStatus === ReaderAccessStatus.entitlementRequired
      : entry !== null && this.directory.isLocked(entry)
    return isClosed && (this.workSignal.peek()?.accessStatus === ReaderAccessStatus.trial || !isGuest())
  }

  protected override async standBefore(chapterId: string, takeBack: (() => void) | null): Promise<void> {
    const [isOpen, { wishes }] = [this.guard(), this]
    this.wanted = null
    this.directory.refuse(chapterId)
    if (takeBack) takeBack()
    else if (!this.chapter.peek()) {
      const before = this.directory.lastOpenBefore(chapterId)
      if (before && before !== chapterId) await super.goTo({ chapterId: before, spot: 'end' })
    }
    const isWanted = () => isOpen() && wishes === this.wishes
    if (!isWanted()) return
    batch(() => {
      if (this.failure.peek()) return
      this.endLoading()
      this.barrierSignal.value = { chapterId }
    })
    if (!takeBack) await this.goToPreviewEnd(isWanted)
  }

  /** The directory leads to the last chapter of the story; a preview may go on with an interlude behind it. */
  private async goToPreviewEnd(isWanted: () => boolean): Promise<void> {
    const shown = this.chapter.peek()
    const end = shown?.trialEnd?.chapterId
    if (!end || end === shown.chapterId || this.isBarred(end)) return
    try {
      const { isReadable } = await this.source.fetch(end)
      if (isReadable && isWanted() && this.barrier.peek()) await super.goTo({ chapterId: end, spot: 'end' })
    } catch (thrown) {
      developerLog('ReaderCore', 'the end of the preview could not be fetched', asFailure(thrown))
    }
  }
}
