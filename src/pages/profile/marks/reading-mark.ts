import { ReaderAnnotationScope } from '../../../api/reader/annotation-scope'
import type { ReaderBookmark } from '../../../api/reader/bookmark'
import type { ReaderHighlight } from '../../../api/reader/highlight'
import { openBookmark, openHighlight } from '../../../common/marks/open-mark'

export type ReadingMarkFilter = 'all' | 'highlights' | 'notes' | 'bookmarks'
export const readingMarkFilters = ['all', 'highlights', 'notes', 'bookmarks'] as const

/** A highlight, which may carry a note, or a bookmark, in a work or in a book of the reader's own. */
export interface ReadingMark {
  readonly id: string
  /** Of the book. */
  readonly bookKey: string
  readonly isPersonal: boolean
  readonly kind: 'highlight' | 'note' | 'bookmark'
  readonly quote: string
  readonly note: string
  readonly workTitle: string
  readonly chapterId: string
  readonly chapterNo: number
  readonly chapterTitle: string
  readonly paragraphIndex: number
  readonly offset: number
  readonly addedAt: Date | null
  readonly available: boolean
  /** The words aren't in the book any more. */
  readonly isLost: boolean
  /** Null for a bookmark. */
  readonly highlight: ReaderHighlight | null
  readonly open: () => void
}

export const markOfHighlight = (highlight: ReaderHighlight): ReadingMark => ({
  id: highlight.highlightId,
  bookKey: highlight.ownerKey,
  isPersonal: highlight.personalBookId !== '',
  kind: highlight.hasNote ? 'note' : 'highlight',
  quote: highlight.selectedText.trim(),
  note: highlight.noteBody.trim(),
  workTitle: highlight.workTitle,
  chapterId: highlight.chapterId || highlight.personalUnitId,
  chapterNo: highlight.chapterNo,
  chapterTitle: highlight.chapterTitle.trim(),
  paragraphIndex: highlight.paragraphIndex,
  offset: highlight.selectionStartOffset,
  addedAt: highlight.createdAt,
  available: highlight.available,
  isLost: highlight.anchorStatus === 'orphaned',
  highlight,
  open: () => openHighlight(highlight),
})

export function markOfBookmark(bookmark: ReaderBookmark): ReadingMark {
  const { personalBookId, personalUnitId, workId, chapterId, bookmarkId, locale } = bookmark
  const place = bookmark.personalPosition ?? bookmark.position
  return {
    id: `bookmark-${bookmarkId || `${personalUnitId || chapterId}-${locale}`}`,
    bookKey: personalBookId ? ReaderAnnotationScope.personalKey(personalBookId) : workId,
    isPersonal: personalBookId !== '',
    kind: 'bookmark',
    quote: `${place?.textPrefix ?? ''}${place?.textSuffix ?? ''}`.trim(),
    note: '',
    workTitle: bookmark.workTitle,
    chapterId: chapterId || personalUnitId,
    chapterNo: bookmark.chapterNo,
    chapterTitle: bookmark.chapterTitle.trim(),
    paragraphIndex: place?.paragraphIndex ?? 0,
    offset: place?.offset ?? 0,
    addedAt: bookmark.createdAt,
    available: bookmark.available,
    isLost: false,
    highlight: null,
    open: () => openBookmark(bookmark),
  }
}

const kindsOf: Readonly<Record<ReadingMarkFilter, readonly ReadingMark['kind'][]>> = {
  all: ['highlight', 'note', 'bookmark'],
  highlights: ['highlight', 'note'],
  notes: ['note'],
  bookmarks: ['bookmark'],
}

export const matchesFilter = ({ kind }: ReadingMark, filter: ReadingMarkFilter): boolean =>
  kindsOf[filter].includes(kind)

export const byPosition = (a: ReadingMark, b: ReadingMark): number =>
  a.chapterNo - b.chapterNo || a.paragraphIndex - b.paragraphIndex || a.offset - b.offset

/** What the book of these marks is called, as far as one of them says it. */
export const titleOf = (marks: readonly ReadingMark[]): string =>
  marks.find(({ workTitle }) => workTitle.trim())?.workTitle.trim() ?? ''

/** In the order in which the groups begin. */
export function groupMarks(
  marks: readonly ReadingMark[],
  keyOf: (mark: ReadingMark) => string,
): readonly (readonly [ReadingMark, ...ReadingMark[]])[] {
  const groups = new Map<string, [ReadingMark, ...ReadingMark[]]>()
  for (const mark of marks) {
    const group = groups.get(keyOf(mark))
    if (group) group.push(mark)
    else groups.set(keyOf(mark), [mark])
  }
  return [...groups.values()]
}
