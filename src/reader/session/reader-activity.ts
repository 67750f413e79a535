import { presentAccount } from '../../core/present-account'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { isReaderScrollPage } from '../engine/body/body-slot'
import type { OpenBook } from './open-book'
import { readerOffsetOf } from './reader-place'
import { type ReadingPosition, type ReadingSegment, ReadingSegments } from './reading-segments'

const second = 1000
const day = 24 * 60 * 60 * second

interface ActivityOptions {
  readonly bookId: string
  /** Somebody can see the text. */
  readonly isInSight: () => boolean
  /** Something has to be decided before reading can go on. */
  readonly isPaused?: () => boolean
  /** Tells the server of a stretch of reading. */
  readonly send: (event: ReadingSegment) => Promise<void>
}

/** Looks once a second whether somebody reads, and tells the server how long they did. */
export class ReaderActivity {
  private readonly times = new Map<string, number>()
  private readonly segments: ReadingSegments
  /** Whoever opens a book begins to read without touching anything. */
  private hasBegun = false

  constructor(
    private readonly core: OpenBook,
    private readonly options: ActivityOptions,
  ) {
    this.segments = new ReadingSegments(options.bookId, {
      send: async (event, account) => {
        if (account === presentAccount()) await options.send(event)
      },
      onActive: (chapterId, time) => this.times.set(chapterId, (this.times.get(chapterId) ?? 0) + time),
    })
    core.watch(presentAccount, this.startOver)
    core.watch(() => core.pages.moves.value, this.noteInteraction)
    core.onClose(listenToLifecycle({ paused: this.look, resumed: this.look }))
    const timer = setInterval(this.look, second)
    document.addEventListener('pointerdown', this.noteInteraction, { passive: true })
    core.onClose(() => {
      clearInterval(timer)
      document.removeEventListener('pointerdown', this.noteInteraction)
      this.segments.sample(null, { isVisible: false })
      void this.segments.close()
    })
  }

  /** In milliseconds; a day at most. Undefined for a chapter that nobody has read. */
  timeIn = (chapterId: string): number | undefined => {
    const time = this.times.get(chapterId)
    return time && Math.min(time, day)
  }

  private readonly startOver = () => {
    this.segments.startOver()
    this.times.clear()
    this.hasBegun = false
  }

  private readonly look = () => this.sample(false)

  private readonly noteInteraction = () => this.sample(true)

  private sample(hasInteracted: boolean) {
    const isVisible = this.options.isInSight()
    const isPaused = isVisible && this.options.isPaused?.() === true
    const position = this.position()
    const begins = !this.hasBegun && isVisible && !isPaused && position !== null
    if (begins) this.hasBegun = true
    this.segments.sample(position, { isVisible, isPaused, hasInteracted: isVisible && (hasInteracted || begins) })
  }

  private position(): ReadingPosition | null {
    const { pages, isLoading, failure } = this.core
    const [position, chapter] = [pages.position.peek(), pages.chapter.peek()]
    if (!position || !chapter?.locale || isLoading.peek() || failure.peek()) return null
    const isScroll = isReaderScrollPage(pages.location.peek()?.page)
    return {
      chapterId: position.chapterId,
      locale: chapter.locale,
      moveKind: pages.wasBrought ? 'jump' : isScroll ? 'scroll' : 'page',
      offset: readerOffsetOf(chapter, position.anchor),
      account: presentAccount(),
    }
  }
}
