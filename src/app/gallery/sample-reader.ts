import { batch, signal } from '@preact/signals'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { isReaderScrollPage } from '../../reader/engine/body/body-slot'
import { ReaderPager } from '../../reader/engine/body/reader-pager'
import type { ReaderScrollPlace } from '../../reader/engine/body/scroll-place'
import type { ReaderScrollJump } from '../../reader/engine/body/scroll-slot'
import { browserTextLayout } from '../../reader/engine/layout/browser-text-layout'
import { ReaderIncrementalChapterPaginator } from '../../reader/engine/pagination/incremental-paginator'
import { ReaderIncrementalScrollPage } from '../../reader/engine/pagination/incremental-scroll-page'
import { paginateInFrames } from '../../reader/engine/pagination/paginate-in-frames'
import { ReaderSelection } from '../../reader/engine/selection/reader-selection'
import { prepareReaderChapter } from '../../reader/engine/typography/chapter-preparation'
import { ReaderChapterHeading } from '../../reader/engine/values/chapter-heading'
import { ReaderChapterSequence, type ReaderSequenceLocation } from '../../reader/engine/values/chapter-sequence'
import { ReaderTextMetrics } from '../../reader/engine/values/text-metrics'
import { ReaderTextPage } from '../../reader/engine/values/text-page'
import type { ReaderFontFamily } from '../../reader/look/reading-options'
import { readerTextStyle } from '../../reader/look/reading-text-style'
import { VarnelWebDeferredFonts } from '../../ui/type/deferred-fonts'

interface Place {
  readonly chapterId: string
  /** None in a chapter without pages, where a page may still be wanted by its number. */
  readonly anchor: ReaderScrollPlace | null
  readonly page: number
}

/** A reader without a server behind it: some chapters in a row, and a place in them that survives every new layout. */
export class SampleReader {
  readonly pager = new ReaderPager()
  readonly selection = new ReaderSelection()
  readonly chapters = signal<ReaderChapterSequence<ReaderChapterResponse>>([])
  readonly scrollJump = signal<ReaderScrollJump | null>(null)
  private metrics: ReaderTextMetrics | null = null
  private running = new AbortController()
  /** The family whose letters were fetched for a chapter. */
  private readonly prepared = new Map<ReaderChapterResponse, ReaderFontFamily>()
  private lacksLetters = false
  /** Where the reader was when the layout began to change; kept until they move. */
  private kept: Place | null = null
  private scrolledTo: ReaderScrollPlace | null = null
  private broughtTo: ReaderScrollPlace | null = null

  constructor() {
    // What was measured in a stand-in for letters that were on their way may have taken other room.
    VarnelWebDeferredFonts.arrivals.subscribe(() => {
      if (this.lacksLetters) void this.layOutAll()
    })
  }

  get location(): ReaderSequenceLocation<ReaderChapterResponse> | null {
    return ReaderChapterSequence.locate(this.chapters.value, this.pager.index.value)
  }

  readonly pageAt = (index: number): ReaderTextPage | null => ReaderChapterSequence.pageAt(this.chapters.value, index)

  open(chapter: ReaderChapterResponse, page: number) {
    const { chapterId } = chapter
    this.scrolledTo = null
    this.kept = { chapterId, anchor: null, page }
    // Nobody knows any more what could be done with words of the last one.
    this.selection.clearIfAny()
    batch(() => {
      this.chapters.value = [{ chapterId, item: chapter, pages: [] }]
      this.pager.jumpTo(0)
    })
    void this.layOutAll()
  }

  /** Puts a chapter before or behind those that are there. The page in view stays where it is. */
  async add(chapter: ReaderChapterResponse, isEarlier: boolean) {
    const slice = { chapterId: chapter.chapterId, item: chapter, pages: [] }
    batch(() => {
      this.chapters.value = isEarlier ? [slice, ...this.chapters.value] : [...this.chapters.value, slice]
      if (isEarlier) this.pager.renumber(1)
    })
    await this.layOut(chapter, this.running.signal)
  }

  readonly updateMetrics = (metrics: ReaderTextMetrics) => {
    if (this.metrics && ReaderTextMetrics.equals(metrics, this.metrics)) return
    this.metrics = metrics
    void this.layOutAll()
  }

  readonly changePage = (index: number) => {
    this.kept = this.scrolledTo = this.broughtTo = null
    if (this.scrollJump.value?.chapterId !== this.pageAt(index)?.chapterId) this.scrollJump.value = null
  }

  readonly scrollTo = (index: number, anchor: ReaderScrollPlace) => {
    if (index !== this.pager.index.value) return
    // The first report tells where a new layout brought the same words; only another one means that the reader moved.
    this.broughtTo ??= anchor
    if (this.broughtTo.paragraphIndex === anchor.paragraphIndex && this.broughtTo.charStart === anchor.charStart) return
    this.kept = null
    this.scrolledTo = anchor
  }

  readonly nextPage = () => this.turnTo(this.pager.index.value + 1)

  readonly previousPage = () => {
    const index = this.pager.index.value - 1
    const page = this.pageAt(index)
    // Whoever goes back to a chapter that is read as a scroll comes to its end.
    if (page?.isChapterEnd) this.requestJump(page.chapterId, { paragraphIndex: 0, charStart: 0 }, true)
    this.turnTo(index)
  }

  private turnTo(index: number) {
    if (index >= 0 && index < ReaderChapterSequence.length(this.chapters.value)) void this.pager.turnTo(index)
  }

  /** The chapter being read comes first, and keeps its old pages until all new ones are there. */
  private async layOutAll() {
    this.running.abort()
    this.running = new AbortController()
    const { signal } = this.running
    const inView = this.location?.slice.item
    // A page that is wanted by its number has a place in the text once all pages are there.
    const hasPages = this.location?.slice.pages.at(-1)?.isChapterEnd
    if (!this.kept || (hasPages && !this.kept.anchor)) this.kept = this.place
    const others = this.chapters.value.map(({ item }) => item).filter((item) => item !== inView)
    for (const chapter of inView ? [inView, ...others] : others) await this.layOut(chapter, signal)
  }

  private async layOut(chapter: ReaderChapterResponse, signal: AbortSignal) {
    const metrics = this.metrics
    if (!metrics || signal.aborted) return
    const { fontFamily } = metrics.readingOptions
    if (this.prepared.get(chapter) !== fontFamily && !(await prepareReaderChapter(chapter, fontFamily))) {
      this.lacksLetters = true
    }
    this.prepared.set(chapter, fontFamily)
    if (signal.aborted) return
    const { chapterId, locale, paragraphs, inlineAnnotations: annotations, footnotes } = chapter
    const text = { chapterId, paragraphs, annotations, footnotes, heading: ReaderChapterHeading.of(chapter) }
    // Each chapter may be in another language here.
    const baseStyle = readerTextStyle(metrics.readingOptions, locale)
    const own = ReaderTextMetrics.forLocale({ ...metrics, baseStyle }, locale)
    const isScroll = own.readingOptions.pageTurn === 'scroll'
    const Layout = isScroll ? ReaderIncrementalScrollPage : ReaderIncrementalChapterPaginator
    const work = new Layout(text, own, browserTextLayout)
    if (
      work instanceof ReaderIncrementalChapterPaginator &&
      this.location?.slice.item === chapter &&
      !this.location.page
    ) {
      // Nothing to see yet: the first page doesn't wait for the others.
      work.step(1)
      this.show(chapterId, work.pages)
    }
    const isComplete = await paginateInFrames(work, signal)
    await this.pager.settled()
    if (isComplete && !signal.aborted) this.show(chapterId, work.pages)
  }

  /** Puts a chapter's pages in the place of its old ones, and the reader at the words where they were. */
  private show(chapterId: string, pages: readonly ReaderTextPage[]) {
    const place = this.kept ?? this.place
    const isInView = place?.chapterId === chapterId
    const index = this.pager.index.value
    const page = isInView ? pageOf(place, pages) : (this.location?.localIndex ?? 0)
    if (isInView) this.broughtTo = null
    // Chapters laid out for turning can't be scrolled, and the other way round.
    const fits = (other: readonly ReaderTextPage[]) => isReaderScrollPage(other[0]) === isReaderScrollPage(pages[0])
    batch(() => {
      this.chapters.value = ReaderChapterSequence.remap(this.chapters.value, (slice) => {
        if (slice.chapterId === chapterId) return pages
        return fits(slice.pages) ? slice.pages : []
      })
      if (!place) return
      const next = ReaderChapterSequence.startOfChapter(this.chapters.value, place.chapterId) + page
      if (isInView) this.pager.jumpTo(next)
      else this.pager.renumber(next - index)
      if (isInView && place.anchor) this.requestJump(chapterId, place.anchor, false)
    })
  }

  private get place(): Place | null {
    const { location } = this
    if (!location) return null
    const { slice, page, localIndex } = location
    return {
      chapterId: slice.chapterId,
      anchor: this.scrolledTo ?? (page && ReaderTextPage.anchor(page)),
      page: localIndex,
    }
  }

  private requestJump(chapterId: string, anchor: ReaderScrollPlace, toEnd: boolean) {
    this.scrollJump.value = { chapterId, anchor, toEnd, token: (this.scrollJump.value?.token ?? 0) + 1 }
  }
}

const pageOf = ({ anchor, page }: Place, pages: readonly ReaderTextPage[]): number =>
  anchor ? ReaderTextPage.indexForAnchor(pages, anchor) : Math.min(page, Math.max(pages.length - 1, 0))
