import { computed, type ReadonlySignal, type Signal, signal } from '@preact/signals'
import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import { readerChapterApi } from '../../../api/reader/reader-chapter-api'
import type { ReaderWorkCardResponse } from '../../../api/works/reader-work'
import { ReaderWorkTrialResponse } from '../../../api/works/reader-work-trial'
import { ReaderRouteArgs } from '../../../common/route-arguments/reader-route-args'
import { developerLog } from '../../../core/developer-log'
import type { Latest } from '../../../core/latest'
import { onChange } from '../../../core/on-change'
import { find } from '../../../core/registry'
import { BackendApiError } from '../../../net/backend-api-error'
import { ReaderTextMetrics } from '../../../reader/engine/values/text-metrics'
import { isLaidOut } from '../../../reader/session/chapter-layout'
import { denied, isDenial } from '../../../reader/session/reader-access'
import { ReaderPages } from '../../../reader/session/reader-pages'
import { TrialHeaderRoom } from './header-room'
import { isSameTrialChapter, trialChapterOf } from './trial-text'

/** How long an opening is shown without asking for it again, in milliseconds. */
const freshFor = 30 * 60 * 1000
/** How long the number of pages waits for late letters, in milliseconds. */
const lettersTime = 3000
const anyEdition = { mode: null, locale: null }

/** What the developer log says of a failure. */
type Step = 'chapter' | 'chapter prefetch' | 'chapter-recheck'

const isClosed = ({ chapters }: ReaderWorkTrialResponse) => chapters.some((chapter) => chapter.isClosed)

interface HomeTrialOptions {
  readonly loads: Latest
  /** Ends when no finger moves the cards. */
  readonly rest: () => Promise<void>
  readonly isInView: () => boolean
}

/** The opening of one work in the feed: fetched, made into pages, and where the reader is in it. */
export class HomeTrial {
  private readonly chapters = find(readerChapterApi)
  readonly pages: ReaderPages
  /** The reader wants to go on where the opening ends. */
  readonly isAtEnd = signal(false)
  private readonly answer = signal<ReaderWorkTrialResponse | null>(null)
  private readonly card: Signal<ReaderWorkCardResponse>
  readonly header: TrialHeaderRoom
  /** What its text is laid out for, as far as that is known. */
  metrics: ReaderTextMetrics | null = null
  private firstChapterId = ''
  private fetchedAt = Number.NEGATIVE_INFINITY
  private readonly stopListening: () => void
  /** Letters that haven't come by now may never do. */
  private readonly hasWaited = signal(false)
  private waiting: ReturnType<typeof setTimeout> | undefined

  constructor(
    work: ReaderWorkCardResponse,
    private readonly options: HomeTrialOptions,
  ) {
    this.card = signal(work)
    this.header = new TrialHeaderRoom(this.card)
    this.pages = new ReaderPages({
      firstPageInsetOf: (chapterId) => (chapterId === this.firstChapterId ? this.header.room.peek().inset : 0),
      rest: options.rest,
      isAwaited: options.isInView,
    })
    this.stopListening = onChange(
      () => this.pages.pager.index.value,
      () => {
        this.isAtEnd.value = false
      },
    )
  }

  get work(): ReaderWorkCardResponse {
    return this.card.value
  }

  /** What a newer answer says of the work. Its header may need more room than before, and the text has to make way. */
  describe(work: ReaderWorkCardResponse): void {
    const { inset } = this.header.room.peek()
    this.card.value = work
    const [first] = this.pages.chapters.peek()
    if (first && inset !== this.header.room.peek().inset) this.pages.replace({ ...first.item })
  }

  readonly hasFailed = computed(() => {
    const { busy, failure } = this.options.loads
    return !this.answer.value && !busy.value && failure.value !== null
  })

  /** There is an answer, but nothing in it to read. */
  readonly lacksText: ReadonlySignal<'projecting' | 'empty' | null> = computed(() => {
    if (!this.work.firstChapterId) return 'empty'
    const answer = this.answer.value
    if (!answer || this.pages.chapters.value.length > 0) return null
    return answer.isProjecting ? 'projecting' : 'empty'
  })

  /** Whether it is known what the reader sees: words, or why there are none. */
  readonly isShown = computed(
    () => this.pages.pageAt(0) !== null || this.hasFailed.value || this.lacksText.value !== null,
  )

  get pageCount(): ReadonlySignal<number> {
    return this.pages.count
  }

  /** Whether the number of pages is known. */
  readonly isCounted = computed(() => {
    const chapters = this.pages.chapters.value
    return chapters.length > 0 && chapters.every(({ item, pages }) => isLaidOut(item, pages))
  })

  /** The number may be told. While letters are on their way it would change under the reader's eyes, for a while. */
  readonly isCountCertain = computed(() => {
    const isProvisional = ({ item }: { readonly item: ReaderChapterResponse }) => this.pages.layout.isProvisional(item)
    return this.isCounted.value && (this.hasWaited.value || !this.pages.chapters.value.some(isProvisional))
  })

  /** Where the reader goes on after the opening; null where that is the whole work. */
  get nextAnchor() {
    return this.answer.value?.nextAnchor ?? null
  }

  /** Into the whole work, to where the opening ends. */
  wayOn({ orChapterInView = false } = {}): ReaderRouteArgs {
    const { nextAnchor } = this
    const chapterId = orChapterInView ? this.pages.chapter.peek()?.chapterId : undefined
    return new ReaderRouteArgs(this.work.workId, nextAnchor ? { nextAnchor } : { chapterId })
  }

  /** False only where the opening is known to be all there is. */
  readonly goesOn = computed(() => {
    const answer = this.answer.value
    return !answer?.trialEnd || this.nextAnchor !== null
  })

  readonly chapterAt = (chapterId: string): ReaderChapterResponse | null => this.pages.find(chapterId)

  /** What the server sent, of which the pages show a plainer text. */
  receivedChapter = (chapterId: string): ReaderChapterResponse | null =>
    this.answer.value?.chapters.find((chapter) => chapter.chapterId === chapterId) ?? null

  setCommentCount(chapterId: string, paragraphId: string, commentCount: number): void {
    const chapter = this.chapterAt(chapterId)
    if (!chapter) return
    const paragraphs = chapter.paragraphs.map((paragraph) =>
      paragraph.paragraphId === paragraphId ? { ...paragraph, commentCount } : paragraph,
    )
    this.pages.replace({ ...chapter, paragraphs })
  }

  /** Shows what the device has of the opening, and fetches it unless it is here and fresh. */
  ensure = async (step: Step = 'chapter'): Promise<void> => {
    const isFresh = Date.now() - this.fetchedAt < freshFor
    if (!this.work.firstChapterId || this.options.loads.busy.peek() || (this.answer.peek() && isFresh)) return
    // Asked at once: on a slow line nobody waits for the device before the server.
    const asked = this.recheck(step)
    if (!this.answer.peek()) await this.showKept()
    await asked
  }

  /** Asks again, whatever is here: access may have changed. */
  recheck = async (step: Step = 'chapter-recheck'): Promise<void> => {
    const { loads } = this.options
    if (!this.work.firstChapterId) return
    const earlier = loads.failure.peek()
    await loads.run(this.ask, (answer) => {
      this.fetchedAt = Date.now()
      this.take(answer)
    })
    const failure = loads.failure.peek()
    if (!failure || failure === earlier) return
    developerLog('HomeController', `首页接口调用失败：${step}`, failure)
    if (!isDenial(failure)) return
    this.forget()
    this.chapters.forgetWork(this.work.workId)
  }

  readonly layOutFor = (metrics: ReaderTextMetrics): void => {
    if (this.metrics && ReaderTextMetrics.equals(metrics, this.metrics)) return
    this.metrics = metrics
    this.header.fit(metrics)
    this.pages.updateMetrics(metrics)
  }

  /** Beyond the last page lies the way into the whole work. */
  readonly next = (): void => {
    if (!this.pages.turn(1, this.next) && this.isCounted.peek()) this.isAtEnd.value = true
  }
  readonly previous = (): void => {
    if (this.isAtEnd.peek()) this.isAtEnd.value = false
    else this.pages.turn(-1)
  }

  /** Whoever comes back to a card later begins at its first page. */
  rewind(): void {
    this.isAtEnd.value = false
    this.pages.selection.clearIfAny()
    if (this.pages.pager.index.peek() === 0) return
    this.pages.pager.jumpTo(0)
    this.pages.changePage(0)
  }

  /** Also what is on its way: it may be in a language that nobody has chosen any more. */
  forget(): void {
    this.options.loads.drop()
    this.answer.value = null
    this.fetchedAt = Number.NEGATIVE_INFINITY
    this.pages.clear()
  }

  close(): void {
    clearTimeout(this.waiting)
    this.stopListening()
    this.options.loads.drop()
    this.pages.close()
  }

  private async showKept(): Promise<void> {
    const isWanted = this.options.loads.guard()
    const kept = await this.chapters.keptTrial(this.work.workId)
    if (kept && isWanted() && !this.answer.peek() && !isClosed(kept.value)) this.take(kept.value)
  }

  private readonly ask = async (): Promise<ReaderWorkTrialResponse> => {
    const { workId, firstChapterId } = this.work
    const answer = await this.chapters.trial(workId).catch(async (thrown: unknown) => {
      if (!(thrown instanceof BackendApiError) || thrown.httpStatus !== 404 || !firstChapterId) throw thrown
      const first = await this.chapters.chapter(workId, firstChapterId, anyEdition)
      return ReaderWorkTrialResponse.with(ReaderWorkTrialResponse({}), { chapters: [first] })
    })
    // An answer without words takes none away.
    if (isClosed(answer) && (answer.hasParagraphs || !this.answer.peek())) throw denied()
    // Its first page is laid out at once.
    await this.options.rest()
    return answer
  }

  private readonly take = (answer: ReaderWorkTrialResponse): void => {
    const previous = this.answer.peek()
    if (previous && !answer.hasParagraphs) return
    this.waiting ??= setTimeout(() => {
      this.hasWaited.value = true
    }, lettersTime)
    this.answer.value = answer
    const chapters = answer.chapters
      .map((chapter, index) => {
        const shown = trialChapterOf(chapter)
        // The header above has said what this is.
        return index === 0 ? { ...shown, title: '', chapterNo: 0, headerImageUrl: null } : shown
      })
      .filter(({ paragraphs }) => paragraphs.length > 0)
    this.firstChapterId = chapters[0]?.chapterId ?? ''
    const open = this.pages.chapters.peek()
    const areThere = open.length > 0 && open.length === chapters.length
    if (areThere && open.every(({ chapterId }, index) => chapterId === chapters[index]!.chapterId)) {
      for (const [index, chapter] of chapters.entries()) {
        if (!isSameTrialChapter(open[index]!.item, chapter)) this.pages.replace(chapter)
      }
    } else this.open(chapters)
  }

  /** The reader stays at their words, if these are still there. */
  private open(chapters: readonly ReaderChapterResponse[]): void {
    const position = this.pages.position.peek()
    const found = chapters.findIndex(({ chapterId }) => chapterId === position?.chapterId)
    const start = Math.max(found, 0)
    const [first] = chapters.slice(start)
    if (!first) return void this.pages.clear()
    this.pages.open(first, { spot: found < 0 || !position ? 'start' : position.anchor })
    for (const chapter of chapters.slice(0, start).toReversed()) this.pages.add(chapter, 'before')
    for (const chapter of chapters.slice(start + 1)) this.pages.add(chapter, 'behind')
  }
}
