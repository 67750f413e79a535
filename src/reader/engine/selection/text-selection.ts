/** A selected range of one paragraph; its offsets count in the paragraph's body as the server sent it. */
export interface ReaderSelectionSpan {
  readonly paragraphIndex: number
  readonly start: number
  readonly end: number
}

/** What the reader selected of a chapter, in reading order. */
export interface ReaderTextSelection {
  readonly chapterId: string
  readonly spans: readonly ReaderSelectionSpan[]
}

export const ReaderTextSelection = {
  /** The paragraph that holds all of it; null when it reaches over several. */
  singleParagraphIndex({ spans: [first, ...others] }: ReaderTextSelection): number | null {
    if (!first || others.some(({ paragraphIndex }) => paragraphIndex !== first.paragraphIndex)) return null
    return first.paragraphIndex
  },
}
