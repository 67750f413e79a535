import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderTrialNextAnchor } from '../../api/reader/chapter/chapter-access'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { type ReaderReadingHistoryItem, readerReadingHistoryApi } from '../../api/reader/reader-reading-history-api'
import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { developerLog } from '../../core/developer-log'
import { isGuest } from '../../core/present-account'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { betterMoment } from '../../platform/better-moment'
import { asFailure } from '../../platform/failure'
import type { ReaderText } from '../engine/values/reader-text'
import { readerSpotOfBookmark } from './bookmark-spot'
import { isSameShare, type ReaderLastPlace, ReaderLastPlaces } from './last-places'
import { denied } from './reader-access'
import type { ReaderCore } from './reader-core'
import { isTrialChapter } from './reader-directory'
import {
  type ReaderKnownSpot,
  type ReaderPlace,
  type ReaderSpot,
  readerBodyLength,
  readerOffsetOf,
  readerSpotAtShare,
} from './reader-place'
import { readerSpotOfTrial } from './trial-spot'

/** As many works as the shelf asks for, so that one kept answer serves both. */
const historyLength = 200

/** How long a reader waits for the place of another device, when this one knows none. */
const patience = 1500

/** What a slow network and two clocks may lie apart, in milliseconds. Nobody reads far on another device in that time. */
const sameMoment = 30_000

interface OpenOptions {
  /** What the device has of the directory no longer holds, for instance after a purchase. */
  readonly freshDirectory?: boolean
}

/**
 * Opens the work where the reader expects it: where the route says, where this device left it, or where another device
 * did since. Nobody waits for the server who has the text.
 */
export class ReaderOpening {
  private readonly history = find(readerReadingHistoryApi)
  private readonly storage = find(localStorageService)
  /** How often the reader had moved when they came to a place that another device may know better. */
  private readonly unsureAt = signal<number | null>(null)
  /** Whether the server has said where the account reads. */
  private isTold = false
  /** The place that was opened without anybody having named it. */
  private guess: ReaderPlace | null = null
  /** Obeyed until the reader is there; later loads return to where they are. */
  private route: ReaderRouteArgs['options'] | null
  /** Where a guest was who has signed in, until they are there again: their account may have read further elsewhere. */
  private guestPlace: ReaderPlace | null = null

  constructor(
    private readonly core: ReaderCore,
    args: ReaderRouteArgs,
  ) {
    this.route = args.options
    core.onClose(listenToLifecycle({ resumed: () => void this.comeBack() }))
  }

  /** Another device may know better where the reader is: nothing is saved before they move. */
  readonly isUnsure: ReadonlySignal<boolean> = computed(() => this.unsureAt.value === this.core.pages.moves.value)

  /** Opens the work anew and stays at the place, such as after a change of language or a failure. */
  readonly reopen = (options?: OpenOptions): Promise<void> => {
    const { wanted } = this.core
    // Where a guess has failed, the server is asked again: else the guess would be saved over the true place.
    this.core.wanted = this.present ?? (wanted === this.guess ? null : wanted)
    return this.open(options)
  }

  /** Opens the work for another account: where it reads, or further on where it has just read as a guest. */
  readonly openForAccount = (wasGuest: boolean): Promise<void> => {
    this.guestPlace = wasGuest ? this.present : null
    this.core.wanted = isGuest() ? this.present : null
    return this.open()
  }

  /** Another device may have read on while this one lay open. */
  private async comeBack(): Promise<void> {
    const { core } = this
    if (isGuest() || core.isLoading.peek() || core.failure.peek() || !core.pages.position.peek()) return
    const isCurrent = core.guard()
    this.isTold = false
    this.unsureAt.value = core.pages.moves.peek()
    await this.follow(this.askHistory(), ReaderLastPlaces.of(this.storage, core.workId), isCurrent)
  }

  private get present(): ReaderPlace | null {
    const position = this.core.pages.position.peek()
    return position && { ...position, spot: position.isFinished ? 'end' : position.anchor }
  }

  async open({ freshDirectory = false }: OpenOptions = {}): Promise<void> {
    const { core, guestPlace } = this
    core.clear()
    const isCurrent = core.guard()
    const named = core.wanted ?? this.routePlace
    const last = guestPlace ? null : ReaderLastPlaces.of(this.storage, core.workId)
    const history = named || isGuest() ? null : this.askHistory()
    this.isTold = history === null
    const nextAnchor = this.route?.chapterId ? null : this.route?.nextAnchor
    const wanted = named ?? (last && placeOf(last))
    try {
      const isFresh = await this.openDirectory(wanted?.chapterId ?? null, freshDirectory, isCurrent)
      if (isFresh === null) return
      const likely = wanted ?? (await this.fromElsewhere(history))
      if (!isCurrent()) return
      const known = this.choose(likely)
      const place = guestPlace ? this.further(known, guestPlace) : known
      core.wanted = null
      this.guess = named || this.isTold ? null : place
      if (place) await core.goTo(place)
      else core.endLoading()
      // A change of language may have opened the work anew before anybody was there.
      if (!isCurrent()) return
      this.route = this.guestPlace = null
      if (nextAnchor && isBehindTrial(nextAnchor, core.chapter.peek())) {
        await core.goTo({ chapterId: nextAnchor.chapterId, spot: 'end' })
        core.setBarrier({ chapterId: nextAnchor.chapterId })
      }
      this.unsureAt.value = this.isTold ? null : core.pages.moves.peek()
      if (!isFresh) void core.refreshWork()
      if (history) await this.follow(history, last, isCurrent, nextAnchor)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isCurrent()) return
      core.fail(failure, named)
      const hasStillFailed = core.guard()
      if (failure.isServerAway) void betterMoment().then(() => hasStillFailed() && void this.reopen())
    }
  }

  /**
   * Takes the directory from the device where that will do. Returns whether it is new, or null when there is nothing to
   * read.
   */
  private async openDirectory(
    wantedChapterId: string | null,
    freshDirectory: boolean,
    isCurrent: () => boolean,
  ): Promise<boolean | null> {
    const { source } = this.core
    const kept = freshDirectory ? null : await source.keptWork()
    const isEnough = kept?.value.chapters.some(({ chapterId }) => !wantedChapterId || chapterId === wantedChapterId)
    if (kept && isEnough && isCurrent()) return this.core.openWork(kept.value) ? kept.isFresh : null
    // The chapter is asked for at the same time, if it is known already.
    if (wantedChapterId) source.expect(wantedChapterId)
    const work = await source.fetchWork()
    return isCurrent() && this.core.openWork(work) ? true : null
  }

  /** The place as far as the work still has it. Who comes from a preview goes on behind it, unless they have read further. */
  private choose(wanted: ReaderPlace | null): ReaderPlace | null {
    const { directory, work } = this.core
    const isThere = wanted !== null && directory.positionOf(wanted.chapterId) >= 0
    if (wanted && !isThere && this.route?.chapterId === wanted.chapterId) throw denied('not_found')
    const { nextAnchor, chapterId } = this.route ?? {}
    const preview = nextAnchor && !chapterId && directory.positionOf(nextAnchor.chapterId) >= 0 ? nextAnchor : null
    const place = isThere ? wanted : null
    if (preview) return this.further(place, { chapterId: preview.chapterId, spot: readerSpotOfTrial(preview) })
    const start = work.peek()?.defaultStartChapterId
    return place ?? (start ? { chapterId: start, spot: 'start' } : null)
  }

  private further(a: ReaderPlace | null, b: ReaderPlace): ReaderPlace {
    const order = a ? this.core.directory.positionOf(a.chapterId) - this.core.directory.positionOf(b.chapterId) : -1
    if (!a || order < 0) return b
    return order > 0 ? a : { chapterId: b.chapterId, spot: furtherSpot(a.spot, b.spot) }
  }

  private get routePlace(): ReaderPlace | null {
    const { chapterId, anchor, bookmarkPosition, showComments } = this.route ?? {}
    if (!chapterId) return null
    const spot = bookmarkPosition ? readerSpotOfBookmark(bookmarkPosition) : anchor
    return { chapterId, spot: spot ?? (showComments ? 'end' : 'start') }
  }

  /** None when the server can't be asked. */
  private async askHistory(): Promise<readonly ReaderReadingHistoryItem[] | null> {
    try {
      return await this.history.list(historyLength).ask()
    } catch (thrown) {
      developerLog('ReaderOpening', 'the last place on other devices is not known', asFailure(thrown))
      return null
    }
  }

  /** For a work that this device hasn't seen yet. */
  private async fromElsewhere(history: Promise<readonly ReaderReadingHistoryItem[] | null> | null) {
    if (!history) return null
    const items = await Promise.race([history, new Promise<null>((resolve) => setTimeout(resolve, patience, null))])
    return items && this.read(items)
  }

  /** The reader has the text already. As long as they look at its first page, a newer place still counts. */
  private async follow(
    history: Promise<readonly ReaderReadingHistoryItem[] | null>,
    last: ReaderLastPlace | null,
    isCurrent: () => boolean,
    /** Whoever comes from there is only led further on. */
    preview: ReaderTrialNextAnchor | null = null,
  ): Promise<void> {
    const { directory } = this.core
    const items = await history
    if (!items || !isCurrent() || !this.isUnsure.peek()) return
    const place = await this.read(items)
    if (!isCurrent() || !this.isUnsure.peek()) return
    const item = items.find(({ workId }) => workId === this.core.workId)
    const isFurther = !preview || directory.positionOf(place?.chapterId) > directory.positionOf(preview.chapterId)
    if (place && item && isFurther && (!last || this.isNews(item, last))) await this.core.goTo(place)
    if (this.isTold && isCurrent()) this.unsureAt.value = null
  }

  /** Where the account has read last, as the server tells. */
  private async read(items: readonly ReaderReadingHistoryItem[]): Promise<ReaderPlace | null> {
    const item = items.find(({ workId }) => workId === this.core.workId)
    // A full list may only have forgotten the work.
    if (item || items.length < historyLength) this.isTold = true
    if (!item?.chapterId) return null
    const { directory } = this.core
    // The chapter may be newer than the directory that the device has, or be gone.
    if (directory.positionOf(item.chapterId) < 0) await this.core.refreshWork()
    if (directory.positionOf(item.chapterId) < 0) return null
    const { share } = this.shareOf(item)
    return { chapterId: item.chapterId, spot: readerSpotAtShare(share) }
  }

  private shareOf({ chapterId, progressRatio }: ReaderReadingHistoryItem) {
    return { chapterId, share: progressRatio === null ? 0 : this.core.directory.shareOf(chapterId, progressRatio) }
  }

  /**
   * Whether another device was there since, as what this one has said itself is no news. The server may measure a place of
   * a translation in another text. Where its answer to this device got lost, what it learned in that moment is taken for
   * this device's word.
   */
  private isNews(item: ReaderReadingHistoryItem, last: ReaderLastPlace): boolean {
    const told = this.shareOf(item)
    if ([last, last.sent, last.underWay].some((own) => isSameShare(own, told))) return false
    const toldAfter = (item.updatedAt?.getTime() ?? 0) - last.savedAt
    const isToldOf = [last, last.underWay].some((own) => own?.chapterId === told.chapterId)
    const isOwnWord = !last.isSent && isToldOf && this.core.chapter.peek()?.mode !== 'source'
    return toldAfter > (isOwnWord ? sameMoment : 0)
  }
}

const placeOf = ({ chapterId, anchor, isFinished }: ReaderLastPlace): ReaderPlace => {
  const isStart = anchor.paragraphIndex === 0 && anchor.charStart === 0
  return { chapterId, isFinished, spot: isFinished ? 'end' : isStart ? 'start' : anchor }
}

/** Whoever comes from a preview that went as far as the trial does stands at its end. */
function isBehindTrial(anchor: ReaderTrialNextAnchor, chapter: ReaderChapterResponse | null): boolean {
  const end = chapter?.trialEnd
  if (!end || !isTrialChapter(chapter) || anchor.chapterId !== chapter.chapterId) return false
  if (end.chapterId !== anchor.chapterId || anchor.paragraphIndex < end.paragraphIndex) return false
  return (
    anchor.paragraphIndex > end.paragraphIndex || anchor.charOffset >= (end.charEndOffset ?? Number.POSITIVE_INFINITY)
  )
}

/** Which of two places lies further can be said once the text is there. */
const furtherSpot =
  (a: ReaderSpot, b: ReaderSpot): ReaderSpot =>
  (chapter) => {
    const [first, second] = [a, b].map((spot) => (typeof spot === 'function' ? spot(chapter) : spot)) as [
      ReaderKnownSpot,
      ReaderKnownSpot,
    ]
    return offsetAt(first, chapter) > offsetAt(second, chapter) ? first : second
  }

function offsetAt(spot: ReaderKnownSpot, chapter: ReaderText): number {
  if (spot === 'start') return 0
  return spot === 'end' ? readerBodyLength(chapter) : readerOffsetOf(chapter, spot)
}
