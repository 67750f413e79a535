import type { ReaderTextPage } from './text-page'

/** A chapter (or a unit of a book of the reader's own) with its laid-out pages. */
export interface ReaderChapterSlice<T> {
  readonly chapterId: string
  readonly item: T
  /** What the pages were cut from, while those of another text of the chapter are on their way. */
  readonly former?: T
  /** Empty while the chapter has no layout; it then takes the place of one page. */
  readonly pages: readonly ReaderTextPage[]
}

export interface ReaderSequenceLocation<T> {
  readonly slice: ReaderChapterSlice<T>
  readonly localIndex: number
  /** None in the place that an empty chapter takes. */
  readonly page: ReaderTextPage | null
}

/** Neighbouring chapters, in reading order, whose pages are numbered through as if they were one book. */
export type ReaderChapterSequence<T> = readonly ReaderChapterSlice<T>[]

const extent = (slice: ReaderChapterSlice<unknown>) => Math.max(1, slice.pages.length)

export const ReaderChapterSequence = {
  /** The number of pages, counting one for an empty chapter. */
  length: (sequence: ReaderChapterSequence<unknown>): number =>
    ReaderChapterSequence.startOf(sequence, sequence.length),

  locate<T>(sequence: ReaderChapterSequence<T>, index: number): ReaderSequenceLocation<T> | null {
    let localIndex = index
    if (localIndex < 0) return null
    for (const slice of sequence) {
      if (localIndex < extent(slice)) return { slice, localIndex, page: slice.pages[localIndex] ?? null }
      localIndex -= extent(slice)
    }
    return null
  },

  pageAt: (sequence: ReaderChapterSequence<unknown>, index: number): ReaderTextPage | null =>
    ReaderChapterSequence.locate(sequence, index)?.page ?? null,

  /** The number of the first page of the chapter at a position. */
  startOf: (sequence: ReaderChapterSequence<unknown>, position: number): number =>
    sequence.slice(0, Math.max(position, 0)).reduce((sum, slice) => sum + extent(slice), 0),

  indexOfChapter: (sequence: ReaderChapterSequence<unknown>, chapterId: string): number =>
    sequence.findIndex((slice) => slice.chapterId === chapterId),

  /** The number of a chapter's first page; -1 when it isn't here. */
  startOfChapter(sequence: ReaderChapterSequence<unknown>, chapterId: string): number {
    const position = ReaderChapterSequence.indexOfChapter(sequence, chapterId)
    return position < 0 ? -1 : ReaderChapterSequence.startOf(sequence, position)
  },
}
