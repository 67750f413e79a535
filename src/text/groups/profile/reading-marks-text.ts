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
