import { splitChapterTitle } from '../../chapter-title'
import { choice } from '../../choice'
import { at, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** The marks in one book. */
export class VarnelReadingMarksBookPageText extends texts('pages.profileReadingMarksBook', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  refreshFailed: plain,
  empty: plain,
  emptyFiltered: plain,
  filterLabel: plain,
  filter: at('filters', choice(['all', 'highlights', 'notes', 'bookmarks'], { of: format('count') })),
  total: plural('count'),
  kind: at('kinds', choice(['bookmark', 'highlight', 'note'])),
  chapter: format('chapter'),
  chapterWithTitle: format('chapter', 'title'),
  chapterUnknown: plain,
  continueReading: plain,
  export: plain,
  exportEmpty: plain,
}) {
  chapterHeading(chapter: number, title: string): string {
    if (chapter <= 0) return title || this.chapterUnknown
    const { rest } = splitChapterTitle(title)
    return rest ? this.chapterWithTitle({ chapter, title: rest }) : this.chapter({ chapter })
  }
}
