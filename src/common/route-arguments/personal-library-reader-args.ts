import type { ReaderNotificationDestination } from '../../api/notifications/reader-notification-api'
import type { ReaderPersonalBookmarkPosition } from '../../api/reader/bookmark'
import type { ReaderHighlight } from '../../api/reader/highlight'
import type { ReaderAnchor } from './reader-route-args'

interface PersonalLibraryReaderOptions {
  readonly unitId?: string
  /** Where in the unit, told in the paragraphs that the server counts. */
  readonly anchor?: ReaderAnchor
  readonly highlight?: ReaderHighlight
  readonly bookmarkPosition?: ReaderPersonalBookmarkPosition
  /** What others say, shown over the text once that is there: of the book, of the unit or of one of its paragraphs. */
  readonly openCommentsMode?: 'book_review' | 'unit' | 'paragraph'
  /** The comment that somebody was told of. */
  readonly commentDestination?: ReaderNotificationDestination
}

/** Which of the reader's own books the reader opens, and where in it. Without a unit it opens where they left it. */
export class PersonalLibraryReaderArgs {
  constructor(
    readonly bookId: string,
    readonly options: PersonalLibraryReaderOptions = {},
  ) {}
}
