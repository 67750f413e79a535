import { type Json, jsonIntOrNull, jsonMap, jsonString, jsonTrimmedOrNull } from '../../core/json'
import { date, flag, int, list, type ModelOf, model, text, trimmedOrNull } from '../../core/model'
import { ReaderBookmarkPosition } from './bookmark-position'

/** A place in a unit of a book of the reader's own. */
export interface ReaderPersonalBookmarkPosition {
  readonly paragraphIndex: number
  readonly offset: number
  readonly textPrefix: string
  readonly textSuffix: string
  readonly paragraphContentHash: string | null
}

export const ReaderPersonalBookmarkPosition = {
  fromJsonOrNull(map: Json): ReaderPersonalBookmarkPosition | null {
    const paragraphIndex = jsonIntOrNull(map, 'paragraph_index') ?? -1
    const offset = jsonIntOrNull(map, 'offset') ?? -1
    if (paragraphIndex < 0 || offset < 0) return null
    return {
      paragraphIndex,
      offset,
      textPrefix: jsonString(map, 'text_prefix'),
      textSuffix: jsonString(map, 'text_suffix'),
      paragraphContentHash: jsonTrimmedOrNull(map, 'paragraph_content_hash'),
    }
  },

  toJson: (position: ReaderPersonalBookmarkPosition): Json => ({
    paragraph_index: position.paragraphIndex,
    offset: position.offset,
    ...(position.textPrefix && { text_prefix: position.textPrefix }),
    ...(position.textSuffix && { text_suffix: position.textSuffix }),
    ...(position.paragraphContentHash !== null && { paragraph_content_hash: position.paragraphContentHash }),
  }),
}

const position = (map: Json) => ReaderBookmarkPosition.fromJsonOrNull(jsonMap(map, 'position'))

/** A marked place in a work or in a book of the reader's own; without a position the chapter as a whole. */
export const ReaderBookmark = model({
  personalBookId: text('personal_book_id'),
  personalUnitId: text('personal_unit_id'),
  personalPosition: (map) => ReaderPersonalBookmarkPosition.fromJsonOrNull(jsonMap(map, 'personal_position')),
  /** Empty for a chapter as a whole, which has at most one in each language. */
  bookmarkId: text('bookmark_id'),
  anchorKind: text('anchor_kind'),
  workId: text('work_id'),
  chapterId: text('chapter_id'),
  chapterNo: int('chapter_no'),
  locale: text('locale'),
  workTitle: text('work_title'),
  chapterTitle: text('chapter_title'),
  available: (map) => map.available !== false,
  createdAt: date('created_at'),
  position,
})
export interface ReaderBookmark extends ModelOf<typeof ReaderBookmark> {}

export const ReaderBookmarkListResponse = model({
  nextCursor: trimmedOrNull('next_cursor'),
  items: list('items', ReaderBookmark),
})
export interface ReaderBookmarkListResponse extends ModelOf<typeof ReaderBookmarkListResponse> {}

/** Whether a chapter as a whole is marked. */
export const ReaderBookmarkState = model({ bookmarked: flag('bookmarked'), position })

export const ReaderPersonalBookmark = model({ unitId: text('unit_id'), bookmarked: flag('bookmarked') })
