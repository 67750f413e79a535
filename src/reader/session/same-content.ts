import type { ReaderChapterParagraph } from '../../api/reader/chapter/chapter-paragraph'
import { type ReaderChapterResponse, serverChapterOf } from '../../api/reader/chapter/chapter-response'

type Chapter = ReaderChapterResponse

const ofChapter = ({
  sourceVersion,
  locale,
  mode,
  accessStatus,
  title,
  footnotes,
  paragraphs,
  projectionStatus,
}: Chapter) => [
  sourceVersion,
  locale,
  mode,
  accessStatus,
  title,
  footnotes,
  // Without a text, what is shown is how its translation fares.
  paragraphs.length > 0 || projectionStatus,
]

const ofParagraph = ({ paragraphId, body, format, inlineStyles, commentCount }: ReaderChapterParagraph) => [
  paragraphId,
  body,
  format,
  inlineStyles,
  commentCount,
]

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/** Whether a reader would see no difference between two answers for a chapter, apart from what they chose themselves. */
export function hasSameContent(one: Chapter, other: Chapter): boolean {
  const [a, b] = [serverChapterOf(one), serverChapterOf(other)]
  return (
    a.paragraphs.length === b.paragraphs.length &&
    a.inlineAnnotations.length === b.inlineAnnotations.length &&
    isSame(ofChapter(a), ofChapter(b)) &&
    a.paragraphs.every((paragraph, index) => isSame(ofParagraph(paragraph), ofParagraph(b.paragraphs[index]!)))
  )
}
