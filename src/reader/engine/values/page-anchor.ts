import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'

/** A place in a chapter that survives every new layout: an offset in the body of one of its paragraphs. */
export interface ReaderPageAnchor {
  readonly paragraphIndex: number
  readonly charStart: number
}

export const ReaderPageAnchor = {
  isSame: (a: ReaderPageAnchor, b: ReaderPageAnchor): boolean =>
    a.paragraphIndex === b.paragraphIndex && a.charStart === b.charStart,

  isAfter: (a: ReaderPageAnchor, b: ReaderPageAnchor): boolean =>
    a.paragraphIndex > b.paragraphIndex || (a.paragraphIndex === b.paragraphIndex && a.charStart > b.charStart),

  /** The place of a character counted through the whole chapter; none before its first paragraph. */
  forChapterOffset(paragraphs: readonly ReaderChapterParagraph[], chapterOffset: number): ReaderPageAnchor | null {
    const paragraph = paragraphs.findLast(({ startOffset }) => startOffset <= chapterOffset)
    if (!paragraph) return null
    const charStart = Math.min(chapterOffset - paragraph.startOffset, paragraph.body.length)
    return { paragraphIndex: paragraph.paragraphIndex, charStart }
  },
}
