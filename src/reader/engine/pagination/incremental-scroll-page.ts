import type { TextLayout } from '../layout/text-layout'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderTextPage } from '../values/text-page'
import type { ReaderChapterText } from './chapter-text'
import type { ReaderIncrementalLayout } from './paginate-in-frames'
import { layOutReaderScroll } from './scroll-page'

/** Lays a chapter out piece by piece as the one page of a scroll, which is there once all of it is. */
export class ReaderIncrementalScrollPage implements ReaderIncrementalLayout {
  readonly #work: ReturnType<typeof layOutReaderScroll>
  #pages: readonly ReaderTextPage[] = []
  #isComplete = false

  constructor(chapter: ReaderChapterText, metrics: ReaderTextMetrics, layout: TextLayout) {
    this.#work = layOutReaderScroll(chapter, metrics, layout)
  }

  get pages(): readonly ReaderTextPage[] {
    return this.#pages
  }

  get isComplete(): boolean {
    return this.#isComplete
  }

  stepFor(milliseconds: number) {
    const end = performance.now() + milliseconds
    do {
      const { done, value } = this.#work.next()
      if (!done) continue
      this.#pages = [value]
      this.#isComplete = true
    } while (!this.#isComplete && performance.now() < end)
  }

  close() {
    this.#isComplete = true
  }
}
