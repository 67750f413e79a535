import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { Behavior } from '../../core/behavior'
import { developerLog } from '../../core/developer-log'
import { isGuest } from '../../core/present-account'
import { BackendApiError } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { isReaderScrollPage } from '../engine/body/body-slot'
import type { ReaderSequenceLocation } from '../engine/values/chapter-sequence'
import { isAccessDenied } from './reader-access'
import type { ReaderActivity } from './reader-activity'
import type { ReaderCore } from './reader-core'
import { isTrialChapter } from './reader-directory'
import { alignUtf16Offset, type ReaderSpot, readerParagraphAt } from './reader-place'

type Chapter = ReaderChapterResponse

interface DirectorySpot {
  readonly chapterId: string
  readonly paragraphIndex: number
  readonly sourceOffset: number
}

/** How long the end of the last chapter is taken for the end of the work, in milliseconds. */
const endFreshFor = 30_000

/** Turns pages through the whole work: the next chapter is there before the reader comes to it. */
export class ReaderTurns {
  private readonly completed = new Set<string>()
  private seen: ReaderSequenceLocation<Chapter> | null = null

  constructor(
    private readonly core: ReaderCore,
    private readonly activity: ReaderActivity,
  ) {
    core.watch(
      () => core.chapter.value?.chapterId ?? null,
      (chapterId) => chapterId && this.enter(chapterId),
    )
    // A turn is told of only after its chapter has come into view.
    core.watch(
      () => core.pages.moves.value,
      () => {
        this.seen = core.pages.location.peek()
      },
    )
    core.watch(
      () => core.work.value,
      (work) => work && this.prepare(),
    )
  }

  readonly next = (): void => {
    const { pages, directory, chapter, failure, wanted } = this.core
    if (pages.turn(1)) return
    // Without a network nothing further on would come either: impatient turns would only lead away from the place.
    const trouble = failure.peek()
    if (wanted && trouble instanceof BackendApiError && trouble.isServerAway) return void this.core.goTo(wanted)
    const shown = chapter.peek()
    const next = directory.next(this.chapterId)
    if (shown && !isTrialChapter(shown)) {
      this.complete(shown)
      if (!next) pages.finish()
      this.checkEnd(shown.chapterId)
    }
    if (next) void this.core.goTo({ chapterId: next.chapterId, spot: 'start' })
    else this.meetBarrier()
  }

  readonly previous = (): void => {
    if (this.core.pages.turn(-1)) return
    const previous = this.core.directory.previous(this.chapterId)
    if (previous) void this.core.goTo({ chapterId: previous.chapterId, spot: 'end' })
  }

  readonly openNextChapter = (): void => {
    const next = this.core.directory.next(this.chapterId)
    if (next) void this.core.goTo({ chapterId: next.chapterId, spot: 'start' })
    else this.meetBarrier()
  }

  readonly openPreviousChapter = (): void => {
    const previous = this.core.directory.previous(this.chapterId)
    if (previous) void this.core.goTo({ chapterId: previous.chapterId, spot: 'start' })
  }

  /** Opens a chapter, or tells what closes it. Returns whether the reader got there. */
  readonly openChapter = async (chapterId: string, spot: ReaderSpot = 'start'): Promise<boolean> => {
    const { core } = this
    const chapter = core.directory.find(chapterId)
    if (chapter && !core.directory.canOpen(chapter)) core.setBarrier({ chapterId })
    else if (chapter || core.pages.find(chapterId)) {
      await core.goTo({ chapterId, spot })
      return core.chapter.peek()?.chapterId === chapterId
    }
    return false
  }

  /** Opens a chapter at a heading, a link or a page of its printed edition, which are counted in the original text. */
  readonly openSpot = ({ chapterId, paragraphIndex, sourceOffset }: DirectorySpot): Promise<boolean> =>
    this.openChapter(chapterId, (chapter) => {
      const paragraph = readerParagraphAt(chapter, paragraphIndex)
      if (!paragraph || paragraphIndex + sourceOffset < 1) return 'start'
      const charStart = chapter.mode === 'source' ? alignUtf16Offset(paragraph.body, sourceOffset) : 0
      return { paragraphIndex, charStart }
    })

  /** Whether the reader can go on to another chapter, or at least be told what it costs. */
  get hasNextChapter(): boolean {
    return this.core.directory.next(this.chapterId) !== null || this.lockedNext !== null
  }

  get hasPreviousChapter(): boolean {
    return this.core.directory.previous(this.chapterId) !== null
  }

  /** The reader has turned a page. */
  readonly changePage = (index: number): void => {
    const { pages } = this.core
    const former = this.seen
    this.core.setBarrier(null)
    pages.changePage(index)
    const now = pages.location.peek()
    if (!now || !former || pages.isLeading || isTrialChapter(now.slice.item)) return
    const { directory } = this.core
    const steps = directory.positionOf(now.slice.chapterId) - directory.positionOf(former.slice.chapterId)
    if (steps === 1) this.complete(former.slice.item)
    else if (steps !== 0 || now.localIndex <= former.localIndex || !now.page?.isChapterEnd) return
    else if (!now.page.isChapterStart) this.complete(now.slice.item)
    if (now.page?.isChapterEnd) this.checkEnd(now.slice.chapterId)
  }

  /** Where nothing can be read, the chapter that was wanted. */
  private get chapterId(): string | null {
    const { chapter, failure, wanted } = this.core
    return chapter.value?.chapterId ?? (failure.value && wanted?.chapterId) ?? null
  }

  private get lockedNext() {
    return isGuest() ? null : this.core.directory.lockedBehind(this.chapterId)
  }

  private meetBarrier() {
    const { chapter, pages } = this.core
    const anchor = pages.chapters.peek().at(-1)?.item.nextAnchor ?? chapter.peek()?.nextAnchor
    const locked = anchor?.chapterId ?? this.lockedNext?.chapterId ?? null
    if (locked !== null || isTrialChapter(chapter.peek())) this.core.setBarrier({ chapterId: locked })
  }

  private enter(chapterId: string) {
    this.core.pages.keepAround(1, 2)
    void this.prepare()
    if (!this.core.source.isFresh(chapterId)) void this.core.refresh.chapter(chapterId)
  }

  /** Somebody reads the end of a chapter: there may be more by now. */
  readonly lookAhead = (): void => {
    this.checkEnd(this.core.chapter.peek()?.chapterId)
    void this.prepare()
  }

  /** Puts the neighbours of the chapter in view beside it. */
  async prepare(): Promise<void> {
    const { pages, directory, chapter } = this.core
    const shown = chapter.peek()
    if (!shown || shown.paragraphs.length === 0) return
    const next = directory.next(shown.chapterId)
    if (next) await this.put(next.chapterId, 'behind', isTrialChapter(shown) || !isGuest())
    // Some chapters are a page long. What the device has of the one after it is there for quick fingers.
    const later = next && directory.next(next.chapterId)
    if (later && chapter.peek() === shown) await this.put(later.chapterId, 'behind', false)
    const previous = pages.chapters.peek()[0]?.item === chapter.peek() ? directory.previous(shown.chapterId) : null
    // Who goes back finds what the device has; nobody asks the server for it.
    if (previous && chapter.peek() === shown) await this.put(previous.chapterId, 'before', false)
  }

  private async put(chapterId: string, side: 'before' | 'behind', mayAsk: boolean): Promise<void> {
    const { core } = this
    const [isOpen, edition] = [core.guard(), core.edition.peek()]
    /** Others may have been opened meanwhile. */
    const fits = () => {
      const chapters = core.pages.chapters.peek()
      const neighbour =
        side === 'behind'
          ? core.directory.next(chapters.at(-1)?.chapterId)
          : core.directory.previous(chapters[0]?.chapterId)
      return isOpen() && edition === core.edition.peek() && neighbour?.chapterId === chapterId
    }
    if (!fits()) return
    try {
      const kept = await core.source.kept(chapterId)
      const answer = kept?.value ?? (mayAsk ? await core.source.fetch(chapterId) : null)
      if (!answer || !fits()) return
      if (answer.accessStatus === 'entitlement_required') return core.directory.refuse(chapterId)
      if (!answer.isReadable) return
      core.pages.add(answer, side)
      if (kept && !kept.isFresh && mayAsk) void core.refresh.chapter(chapterId)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (isOpen() && isAccessDenied(failure)) core.fail(failure)
      else developerLog('ReaderTurns', 'a neighbouring chapter could not be fetched', failure)
    }
  }

  /** Told once for each chapter that was read to its end. */
  private complete(chapter: Chapter) {
    const { chapterId, chapterNo, trial } = chapter
    if (this.completed.has(chapterId)) return
    this.completed.add(chapterId)
    const isScroll = isReaderScrollPage(this.core.pages.location.peek()?.page)
    const position = this.core.directory.positionOf(chapterId)
    const properties = {
      chapter_no: position + 1 || trial.currentChapterNo || chapterNo,
      active_ms: this.activity.timeIn(chapterId),
      mode: isScroll ? 'scroll' : 'paged',
    }
    Behavior.track('chapter_complete', { workId: this.core.workId, chapterId, properties })
  }

  /** A work that is still being written may have gone on. */
  private checkEnd(chapterId: string | undefined) {
    const last = this.core.directory.chapters.peek().at(-1)
    if (last?.chapterId === chapterId && !this.core.source.isWorkFresh(endFreshFor)) void this.core.refresh.work()
  }
}
