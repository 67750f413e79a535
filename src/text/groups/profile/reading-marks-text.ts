import { at, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** Highlights, notes and bookmarks from every book. */
export class VarnelReadingMarksPageText extends texts('pages.profileReadingMarks', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  empty: plain,
  recentAdded: plain,
  byBook: plain,
  searchMarks: plain,
  marksUnit: plain,
  marks: plural('count'),
  highlights: plural('count'),
  notes: plural('count'),
  bookmarks: plural('count'),
  progress: format('percent'),
  titled: at('bookTitle', format('title')),
  untitled: plain,
  unknownAddedTime: plain,
}) {
  bookTitle(title: string): string {
    return title ? this.titled({ title }) : this.untitled
  }
}

interface BookMarks {
  /** From 0 to 1; null when the book was never opened. */
  readonly progress: number | null
  readonly highlights: number
  readonly notes: number
  readonly bookmarks: number
}

/** "35% read · 12 highlights · 3 notes": what a book holds, without what it has none of. */
export function marksSummary(text: VarnelReadingMarksPageText, marks: BookMarks): string {
  const percent = Math.round(Math.min(Math.max(marks.progress ?? 0, 0), 1) * 100)
  return [
    marks.progress === null ? '' : text.progress({ percent }),
    marks.highlights > 0 ? text.highlights(marks.highlights) : '',
    marks.notes > 0 ? text.notes(marks.notes) : '',
    marks.bookmarks > 0 ? text.bookmarks(marks.bookmarks) : '',
  ]
    .filter((part) => part !== '')
    .join(' · ')
}
