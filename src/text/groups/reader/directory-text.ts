import { format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** The table of contents. */
export class VarnelReaderDirectoryText extends texts('reader.directory', {
  title: plain,
  workEntrySubtitle: plain,
  chapterTitle: format('chapter', 'title'),
  count: plural('count'),
  searchCount: plural('count'),
  searchHint: plain,
  clearSearch: plain,
  searchEmpty: plain,
  empty: plain,
  locate: plain,
  locked: plain,
  readingMinutes: format('minutes'),
  sortAsc: plain,
  sortDesc: plain,
  toTop: plain,
  toBottom: plain,
}) {}
