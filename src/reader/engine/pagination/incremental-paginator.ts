import type { TextLayout } from '../layout/text-layout'
import { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderTextPage } from '../values/text-page'
import type { ReaderChapterText } from './chapter-text'
import { layOutReaderChapter } from './lay-out-chapter'
import type { ReaderLayoutPace } from './measured-paragraphs'

/**
 * Lays a chapter out piece by piece. Pages are only added; of those already there only the last may change, when it
 * turns out to end the chapter. One that is no longer wanted before it is complete has to be closed.
 */
export class ReaderIncrementalChapterPaginator {
  private readonly laidOutPages: ReaderTextPage[] = []
  private readonly pace: ReaderLayoutPace = { isHurried: false, batchTime: Number.POSITIVE_INFINITY }
  private readonly work: ReturnType<typeof layOutReaderChapter>
  private isOver: boolean

  constructor(
    chapter: ReaderChapterText,
    metrics: ReaderTextMetrics,
    layout: TextLayout,
    private readonly maxPages = Number.POSITIVE_INFINITY,
  ) {
    this.isOver = chapter.paragraphs.length === 0 || !ReaderTextMetrics.isUsable(metrics) || maxPages <= 0
    this.work = layOutReaderChapter(chapter, metrics, layout, this.laidOutPages, this.pace)
  }

  /** A copy: later pages don't appear in it. */
  get pages(): readonly ReaderTextPage[] {
    return [...this.laidOutPages]
  }

  get isComplete(): boolean {
    return this.isOver
  }

  /**
   * Lays out until there are so many pages, and one more in any case. A paragraph that was begun is placed to its end,
   * so there may be more. Returns how many were added.
   */
  step(targetPages: number): number {
    const start = this.laidOutPages.length
    const target = Math.max(start + 1, targetPages)
    this.pace.isHurried = Math.min(target, this.maxPages) === Number.POSITIVE_INFINITY
    this.pace.batchTime = Number.POSITIVE_INFINITY
    while (!this.isOver) {
      if (this.advance() === 'paragraph' && this.laidOutPages.length >= target) break
    }
    return this.laidOutPages.length - start
  }

  /** Lays out for about so many milliseconds. */
  stepFor(milliseconds: number) {
    const end = performance.now() + milliseconds
    this.pace.isHurried = false
    for (let left = milliseconds; left > 0 && !this.isOver; left = end - performance.now()) {
      // A batch may turn out slower than the last one, and its pages are still to be filled.
      this.pace.batchTime = left / 3
      this.advance()
    }
  }

  /** Gives the rest of the chapter up. */
  close() {
    this.work.return()
    this.isOver = true
  }

  private advance(): 'page' | 'paragraph' | undefined {
    const { done, value } = this.work.next()
    if (done) this.isOver = true
    else if (this.laidOutPages.length >= this.maxPages) this.close()
    return done ? undefined : value
  }
}
