import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { developerLog } from '../../core/developer-log'
import { asFailure } from '../../platform/failure'
import { isAccessDenied } from './reader-access'
import type { ReaderCore } from './reader-core'
import { hasSameContent } from './same-content'

type Chapter = ReaderChapterResponse

/**
 * Asks the server again for what is open. The reader notices only what has changed, or that they may not read it any more;
 * any other failure leaves everything as it is.
 */
export class ReaderRefresh {
  private readonly running = new Map<string, Promise<void>>()
  /**
   * Asked when a newer text of a chapter comes that is being read. Returns true to keep it back for now, as
   * `ReaderTranslations` does.
   */
  holdsBack: (answer: Chapter, shown: Chapter) => boolean = () => false

  constructor(private readonly core: ReaderCore) {}

  readonly chapter = (chapterId: string): Promise<void> =>
    this.ask(chapterId, async (isCurrent) => {
      const answer = await this.core.source.fetch(chapterId)
      const shown = this.core.pages.find(chapterId)
      if (!isCurrent() || !shown) return
      if (this.holdsBack(answer, shown) || hasSameContent(answer, shown)) return
      this.core.replace(answer)
    })

  /** The work with its directory. */
  readonly work = (): Promise<void> =>
    this.ask('', async (isCurrent) => {
      const work = await this.core.source.fetchWork()
      if (isCurrent()) this.core.openWork(work)
    })

  /** What is under way was asked for another edition, or before the work was opened anew: its answers are dropped. */
  forget(): void {
    this.running.clear()
  }

  /** Whoever asks for the same meanwhile waits for the same answer. */
  private ask(key: string, work: (isCurrent: () => boolean) => Promise<void>): Promise<void> {
    const running = this.running.get(key)
    if (running) return running
    const { core } = this
    const [isOpen, edition] = [core.guard(), core.edition.peek()]
    const isCurrent = () => isOpen() && edition === core.edition.peek()
    const run = async () => {
      try {
        await work(isCurrent)
      } catch (thrown) {
        const failure = asFailure(thrown)
        if (!isCurrent()) return
        if (isAccessDenied(failure)) core.fail(failure)
        else developerLog('ReaderRefresh', 'what is shown could not be checked', failure)
      } finally {
        if (isCurrent()) this.running.delete(key)
      }
    }
    const answer = run()
    this.running.set(key, answer)
    return answer
  }
}
