import { type ReaderProgressPosition, readerChapterApi } from '../../api/reader/reader-chapter-api'
import { bookshelfSession } from '../../common/shelf/bookshelf-session'
import { developerLog } from '../../core/developer-log'
import { isGuest, presentAccount } from '../../core/present-account'
import { find, findExisting } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { asFailure } from '../../platform/failure'
import { type ReaderChapterShare, ReaderLastPlaces } from './last-places'
import type { ReaderCore } from './reader-core'
import { isTrialChapter } from './reader-directory'
import type { ReaderOpening } from './reader-opening'
import { readerBodyLength, readerOffsetOf, readerShareOf } from './reader-place'

/** The server hears where those who turn pages quickly have stopped. */
const restTime = 750
/** The device has the place earlier: a browser that is killed tells nobody before. */
const turnTime = 100

interface Save {
  readonly account: string
  readonly position: ReaderProgressPosition
  readonly share: ReaderChapterShare
}

/** Keeps where the reader is: on the device at once, and with the server, which tells their other devices. */
export class ReaderProgress {
  private readonly api = find(readerChapterApi)
  private readonly storage = find(localStorageService)
  private timers: readonly ReturnType<typeof setTimeout>[] = []
  /** The newest place that the server hasn't taken. */
  private pending: Save | null = null
  private sending: Promise<void> = Promise.resolve()
  private isSending = false
  private lastSent = ''
  /** What was kept last. Kept again, it would pass for newer than what was read elsewhere since. */
  private lastKept = ''

  constructor(
    private readonly core: ReaderCore,
    private readonly opening: ReaderOpening,
  ) {
    core.watch(() => core.pages.position.value, this.saveSoon)
    core.watch(() => opening.isUnsure.value, this.saveSoon)
    core.onClose(listenToLifecycle({ paused: this.flush }))
    core.onClose(this.flush)
  }

  /** Saves where the reader is now, before the page may be gone. */
  readonly flush = (): void => {
    this.timers.forEach(clearTimeout)
    this.save()
  }

  /** Waits until the server knows where the reader is; returns whether it does. */
  readonly confirm = async (): Promise<boolean> => {
    this.flush()
    await this.sending
    return this.pending === null
  }

  private readonly saveSoon = () => {
    this.timers.forEach(clearTimeout)
    this.timers = [setTimeout(this.keep, turnTime), setTimeout(this.flush, restTime)]
  }

  /** On the device. */
  private readonly keep = () => {
    const { pages, workId, failure } = this.core
    const [position, chapter] = [pages.position.peek(), pages.chapter.peek()]
    if (!position || !chapter || failure.peek() || this.opening.isUnsure.peek()) return null
    const { chapterId, anchor, isFinished } = position
    const share = { chapterId, share: readerShareOf(chapter, position) }
    const place = JSON.stringify([presentAccount(), chapter.locale, position])
    if (place !== this.lastKept) ReaderLastPlaces.save(this.storage, workId, { ...share, anchor, isFinished })
    this.lastKept = place
    return { position, chapter, share }
  }

  private save() {
    const kept = this.keep()
    if (!kept || isGuest()) return
    const { position, chapter, share } = kept
    const { chapterId, anchor, isFinished } = position
    const { directory, workId } = this.core
    const { length } = directory.chapters.peek()
    const index = directory.positionOf(chapterId)
    const hasRatio = index >= 0 && !isTrialChapter(chapter)
    this.pending = {
      account: presentAccount(),
      share,
      position: {
        workId,
        chapterId,
        offset: isFinished ? readerBodyLength(chapter) : readerOffsetOf(chapter, anchor),
        progressRatio: hasRatio ? (index + share.share) / length : null,
        locale: chapter.locale,
      },
    }
    if (!this.isSending) this.sending = this.send()
  }

  /** One at a time, so that an older place never arrives after a newer one. What fails goes out with the next place. */
  private async send(): Promise<void> {
    this.isSending = true
    try {
      while (this.pending) {
        const save = this.pending
        this.pending = null
        const key = JSON.stringify([save.account, save.position.chapterId, save.position.locale, save.position.offset])
        if (save.account !== presentAccount() || key === this.lastSent) continue
        ReaderLastPlaces.markUnderWay(this.storage, this.core.workId, save.share)
        try {
          const ratio = await this.api.saveProgress(save.position)
          this.lastSent = key
          if (save.account !== presentAccount()) continue
          const told = ratio === null ? null : this.core.directory.shareOf(save.position.chapterId, ratio)
          ReaderLastPlaces.markSent(this.storage, this.core.workId, save.share, told)
        } catch (thrown) {
          developerLog('ReaderProgress', 'the server did not take the place', asFailure(thrown))
          this.pending ??= save
          return
        }
      }
      this.tellShelf()
    } finally {
      this.isSending = false
    }
  }

  /** The shelf shows how far each work is read. It is only seen again once this reader has closed. */
  private tellShelf() {
    const shelf = findExisting(bookshelfSession)
    if (this.core.isClosed && shelf?.hasLoaded.peek()) void shelf.refresh()
  }
}
