import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import type { ReaderFootnote, ReaderTextRange } from '../../../api/reader/chapter/text-marks'
import { hasSameContent } from '../../../reader/session/same-content'

const spaceEntities = /&nbsp(?:;|(?=\s|$))/gi
const emptyLines = /\r?\n[ \t]*\r?\n+/g

/** In one pass, also where thousands of blocks are begun and none is ended. */
function withoutImages(body: string): string {
  const parts = body.split(/\[\/img\]/i)
  const last = parts.pop()!
  const kept = parts.map((part) => {
    const start = part.search(/\[img\]/i)
    return start < 0 ? `${part}[/img]` : part.slice(0, start)
  })
  return kept.join('') + last
}

const clean = (body: string) => withoutImages(body).replace(spaceEntities, ' ').replace(emptyLines, '\n')

/** Headings and notes of the edition would keep the reader from the story; a chapter of nothing else keeps them. */
function paragraphsToRead({ paragraphs }: ReaderChapterResponse): readonly ReaderChapterParagraph[] {
  const story = paragraphs.filter(({ role, illustration }) => !role || (role === 'illustration' && illustration))
  return story.length > 0 ? story : paragraphs
}

/** Where a mark on the received text lies in the cleaned one; null when its words changed. */
function moved({ body }: ReaderChapterParagraph, text: string, start: number, end: number): number | null {
  if (start < 0 || start > end || end > body.length) return null
  const newStart = clean(body.slice(0, start)).trimStart().length
  return text.slice(newStart, newStart + end - start) === body.slice(start, end) ? newStart : null
}

/** A chapter as a card shows it: plain paragraphs without the edition's own look, with all marks on the same words. */
export function trialChapterOf(chapter: ReaderChapterResponse): ReaderChapterResponse {
  const received = new Map(chapter.paragraphs.map((paragraph) => [paragraph.paragraphIndex, paragraph]))
  const paragraphs = paragraphsToRead(chapter).flatMap((paragraph) => {
    const body = clean(paragraph.body).trim()
    if (body === '') return []
    return { ...paragraph, body, role: null, format: null, contentHash: null, inlineStyles: [], mediaRuns: [] }
  })
  const texts = new Map(paragraphs.map(({ paragraphIndex, body }) => [paragraphIndex, body]))

  const placeOf = (paragraphIndex: number, start: number, end: number) => {
    const text = texts.get(paragraphIndex)
    const paragraph = received.get(paragraphIndex)
    return text === undefined || !paragraph ? null : moved(paragraph, text, start, end)
  }
  const moveMark = <Mark extends ReaderTextRange>(mark: Mark): readonly Mark[] => {
    const { paragraphIndex, startOffset, endOffset } = mark
    const start = placeOf(paragraphIndex, startOffset, endOffset)
    if (start === null) return []
    return start === startOffset
      ? [mark]
      : [{ ...mark, startOffset: start, endOffset: start + endOffset - startOffset, hasRange: true }]
  }
  const moveFootnote = (note: ReaderFootnote): ReaderFootnote => {
    const { paragraphIndex, startOffset, endOffset } = note
    const hasPlace = startOffset !== null && endOffset !== null && startOffset < endOffset
    const start = hasPlace ? placeOf(paragraphIndex, startOffset, endOffset) : null
    if (!hasPlace || start === null) return { ...note, startOffset: null, endOffset: null }
    if (start === startOffset) return note
    return { ...note, startOffset: start, endOffset: start + endOffset - startOffset, inlineStyles: [] }
  }

  return {
    ...chapter,
    paragraphs,
    inlineAnnotations: chapter.inlineAnnotations.flatMap((note) =>
      moveMark(note).map((own) => (own === note ? note : { ...own, rangeDetached: false })),
    ),
    termMarks: chapter.termMarks.flatMap(moveMark),
    footnotes: chapter.footnotes.filter(({ paragraphIndex }) => texts.has(paragraphIndex)).map(moveFootnote),
  }
}

/** Neither what is read nor what can be done with it is different. */
export const isSameTrialChapter = (one: ReaderChapterResponse, other: ReaderChapterResponse): boolean =>
  one.aiExplainEnabled === other.aiExplainEnabled &&
  one.projectionId === other.projectionId &&
  one.translationCandidateId === other.translationCandidateId &&
  hasSameContent(one, other)
