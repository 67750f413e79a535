/*
 * Spreads the generator of a scroll layout over slices of time. Each slice resumes it where the
 * last one paused, and the value it returns at its end becomes the single page.
 */
import type { TextLayout } from '../layout/text-layout'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderTextPage } from '../values/text-page'
import type { ReaderChapterText } from './chapter-text'
import type { ReaderIncrementalLayout } from './paginate-in-frames'
import { layOutReaderScroll } from './scroll-page'

/** Lays a chapter out piece by piece as the one page of a scroll, which is there once all of it is. */
export class ReaderIncrementalScrollPage implements ReaderIncrementalLayout {
  private readonly work: ReturnType<typeof layOutReaderScroll>
  private laidOutPages: readonly ReaderTextPage[] = []
  private isOver = false

  constructor(chapter: ReaderChapterText, metrics: ReaderTextMetrics, layout: TextLayout) {
    this.work = layOutReaderScroll(chapter, metrics, layout)
  }

  get pages(): readonly ReaderTextPage[] {
    return this.laidOutPages
  }

  get isComplete(): boolean {
    return this.isOver
  }

  stepFor(milliseconds: number) {
    const end = performance.now() + milliseconds
    // The clock is read only after a step, so a budget of 0 still makes progress.
    do {
      const { done, value } = this.work.next()
      // In a do loop this goes on to the condition, so time is checked after each pause.
      if (!done) continue
      this.laidOutPages = [value]
      this.isOver = true
    } while (!this.isOver && performance.now() < end)
  }

  close() {
    this.isOver = true
  }
}
