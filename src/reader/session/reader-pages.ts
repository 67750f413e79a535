import { batch, computed, type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { onChange } from '../../core/on-change'
import { inSpareFrame } from '../../platform/spare-frames'
import { VarnelWebDeferredFonts } from '../../ui/type/deferred-fonts'
import { isReaderScrollPage } from '../engine/body/body-slot'
import { ReaderPager } from '../engine/body/reader-pager'
import type { ReaderScrollPlace } from '../engine/body/scroll-place'
import type { ReaderScrollJump } from '../engine/body/scroll-slot'
import { ReaderSelection } from '../engine/selection/reader-selection'
import {
  ReaderChapterSequence,
  type ReaderChapterSlice,
  type ReaderSequenceLocation,
} from '../engine/values/chapter-sequence'
import { ReaderPageAnchor } from '../engine/values/page-anchor'
import type { ReaderText } from '../engine/values/reader-text'
import { ReaderTextMetrics } from '../engine/values/text-metrics'
import { ReaderTextPage } from '../engine/values/text-page'
import { ChapterLayout, type ChapterLayoutOptions, isLaidOut, knownSpot, pageOfSpot } from './chapter-layout'
import type { ReaderKnownSpot, ReaderPlace, ReaderPosition } from './reader-place'
import { ReaderStanding } from './reader-standing'

type Pages = readonly ReaderTextPage[]

/**
 * The chapters that are open, as pages, and where the reader stands in them. Pages come in steps, and come anew with every
 * other size of text or screen: a place that is wanted stays wanted until its page is there, and is kept to the very words
 * until the reader moves.
 */
export class ReaderPages<Chapter extends ReaderText = ReaderChapterResponse> {
  /** The number of the page in view is here and nowhere else. */
  readonly pager = new ReaderPager()
  readonly selection = new ReaderSelection()
  private readonly sequence = signal<ReaderChapterSequence<Chapter>>([])
  private readonly standing = new ReaderStanding()
  /** Turns to pages that are still to come: each is tried again when there are more. */
  private turnsAhead: (() => void)[] = []
  private readonly moveCount = signal(0)
  /** True while `goTo` turns the page: that turn isn't one by which the reader reads on. */
  private leading = false
  private metrics: ReaderTextMetrics | null = null
  private running = new AbortController()
  private underWay = 0
  private hasNewLetters = false
  readonly layout: ChapterLayout
  private readonly stopListening: () => void
  private callOff = () => {}

  constructor(options?: ChapterLayoutOptions) {
    this.layout = new ChapterLayout(options)
    this.stopListening = onChange(() => VarnelWebDeferredFonts.arrivals.value, this.meetLetters)
  }

  get chapters(): ReadonlySignal<ReaderChapterSequence<Chapter>> {
    return this.sequence
  }

  get scrollJump(): ReadonlySignal<ReaderScrollJump | null> {
    return this.standing.scrollJump
  }

  /** Rises whenever the reader goes somewhere: by finger, key, bar or directory. Not when pages come anew. */
  get moves(): ReadonlySignal<number> {
    return this.moveCount
  }

  get isLeading(): boolean {
    return this.leading
  }

  /** Whether the reader was brought to where they are, and has not turned or scrolled since. */
  get wasBrought(): boolean {
    return this.standing.place !== null
  }

  readonly location: ReadonlySignal<ReaderSequenceLocation<Chapter> | null> = computed(() =>
    ReaderChapterSequence.locate(this.sequence.value, this.pager.index.value),
  )

  /** The chapter in view. */
  readonly chapter: ReadonlySignal<Chapter | null> = computed(() => this.location.value?.slice.item ?? null)

  /** Where the reader is; none while the page they want isn't there. */
  readonly position: ReadonlySignal<ReaderPosition | null> = computed(() =>
    this.standing.positionOn(this.location.value),
  )

  /** How many pages can be turned to: behind those of a chapter that are still to come, quick fingers would skip them. */
  readonly count: ReadonlySignal<number> = computed(() => {
    const sequence = this.sequence.value
    const { slice } = this.location.value ?? {}
    const lacksPages = slice && !isLaidOut(slice.item, slice.pages) && !this.awaitsEnd
    const end = lacksPages ? sequence.indexOf(slice) + 1 : sequence.length
    return Math.max(1, ReaderChapterSequence.startOf(sequence, end))
  })

  readonly pageAt = (index: number): ReaderTextPage | null => ReaderChapterSequence.pageAt(this.sequence.value, index)

  /** Whether a place in the chapter in view is on the page in view; in a scroll, whether it is at its top. */
  isInView(anchor: ReaderPageAnchor): boolean {
    const { slice, page, localIndex } = this.location.value ?? {}
    if (!slice || !page) return false
    if (!isReaderScrollPage(page)) return ReaderTextPage.indexForAnchor(slice.pages, anchor) === localIndex
    const position = this.position.value
    return position !== null && ReaderPageAnchor.isSame(position.anchor, anchor)
  }

  find = (chapterId: string): Chapter | null => this.sliceOf(chapterId)?.item ?? null

  /** The text on a chapter's pages, to which its marks belong: after a change it stands until the new pages are there. */
  readonly textShown = (chapterId: string): Chapter | undefined => {
    const slice = this.sequence.value.find((other) => other.chapterId === chapterId)
    return slice?.former ?? slice?.item
  }

  /** Prepares the typeface of a text that will soon be shown, with some words that are known already. */
  expect(words: string, locale: string | null): void {
    if (this.metrics && this.sequence.peek().length === 0) this.layout.warmUp(this.metrics, words, locale)
  }

  /** What is shown of a chapter that the server has sent. Whoever knows other wordings puts them in. */
  present(chapter: Chapter): Chapter {
    return chapter
  }

  /** Puts a chapter in the place of all others. */
  open(answer: Chapter, place: Omit<ReaderPlace, 'chapterId'>): void {
    const chapter = this.present(answer)
    const { chapterId } = chapter
    this.selection.clearIfAny()
    this.standing.clear()
    batch(() => {
      this.sequence.value = [{ chapterId, item: chapter, pages: [] }]
      this.want({ ...place, chapterId })
      this.pager.jumpTo(0)
      this.moveCount.value++
    })
    void this.layOutAll()
  }

  /** Puts a chapter before or behind those that are there. The page in view stays where it is. */
  add(answer: Chapter, side: 'before' | 'behind'): void {
    const chapter = this.present(answer)
    const slice = { chapterId: chapter.chapterId, item: chapter, pages: [] }
    batch(() => {
      this.sequence.value = side === 'before' ? [slice, ...this.sequence.value] : [...this.sequence.value, slice]
      if (side === 'before') this.pager.renumber(1)
    })
    void this.layOut(chapter, this.running.signal)
  }

  /** Lets chapters go that are further from the one in view than so many before and behind it. */
  keepAround(before: number, behind: number): void {
    const sequence = this.sequence.peek()
    const inView = sequence.findIndex(({ chapterId }) => chapterId === this.location.peek()?.slice.chapterId)
    const first = Math.max(inView - before, 0)
    if (inView < 0 || (first === 0 && sequence.length <= inView + behind + 1)) return
    batch(() => {
      this.sequence.value = sequence.slice(first, inView + behind + 1)
      this.pager.renumber(-ReaderChapterSequence.startOf(sequence, first))
    })
  }

  /** Another text for a chapter that is here. The reader stays at the same words, or goes to the named ones. */
  replace(answer: Chapter, spot?: ReaderPlace['spot']): void {
    const chapter = this.present(answer)
    const { chapterId } = chapter
    const isInView = this.location.peek()?.slice.chapterId === chapterId
    const isEmpty = chapter.paragraphs.length === 0
    batch(() => {
      if (isInView && spot) this.want({ chapterId, spot })
      else if (isInView) this.standing.hold(this.position.peek())
      this.sequence.value = this.sequence.value.map((slice) => {
        if (slice.chapterId !== chapterId) return slice
        const pages = isEmpty ? [] : slice.pages
        return { chapterId, item: chapter, pages, former: pages.length > 0 ? (slice.former ?? slice.item) : undefined }
      })
      // Its later pages are gone, and with them would be the chapter.
      if (isInView && isEmpty) this.pager.jumpTo(ReaderChapterSequence.startOfChapter(this.sequence.value, chapterId))
    })
    if (isInView) this.selection.clearIfAny()
    void this.layOut(chapter, this.running.signal)
  }

  /** Goes to a place in a chapter if that is open; returns whether it is. */
  goTo(place: ReaderPlace): boolean {
    const slice = this.sliceOf(place.chapterId)
    if (!slice) return false
    const start = ReaderChapterSequence.startOfChapter(this.sequence.peek(), place.chapterId)
    const spot = knownSpot(place, slice.item)
    const page = pageOfSpot(spot, slice.item, slice.pages)
    batch(() => {
      // The turn is reported at once and forgets the wanted place, which is therefore set after it.
      this.leading = true
      if (page !== null) void this.pager.turnTo(start + page)
      else if (slice !== this.location.peek()?.slice) this.pager.jumpTo(start)
      this.leading = false
      this.want(place)
      this.moveCount.value++
      if (spot && page !== null) this.standing.arrive(spot, isReaderScrollPage(slice.pages[0]))
    })
    return true
  }

  /** Nothing is open any more. Returns a function that takes it back, as long as nothing else has been opened. */
  clear(): () => void {
    const [sequence, index] = [this.sequence.peek(), this.pager.index.peek()]
    const takeBackStanding = this.standing.clear()
    this.running.abort()
    this.selection.clearIfAny()
    batch(() => {
      this.sequence.value = []
      this.pager.jumpTo(0)
    })
    return () => {
      batch(() => {
        this.sequence.value = sequence
        this.pager.jumpTo(index)
        takeBackStanding()
      })
      void this.layOutAll()
    }
  }

  close(): void {
    this.hasNewLetters = false
    this.callOff()
    this.running.abort()
    this.stopListening()
  }

  readonly updateMetrics = (metrics: ReaderTextMetrics): void => {
    if (this.metrics && ReaderTextMetrics.equals(metrics, this.metrics)) return
    this.metrics = metrics
    void this.layOutAll()
  }

  /** The reader has turned to another page. */
  readonly changePage = (index: number): void => {
    this.turnsAhead = []
    const location = ReaderChapterSequence.locate(this.sequence.peek(), index)
    batch(() => {
      this.standing.move(location?.page?.chapterId)
      // Whoever turns back comes to a chapter's last page, also when that is still to come.
      if (location && hasMoreToCome(location) && this.pager.hasTurnedBack && !this.leading) {
        const { chapterId, item } = location.slice
        this.want({ chapterId, spot: 'end', isTurnedTo: true })
        // They would take the last of the pages that are there for it, and turn on back from there.
        this.sequence.value = this.sequence.value.map((slice) =>
          slice === location.slice ? { chapterId, item, pages: [] } : slice,
        )
        this.pager.renumber(-location.localIndex)
      }
      this.moveCount.value++
    })
  }

  readonly scrollTo = (index: number, place: ReaderScrollPlace): void => {
    if (index === this.pager.index.peek() && this.standing.scroll(place)) this.moveCount.value++
  }

  /**
   * Turns to the page before (-1) or behind (1); returns whether there is one, now or soon. `again` is what the reader did,
   * for when that turns out to have led out of the chapter.
   */
  turn(step: 1 | -1, again: () => void = () => this.turn(step)): boolean {
    const location = this.location.peek()
    const isTowardsThem = this.awaitsEnd ? step < 0 : step > 0
    if (location && hasMoreToCome(location) && isTowardsThem) {
      // Without waiting for them, quick fingers would skip them.
      if (step > 0 && location.page) this.turnsAhead.push(again)
      return true
    }
    const index = this.pager.index.peek() + step
    if (index < 0 || index >= ReaderChapterSequence.length(this.sequence.peek())) return false
    const page = this.pageAt(index)
    void this.pager.turnTo(index)
    // A scroll stands where the reader has left it. Who reads on comes to a chapter's start, who goes back to its end.
    if (page && isReaderScrollPage(page)) this.standing.requestJump(page.chapterId, step > 0 ? 'start' : 'end')
    return true
  }

  /** The reader has come to the last word of the chapter in view. */
  finish(): void {
    const chapterId = this.location.peek()?.slice.chapterId
    if (!chapterId) return
    batch(() => {
      this.want({ chapterId, spot: 'end', isFinished: true })
      this.standing.arrive('end', false)
      this.moveCount.value++
    })
  }

  /** Whoever has turned back waits for a chapter's last page: what is still to come lies before it, and nothing behind. */
  private get awaitsEnd(): boolean {
    return this.standing.place?.spot === 'end'
  }

  private sliceOf = (chapterId: string): ReaderChapterSlice<Chapter> | undefined =>
    this.sequence.peek().find((slice) => slice.chapterId === chapterId)

  private want(place: ReaderPlace) {
    this.turnsAhead = []
    this.standing.want(place)
  }

  /**
   * Lays out anew what was measured without them. On a slow line letters go on arriving for many seconds: if each began the
   * work again, no chapter would ever come to its last page.
   */
  private readonly meetLetters = () => {
    this.hasNewLetters = this.underWay > 0
    const isProvisional = this.sequence.peek().some(({ item }) => this.layout.isProvisional(item))
    if (this.hasNewLetters || !isProvisional) return
    // Several texts may be open, and all hear of the letters at the same moment.
    this.callOff()
    this.callOff = inSpareFrame(() => void this.layOutAll())
  }

  private async untilDone(work: () => Promise<void>) {
    this.underWay++
    try {
      await work()
    } finally {
      this.underWay--
      if (this.underWay === 0 && this.hasNewLetters) this.meetLetters()
    }
  }

  /** The chapter being read comes first, and keeps its old pages until the wanted one is there. */
  private layOutAll() {
    this.running.abort()
    this.running = new AbortController()
    const { signal } = this.running
    this.standing.hold(this.position.peek())
    const inView = this.chapter.peek()
    const others = this.sequence.peek().map(({ item }) => item)
    return this.untilDone(async () => {
      if (inView) await this.layOut(inView, signal)
      for (const chapter of others) if (chapter !== inView) await this.layOut(chapter, signal)
    })
  }

  private layOut(chapter: Chapter, signal: AbortSignal) {
    return this.untilDone(() => this.putPages(chapter, signal))
  }

  private async putPages(chapter: Chapter, signal: AbortSignal) {
    if (!this.metrics) return
    const isAwaited = () => this.chapter.peek() === chapter && !this.location.peek()!.page
    const wasAwaited = isAwaited()
    // Its letters may have taken a while, and the reader may have turned back meanwhile.
    const isUrgent = () => wasAwaited && isAwaited()
    let given: Pages = []
    const isEnough = (pages: Pages) => {
      const { slice, localIndex } = this.location.peek() ?? {}
      if (slice?.item !== chapter || pages.length <= given.length) return false
      // Whoever has come to the last of them waits for more.
      const isWaiting = slice.pages !== given || localIndex === given.length - 1
      return isWaiting && pageOfSpot(this.goal(chapter), chapter, pages) !== null
    }
    for await (const pages of this.layout.run(chapter, this.metrics, { signal, isEnough, isUrgent })) {
      given = pages
      // Only what is in view waits for the finger: others come and go beside it.
      if (this.location.peek()?.page && this.chapter.peek() === chapter) await this.pager.settled()
      if (signal.aborted || this.find(chapter.chapterId) !== chapter) return
      this.show(chapter, pages)
    }
  }

  /** Where the reader is to find themselves among new pages of the chapter in view. */
  private goal(chapter: Chapter): ReaderKnownSpot | null {
    const { place } = this.standing
    return place ? knownSpot(place, chapter) : (this.position.peek()?.anchor ?? 'start')
  }

  /** Puts a chapter's pages in the place of its old ones, and the reader at the words where they were. */
  private show(chapter: Chapter, pages: Pages) {
    const { chapterId } = chapter
    const location = this.location.peek()
    if (!location) return
    const inView = location.slice.chapterId
    const isInView = inView === chapterId
    const goal = this.goal(chapter)
    const page = isInView ? pageOfSpot(goal, chapter, pages) : location.localIndex
    // What is in view stays until the wanted page is there.
    if (page === null) return
    // Chapters laid out for turning can't be scrolled, and the other way round.
    const fits = (other: Pages) => isReaderScrollPage(other[0]) === isReaderScrollPage(pages[0])
    batch(() => {
      this.sequence.value = this.sequence.value.map((slice) => {
        if (slice.chapterId === chapterId) return { chapterId, item: chapter, pages }
        return fits(slice.pages) ? slice : { ...slice, pages: [] }
      })
      const next = ReaderChapterSequence.startOfChapter(this.sequence.value, inView) + page
      if (!isInView) return this.pager.renumber(next - this.pager.index.peek())
      this.pager.jumpTo(next)
      if (goal) this.standing.arrive(goal, isReaderScrollPage(pages[0]))
    })
    if (isInView) for (const turn of this.turnsAhead.splice(0)) turn()
  }
}

/** Whether pages of the same chapter are on their way that belong behind this one. */
const hasMoreToCome = ({ slice: { item, pages }, localIndex }: ReaderSequenceLocation<ReaderText>) =>
  localIndex >= pages.length - 1 && !isLaidOut(item, pages)
