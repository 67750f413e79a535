/*
 * The readonly input of pagination, in which notes and footnotes name their paragraph by its
 * `paragraphIndex` and not by its place in the list.
 */
import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderFootnote, ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import type { ReaderChapterHeading } from '../values/chapter-heading'

/** What is laid out of a chapter. */
export interface ReaderChapterText {
  readonly chapterId: string
  readonly heading: ReaderChapterHeading | null
  readonly paragraphs: readonly ReaderChapterParagraph[]
  readonly annotations: readonly ReaderInlineAnnotation[]
  readonly footnotes: readonly ReaderFootnote[]
}
