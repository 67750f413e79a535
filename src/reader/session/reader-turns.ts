import { ReaderAccessStatus } from '../../api/reader/chapter/chapter-access'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { Behavior } from '../../core/behavior'
import { isGuest } from '../../core/present-account'
import { isReaderScrollPage } from '../engine/body/body-slot'
import type { ReaderSequenceLocation } from '../engine/values/chapter-sequence'
import { BookTurns } from './book-turns'
import type { ReaderActivity } from './reader-activity'
import type { ReaderCore } from './reader-core'
import { isTrialChapter } from './reader-directory'
import { alignUtf16Offset, readerParagraphAt } from './reader-place'

type Chapter = ReaderChapterResponse

interface DirectorySpot {
  readonly chapterId: string
  readonly paragraphIndex: number
  readonly sourceOffset: number
}

/** How long the end of the last chapter is taken for the end of the work, in milliseconds. */
const endFreshFor = 30_000

/** Turns pages through a work, up to what closes the way, and tells which chapters were read to their end. */
export class ReaderTurns extends BookTurns<Chapter> {
  private readonly completed = new Set<string>()
  private seen: ReaderSequenceLocation<Chapter> | null = null
  /** Ends when it is known whether the last chapter still is the last one. */
  private endCheck = Promise.resolve()

  constructor(
    private readonly core: ReaderCore,
    private readonly activity: ReaderActivity,
  ) {
    super(core)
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

  /** Opens a chapter at a heading, a link or a page of its printed edition, which are counted in the original text. */
  readonly openSpot = ({ chapterId, paragraphIndex, sourceOffset }: DirectorySpot): Promise<boolean> =>
    this.openChapter(chapterId, (chapter) => {
      const paragraph = readerParagraphAt(chapter, paragraphIndex)
      if (!paragraph || paragraphIndex + sourceOffset < 1) return 'start'
      const charStart = chapter.mode === 'source' ? alignUtf16Offset(paragraph.body, sourceOffset) : 0
      return { paragraphIndex, charStart }
    })

  /** Whether the reader can go on to another chapter, or at least be told what it costs. */
  override get hasNextChapter(): boolean {
    return super.hasNextChapter || this.lockedNext !== null
  }

  /** Somebody reads the end of a chapter: there may be more by now. */
  readonly lookAhead = (): void => {
    this.checkEnd(this.core.chapter.peek()?.chapterId)
    void this.prepare()
  }

  protected override noteTurn(index: number): void {
    const { pages, directory } = this.core
    const former = this.seen
    this.core.setBarrier(null)
    super.noteTurn(index)
    const now = pages.location.peek()
    if (!now || !former || pages.isLeading || isTrialChapter(now.slice.item)) return
    const steps = directory.positionOf(now.slice.chapterId) - directory.positionOf(former.slice.chapterId)
    if (steps === 1) this.complete(former.slice.item)
    else if (steps !== 0 || now.localIndex <= former.localIndex || !now.page?.isChapterEnd) return
    else if (!now.page.isChapterStart) this.complete(now.slice.item)
    if (now.page?.isChapterEnd) this.checkEnd(now.slice.chapterId)
  }

  protected override finish(chapter: Chapter, isLast: boolean): void {
    if (isTrialChapter(chapter)) return
    this.complete(chapter)
    super.finish(chapter, isLast)
    this.checkEnd(chapter.chapterId)
  }

  /** Whoever stands at the end until it has been checked still gets to a chapter that came out meanwhile. */
  protected override meetEnd(): void {
    if (this.meetBarrier()) return
    const { core } = this
    const [isOpen, moves] = [core.guard(), core.pages.moves.peek()]
    void this.endCheck.then(() => {
      if (!isOpen() || moves !== core.pages.moves.peek()) return
      const next = core.directory.next(this.chapterId)
      if (next) void core.goTo({ chapterId: next.chapterId, spot: 'start' })
      else if (!this.meetBarrier()) super.meetEnd()
    })
  }

  private meetBarrier(): boolean {
    const { chapter, pages } = this.core
    const anchor = pages.chapters.peek().at(-1)?.item.nextAnchor ?? chapter.peek()?.nextAnchor
    const locked = anchor?.chapterId ?? this.lockedNext?.chapterId ?? null
    const isMet = locked !== null || isTrialChapter(chapter.peek())
    if (isMet) this.core.setBarrier({ chapterId: locked })
    return isMet
  }

  protected override mayOpen(chapterId: string): boolean {
    const entry = this.core.directory.find(chapterId)
    const isOpen = !entry || this.core.directory.canOpen(entry)
    if (!isOpen) this.core.setBarrier({ chapterId })
    return isOpen
  }

  protected override mayAskBehind(chapter: Chapter): boolean {
    return isTrialChapter(chapter) || !isGuest()
  }

  protected override accepts(chapter: Chapter): boolean {
    const isClosed = chapter.accessStatus === ReaderAccessStatus.entitlementRequired
    if (isClosed) this.core.directory.refuse(chapter.chapterId)
    return !isClosed && chapter.isReadable
  }

  private get lockedNext() {
    return isGuest() ? null : this.core.directory.lockedBehind(this.chapterId)
  }

  /** Told once for each chapter that was read to its end. */
  private complete(chapter: Chapter) {
    const { chapterId, chapterNo, trial } = chapter
    if (this.completed.has(chapterId)) return
    this.completed.add(chapterId)
    const isScroll = isReaderScrollPage(this.core.pages.location.peek()?.page)
    const position = this.core.directory.positionOf(chapterId)
    Behavior.track('chapter_complete', {
      workId: this.core.workId,
      chapterId,
      properties: {
        chapter_no: position + 1 || trial.currentChapterNo || chapterNo,
        active_ms: this.activity.timeIn(chapterId),
        mode: isScroll ? 'scroll' : 'paged',
      },
    })
  }

  /** A work that is still being written may have gone on. */
  private checkEnd(chapterId: string | undefined) {
    const last = this.core.directory.chapters.peek().at(-1)
    if (last?.chapterId !== chapterId || this.core.source.isWorkFresh(endFreshFor)) return
    this.endCheck = this.core.refreshWork()
  }
}
