import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'

/** What pages are made from, wherever it comes from. */
export type ReaderText = Pick<
  ReaderChapterResponse,
  | 'accessStatus'
  | 'chapterId'
  | 'headerImageUrl'
  | 'chapterNo'
  | 'title'
  | 'locale'
  | 'mode'
  | 'paragraphs'
  | 'footnotes'
  | 'inlineAnnotations'
  | 'projectionId'
  | 'projectionStatus'
  | 'sourceVersion'
>
