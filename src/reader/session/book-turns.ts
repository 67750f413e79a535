import { developerLog } from '../../core/developer-log'
import { until } from '../../core/on-change'
import { asFailure } from '../../platform/failure'
import { VarnelReaderChapterEndText } from '../../text/groups/reader/chapter-end-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { ReaderText } from '../engine/values/reader-text'
import type { OpenBook } from './open-book'
import type { ReaderSpot } from './reader-place'

/** Turns pages through a whole book: the next chapter is there before the reader comes to it. */
export class BookTurns<Chapter extends ReaderText = ReaderText> {
  constructor(protected readonly book: OpenBook<Chapter>) {
    book.watch(
      () => book.chapter.value?.chapterId ?? null,
      (chapterId) => chapterId && this.enter(chapterId),
    )
  }

  readonly next = (): void => {
    const { pages, directory, chapter, isLoading, wanted } = this.book
    if (pages.turn(1, this.next)) return
    const shown = chapter.peek()
    // Whoever has turned back too far needn't wait for that chapter, which may never come.
    const left = !shown && wanted?.isTurnedTo ? directory.next(wanted.chapterId) : null
    if (left) return void this.book.goTo({ chapterId: left.chapterId, spot: 'start' })
    // Behind a chapter that is still on its way, nobody knows yet whether there is another one.
    if (isLoading.peek() || this.triesAgain()) return
    const next = directory.next(this.chapterId)
    if (shown) this.finish(shown, next === null)
    if (next) void this.book.goTo({ chapterId: next.chapterId, spot: 'start' })
    else this.meetEnd()
  }

  readonly previous = (): void => {
    const { pages, directory, wanted } = this.book
    if (pages.turn(-1) || (wanted?.isTurnedTo && this.triesAgain())) return
    const previous = directory.previous(this.chapterId)
    if (previous) void this.book.goTo({ chapterId: previous.chapterId, spot: 'end', isTurnedTo: true })
  }

  readonly openNextChapter = (): void => {
    const next = this.book.directory.next(this.chapterId)
    if (next) void this.book.goTo({ chapterId: next.chapterId, spot: 'start' })
    else this.meetEnd()
  }

  readonly openPreviousChapter = (): void => {
    const previous = this.book.directory.previous(this.chapterId)
    if (previous) void this.book.goTo({ chapterId: previous.chapterId, spot: 'start' })
  }

  /** Opens a chapter, or tells what closes it. Returns whether the reader got there. */
  readonly openChapter = async (chapterId: string, spot: ReaderSpot = 'start'): Promise<boolean> => {
    const { book } = this
    const isKnown = book.directory.positionOf(chapterId) >= 0 || book.pages.find(chapterId) !== null
    if (!isKnown || !this.mayOpen(chapterId)) return false
    await book.goTo({ chapterId, spot })
    return book.chapter.peek()?.chapterId === chapterId
  }

  /** Whether there is something behind the chapter in view. */
  get hasNextChapter(): boolean {
    return this.book.directory.next(this.chapterId) !== null
  }

  get hasPreviousChapter(): boolean {
    return this.book.directory.previous(this.chapterId) !== null
  }

  /** The reader has turned a page. */
  readonly changePage = (index: number): void => this.noteTurn(index)

  /** Where nothing can be read, the chapter that was wanted. */
  protected get chapterId(): string | null {
    const { chapter, failure, wanted } = this.book
    return chapter.value?.chapterId ?? (failure.value && wanted?.chapterId) ?? null
  }

  /** Puts the neighbours of the chapter in view beside it. */
  async prepare(): Promise<void> {
    const { pages, directory, chapter } = this.book
    const shown = chapter.peek()
    if (!shown || shown.paragraphs.length === 0) return
    const next = directory.next(shown.chapterId)
    if (next) await this.put(next.chapterId, 'behind', this.mayAskBehind(shown))
    // Some chapters are a page long. What the device has of the one after it is there for quick fingers.
    const later = next && directory.next(next.chapterId)
    if (later && chapter.peek() === shown) await this.put(later.chapterId, 'behind', false)
    // Before a last page that is still to come, quick fingers would pass over the whole chapter.
    await until(() => pages.position.value !== null)
    const previous = pages.chapters.peek()[0]?.item === chapter.peek() ? directory.previous(shown.chapterId) : null
    // Who goes back finds what the device has; nobody asks the server for it.
    if (previous && chapter.peek() === shown) await this.put(previous.chapterId, 'before', false)
  }

  /** The reader has turned past the last page of a chapter, or of the whole book. */
  protected finish(_chapter: Chapter, isLast: boolean): void {
    if (isLast) this.book.pages.finish()
  }

  /** There is no chapter to go on to. */
  protected meetEnd(): void {
    VarnelToast.show(textNow(VarnelReaderChapterEndText).lastChapter)
  }

  protected noteTurn(index: number): void {
    this.book.pages.changePage(index)
  }

  protected mayOpen(_chapterId: string): boolean {
    return true
  }

  /** Whether the server may be asked for a chapter that somebody may come to. */
  protected mayAskBehind(_chapter: Chapter): boolean {
    return true
  }

  /** Whether a chapter that nobody asked for yet can be read. */
  protected accepts(_chapter: Chapter): boolean {
    return true
  }

  /** Without a network nothing further away would come either: impatient turns would only lead away from the place. */
  private triesAgain(): boolean {
    const { failure, wanted } = this.book
    if (!wanted || !failure.peek()?.isServerAway) return false
    void this.book.goTo(wanted)
    return true
  }

  private enter(chapterId: string) {
    const { pages, source, refresh } = this.book
    pages.keepAround(1, 2)
    void this.prepare()
    if (!source.isFresh(chapterId)) void refresh.chapter(chapterId)
  }

  private async put(chapterId: string, side: 'before' | 'behind', mayAsk: boolean): Promise<void> {
    const { book } = this
    const { source, directory, pages } = book
    const [isOpen, edition] = [book.guard(), source.edition.peek()]
    /** Others may have been opened meanwhile. */
    const fits = () => {
      const chapters = pages.chapters.peek()
      const neighbour =
        side === 'behind' ? directory.next(chapters.at(-1)?.chapterId) : directory.previous(chapters[0]?.chapterId)
      return isOpen() && edition === source.edition.peek() && neighbour?.chapterId === chapterId
    }
    if (!fits()) return
    try {
      const kept = await source.kept(chapterId)
      const answer = kept?.value ?? (mayAsk ? await source.fetch(chapterId) : null)
      if (!answer || !fits() || !this.accepts(answer)) return
      pages.add(answer, side)
      if (kept && !kept.isFresh && mayAsk) void book.refresh.chapter(chapterId)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (isOpen() && book.meetRefusal(failure)) return
      developerLog('BookTurns', 'a neighbouring chapter could not be fetched', failure)
    }
  }
}
