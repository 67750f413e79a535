import { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import { ReaderReadingOptions } from '../../look/reading-options'
import { bringBlockParts } from '../blocks/bring-blocks'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderChapterText } from './chapter-text'

// A test's chapter may have any of them.
await bringBlockParts()

type Fields = Readonly<Record<string, unknown>>

/** For tests: ten ideographs a line, five lines a page; a line and the gap between paragraphs are 20 high. */
export const testMetrics = (changes: Partial<ReaderTextMetrics> = {}): ReaderTextMetrics => ({
  width: 100,
  firstPageHeight: 100,
  pageHeight: 100,
  baseStyle: { fontSize: 10, lineHeight: 2 },
  textScale: 1,
  textDirection: 'ltr',
  textAlign: 'start',
  annotationOptions: { mentionDisplay: 'inlineCard' },
  readingOptions: { ...ReaderReadingOptions.defaults, firstLineIndent: false },
  chapterEndMinHeight: 0,
  ...changes,
})

/** For tests: a chapter of the given paragraphs, as plain texts or with the fields that the server sends. */
export function testChapter(paragraphs: readonly (string | Fields)[], rest: Fields = {}): ReaderChapterText {
  const chapter = ReaderChapterResponse({
    chapter_id: 'c1',
    paragraphs: paragraphs.map((fields, index) => ({
      paragraph_id: `p${index}`,
      paragraph_index: index,
      ...(typeof fields === 'string' ? { body: fields } : fields),
    })),
    ...rest,
  })
  const { chapterId, inlineAnnotations, footnotes } = chapter
  return { chapterId, heading: null, paragraphs: chapter.paragraphs, annotations: inlineAnnotations, footnotes }
}

/** So many full lines of text. */
export const linesOfText = (count: number): string => '字'.repeat(10 * count)
