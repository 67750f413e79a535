import type { ReaderBookmark, ReaderBookmarkPosition, ReaderPersonalBookmarkPosition } from '../../api/reader/bookmark'
import { isJsonObject } from '../../core/json'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'

export interface ChapterBookmarkChange {
  readonly workId: string
  readonly chapterId: string
  readonly locale: string
  /** Where to put a new one; none for the chapter as a whole. */
  readonly position: ReaderBookmarkPosition | null
  /** The one to take away. */
  readonly existing: ReaderBookmark | null
}

/** In a book of the reader's own. */
export interface UnitBookmarkChange {
  readonly bookId: string
  readonly unitId: string
  readonly isMarked: boolean
  readonly position: ReaderPersonalBookmarkPosition | null
}

type BookmarkChange = ChapterBookmarkChange | UnitBookmarkChange
type Open = Readonly<Record<string, BookmarkChange>>

/** `app/kept-requests.ts` looks for it at the next start. */
const record: AccountRecord<Open> = {
  key: 'kept.bookmarks',
  fromJson: (json) => (isJsonObject(json) ? (json as Open) : {}),
}

/** What the reader has changed and the server hasn't answered yet, by the place of each. It outlives the app. */
export const openBookmarkChanges = {
  all: (): Open => find(localStorageService).readRecord(record),

  keep: (place: string, change: BookmarkChange): void =>
    find(localStorageService).changeRecord(record, (open) => ({ ...open, [place]: change })),

  forget: (place: string): void =>
    find(localStorageService).changeRecord(record, ({ [place]: _, ...others }) =>
      Object.keys(others).length > 0 ? others : null,
    ),
}
