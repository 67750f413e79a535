import { splitChapterTitle } from '../../chapter-title'
import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'
import type { PersonalLibraryText } from '../own-books/personal-library-text'

export class VarnelNotesHighlightsPageText extends texts('pages.profileNotesHighlights', {
  title: plain,
  back: plain,
  retry: plain,
  tabHighlights: plain,
  tabBookmarks: plain,
  loadFailed: plain,
  loadMore: plain,
  loadMoreFailed: plain,
  empty: plain,
  bookmarksLoadFailed: plain,
  bookmarksEmpty: plain,
  bookmarkChapter: format('no'),
  summary: format('highlights', 'notes'),
  filterLabel: plain,
  filterAll: plain,
  sourceWorkOnly: format('work'),
  sourceWithChapter: format('work', 'chapter'),
  sourceWithChapterTitle: format('work', 'chapter', 'title'),
  personalSource: format('source'),
  personalBook: plain,
  unavailable: plain,
  export: plain,
  exportHeading: plain,
  exportNoteLabel: plain,
  exportPersonalWork: format('work'),
  /** Below the heading, when there are more than an export holds. */
  exportCut: format('count'),
  exportEmpty: plain,
  exportFailed: plain,
}) {}

interface Place {
  readonly workTitle: string
  readonly chapterNo: number
  readonly chapterTitle: string
}

/** Where a highlight in a book stands; empty when the book has no title. */
export function highlightSource(text: VarnelNotesHighlightsPageText, highlight: Place): string {
  const { workTitle: work, chapterNo: chapter } = highlight
  if (work.trim() === '') return ''
  if (chapter < 1) return text.sourceWorkOnly({ work })
  const { rest: title } = splitChapterTitle(highlight.chapterTitle)
  return title ? text.sourceWithChapterTitle({ work, chapter, title }) : text.sourceWithChapter({ work, chapter })
}

/** The same for a highlight in a book of the reader's own. */
export function personalHighlightSource(
  text: VarnelNotesHighlightsPageText,
  library: PersonalLibraryText,
  { workTitle, chapterNo, chapterTitle }: Place,
): string {
  const [title, unit] = [workTitle.trim(), chapterTitle.trim()]
  if (!title) return text.personalBook
  const isWhole = chapterNo < 1 && !unit
  return text.personalSource({ source: isWhole ? title : `${title} · ${library.unitLabel(unit, chapterNo)}` })
}
