import { type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { type ReaderEdition, readerChapterApi } from '../../api/reader/reader-chapter-api'
import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import type { Kept } from '../../core/latest'
import { find } from '../../core/registry'

type Chapter = ReaderChapterResponse

interface Coming {
  readonly edition: ReaderEdition
  readonly answer: Promise<Chapter>
}

/** Longer ago, what a chapter was may have changed. */
const freshFor = 30 * 60_000

/** Where the chapters of one open work come from: the server or the device, in the edition that is read. */
export class ReaderSource {
  private readonly api = find(readerChapterApi)
  private readonly chosen = signal<ReaderEdition>({ mode: null, locale: null })
  private readonly coming = new Map<string, Coming>()
  /** When the server last spoke of a chapter in this edition, and of the directory. */
  private readonly toldOf = new Map<string, number>()
  private toldOfWork = Number.NEGATIVE_INFINITY

  constructor(
    private readonly workId: string,
    /** What the reader came for; null for the language in which they read everything. */
    readonly usualLocale: string | null,
  ) {
    this.chosen.value = { mode: null, locale: usualLocale }
  }

  /** The text that chapters are asked for in. */
  get edition(): ReadonlySignal<ReaderEdition> {
    return this.chosen
  }

  setEdition(edition: ReaderEdition): void {
    this.chosen.value = edition
    // What the server has said was about another text.
    this.toldOf.clear()
  }

  kept = (chapterId: string): Promise<Kept<Chapter> | null> =>
    this.api.keptChapter(this.workId, chapterId, this.chosen.peek())

  /** The chapter from the server; who asks again while it is on its way waits for the same answer. */
  fetch(chapterId: string): Promise<Chapter> {
    const edition = this.chosen.peek()
    const coming = this.coming.get(chapterId)
    if (coming?.edition === edition) return coming.answer
    const answer = this.api.chapter(this.workId, chapterId, edition)
    this.coming.set(chapterId, { edition, answer })
    const forget = () => {
      if (this.coming.get(chapterId)?.answer === answer) this.coming.delete(chapterId)
    }
    answer.then(() => {
      forget()
      if (edition === this.chosen.peek()) this.toldOf.set(chapterId, Date.now())
    }, forget)
    return answer
  }

  /** Asks for a chapter that will soon be wanted. */
  expect(chapterId: string): void {
    // Whoever wants it hears of its failure.
    this.fetch(chapterId).catch(() => {})
  }

  keptWork = (): Promise<Kept<ReaderWorkDetailResponse> | null> =>
    this.api.keptWork(this.workId, this.chosen.peek().locale)

  async fetchWork(): Promise<ReaderWorkDetailResponse> {
    const work = await this.api.work(this.workId, this.chosen.peek().locale)
    this.toldOfWork = Date.now()
    return work
  }

  isFresh = (chapterId: string): boolean => Date.now() - this.toldAt(chapterId) < freshFor

  isWorkFresh = (within: number): boolean => Date.now() - this.toldOfWork < within

  /** Whether the server has spoken of the chapter since it sent the directory. */
  isNewerThanDirectory = (chapterId: string): boolean => this.toldAt(chapterId) >= this.toldOfWork

  /** What the server has said no longer counts. */
  forget(): void {
    this.coming.clear()
    this.toldOf.clear()
    this.toldOfWork = Number.NEGATIVE_INFINITY
  }

  /** Nothing of the work stays on the device. */
  forgetKept = (): void => this.api.forgetWork(this.workId)

  private toldAt = (chapterId: string) => this.toldOf.get(chapterId) ?? Number.NEGATIVE_INFINITY
}
