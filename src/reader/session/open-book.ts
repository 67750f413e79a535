import { batch, type ReadonlySignal, signal } from '@preact/signals'
import { developerLog } from '../../core/developer-log'
import type { Kept } from '../../core/latest'
import { onChange } from '../../core/on-change'
import { betterMoment } from '../../platform/better-moment'
import { asFailure, type Failure } from '../../platform/failure'
import type { ReaderText } from '../engine/values/reader-text'
import type { ReaderPages } from './reader-pages'
import type { ReaderPlace } from './reader-place'
import { ReaderRefresh } from './reader-refresh'
import { shownFailure } from './shown-failure'

/** Where the text of a book comes from. */
export interface ReaderTexts<Chapter extends ReaderText = ReaderText> {
  /** Which text is asked for, such as a translation. Answers for another one are dropped. */
  readonly edition: ReadonlySignal<unknown>
  /** What the device has of a chapter. */
  kept(chapterId: string): Promise<Kept<Chapter> | null>
  /** The chapter from the server. */
  fetch(chapterId: string): Promise<Chapter>
  /** Whether the server needn't be asked again for what is open. */
  isFresh(chapterId: string): boolean
  /** What the server has said no longer counts. */
  forget(): void
}

export interface ReaderContentsEntry {
  readonly chapterId: string
  readonly title: string
  /** Of the title. */
  readonly locale: string | null
}

/** The chapters of a book in their order. */
export interface ReaderContents {
  readonly chapters: ReadonlySignal<readonly ReaderContentsEntry[]>
  /** What is printed before each title; 0 for prefaces and the like. */
  readonly displayNumbers: ReadonlySignal<ReadonlyMap<string, number>>
  /** Its place among the chapters, from 0; -1 when it isn't one of them. */
  positionOf(chapterId: string | null | undefined): number
  /** The chapter that follows, when the reader may go on to it. */
  next(chapterId: string | null | undefined): { readonly chapterId: string } | null
  previous(chapterId: string | null | undefined): { readonly chapterId: string } | null
}

/**
 * What is open in one reader: the chapters and the place in them. Every matter of reading (panels, marks, search ...) is a
 * class of its own around it. It owns its signals, is given the book, and says by `onClear` what it forgets when the book is
 * opened anew. What may be read, and what a refusal means, is told by the kind of book: `ReaderCore` is a work of the
 * platform.
 */
export abstract class OpenBook<Chapter extends ReaderText = ReaderText> {
  private readonly loadingSignal = signal(true)
  private readonly failureSignal = signal<Failure | null>(null)
  private readonly forgets: (() => void)[] = []
  private readonly endings: (() => void)[] = []
  private closed = false
  /** Rises when the book is opened anew, is refused or closes: answers of before are dropped. */
  private session = 0
  /** Rises with every chapter that is wanted: only the last one opens, whichever answer comes first. */
  private wish = 0

  abstract readonly source: ReaderTexts<Chapter>
  abstract readonly pages: ReaderPages<Chapter>
  abstract readonly directory: ReaderContents
  readonly refresh = new ReaderRefresh<Chapter>(this)
  /** Where the reader wants to be while a load is under way or has failed. */
  wanted: ReaderPlace | null = null

  /** Nothing can be read yet. */
  get isLoading(): ReadonlySignal<boolean> {
    return this.loadingSignal
  }

  /** Why nothing can be read. */
  get failure(): ReadonlySignal<Failure | null> {
    return this.failureSignal
  }

  get chapter(): ReadonlySignal<Chapter | null> {
    return this.pages.chapter
  }

  get isClosed(): boolean {
    return this.closed
  }

  /** Tells whether an answer is still wanted: until the book is opened anew or closes. */
  guard(): () => boolean {
    const { session } = this
    return () => session === this.session
  }

  /** Registers what a matter forgets when the book is opened anew. */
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
    this.dropWish()
    this.source.forget()
    batch(() => {
      this.pages.clear()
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

  /** Shows that a text is on its way, for who takes the present one away before going to it. */
  protected beginLoading(): void {
    this.loadingSignal.value = true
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
    if (this.pages.goTo(place)) return this.endLoading()
    if (this.isBarred(chapterId)) return this.standBefore(chapterId, null)
    const kept = await this.source.kept(chapterId)
    if (!isCurrent()) return
    // It may have come beside the others meanwhile. Whoever has turned to it by then stays on their page.
    if (this.chapter.peek()?.chapterId === chapterId || this.pages.goTo(place)) return this.endLoading()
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
      if (this.isBarred(chapterId, chapter)) await this.standBefore(chapterId, hadText ? takeBack : null)
      else this.show(chapter, place)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isCurrent() || this.meetRefusal(failure, place)) return
      developerLog('OpenBook', 'a chapter could not be fetched', failure)
      // The directory stays: it leads to chapters that the device has.
      this.loadingSignal.value = false
      this.failureSignal.value = shownFailure(failure)
      const again = () => isCurrent() && !this.closed && void this.goTo(place)
      if (failure.isServerAway) void betterMoment().then(again)
    }
  }

  /** Shows another text of a chapter that is open; the reader stays at the same words unless told otherwise. */
  replace(chapter: Chapter, spot?: ReaderPlace['spot']): void {
    if (this.accepts(chapter)) this.pages.replace(chapter, spot)
  }

  /** Whether a failure says that this reader may not read here. It then has been dealt with. */
  abstract meetRefusal(failure: Failure, place?: ReaderPlace): boolean

  /** Whether two answers for a chapter would look the same to a reader. */
  abstract isSame(one: Chapter, other: Chapter): boolean

  /** Whether what was opened may be shown. */
  protected accepts(_chapter: Chapter): boolean {
    return true
  }

  /** Whether a chapter is closed for now, as far as that can be told without its answer or by it. */
  protected isBarred(_chapterId: string, _answer?: Chapter): boolean {
    return false
  }

  /** The reader stays where they were, or comes to the end of what they may read. */
  protected async standBefore(_chapterId: string, _takeBack: (() => void) | null): Promise<void> {}

  /** What is on its way no longer counts. */
  protected dropWish(): void {
    this.wish++
    this.refresh.forget()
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
}
