import { developerLog } from '../../core/developer-log'
import { asFailure } from '../../platform/failure'
import type { ReaderText } from '../engine/values/reader-text'
import type { OpenBook } from './open-book'

/**
 * Asks the server again for what is open. The reader notices only what has changed, or that they may not read it any more;
 * any other failure leaves everything as it is.
 */
export class ReaderRefresh<Chapter extends ReaderText> {
  private readonly running = new Map<string, Promise<void>>()

  constructor(private readonly book: OpenBook<Chapter>) {}

  /**
   * Asked when a newer text of a chapter comes that is being read. Returns true to keep it back for now, as
   * `ReaderTranslations` does.
   */
  holdsBack(_answer: Chapter, _shown: Chapter): boolean {
    return false
  }

  readonly chapter = (chapterId: string): Promise<void> =>
    this.ask(chapterId, async (isCurrent) => {
      const answer = await this.book.source.fetch(chapterId)
      const shown = this.book.pages.find(chapterId)
      if (!isCurrent() || !shown) return
      if (this.holdsBack(answer, shown) || this.book.isSame(answer, shown)) return
      this.book.replace(answer)
    })

  /** What is under way was asked for another edition, or before the book was opened anew: its answers are dropped. */
  forget(): void {
    this.running.clear()
  }

  /** Whoever asks for the same meanwhile waits for the same answer. */
  ask(key: string, work: (isCurrent: () => boolean) => Promise<void>): Promise<void> {
    const running = this.running.get(key)
    if (running) return running
    const { book } = this
    const [isOpen, edition] = [book.guard(), book.source.edition.peek()]
    const isCurrent = () => isOpen() && edition === book.source.edition.peek()
    const run = async () => {
      try {
        await work(isCurrent)
      } catch (thrown) {
        const failure = asFailure(thrown)
        if (isCurrent() && !book.meetRefusal(failure)) {
          developerLog('ReaderRefresh', 'what is shown could not be checked', failure)
        }
      } finally {
        if (isCurrent()) this.running.delete(key)
      }
    }
    const answer = run()
    this.running.set(key, answer)
    return answer
  }
}
