import { type Json, withoutNulls } from '../../core/json'
import {
  date,
  flag,
  int,
  intOrNull,
  type ModelOf,
  model,
  objectOrNull,
  pageOf,
  text,
  trimmed,
  trimmedOrNull,
  unlessFalse,
} from '../../core/model'

const spot = {
  paragraphIndex: int('paragraph_index', -1),
  /** Characters of the paragraph before it. */
  offset: int('offset', -1),
  /** The words before and behind it. */
  textPrefix: text('text_prefix'),
  textSuffix: text('text_suffix'),
  paragraphContentHash: trimmedOrNull('paragraph_content_hash'),
}

const PersonalPosition = model(spot)
/** A place in a unit of a book of the reader's own. */
export interface ReaderPersonalBookmarkPosition extends ModelOf<typeof PersonalPosition> {}

const isSpot = ({ paragraphIndex, offset }: ReaderPersonalBookmarkPosition) => paragraphIndex >= 0 && offset >= 0

export const ReaderBookmarkPosition = model({
  ...spot,
  paragraphId: trimmed('paragraph_id'),
  sourceLocale: trimmed('source_locale'),
  projectionId: trimmedOrNull('projection_id'),
  sourceVersion: intOrNull('source_version'),
})
/** A place in a chapter that is found again in later versions of its text. */
export interface ReaderBookmarkPosition extends ModelOf<typeof ReaderBookmarkPosition> {}

const position = objectOrNull(
  'position',
  ReaderBookmarkPosition,
  (place) => isSpot(place) && place.paragraphId !== '' && place.sourceLocale !== '',
)

export const bookmarkPositionJson = (place: ReaderPersonalBookmarkPosition & Partial<ReaderBookmarkPosition>): Json =>
  withoutNulls({
    paragraph_id: place.paragraphId,
    paragraph_index: place.paragraphIndex,
    offset: place.offset,
    source_locale: place.sourceLocale,
    text_prefix: place.textPrefix || null,
    text_suffix: place.textSuffix || null,
    paragraph_content_hash: place.paragraphContentHash,
    projection_id: place.projectionId,
    source_version: place.sourceVersion,
  })

/** A marked place in a work or in a book of the reader's own; without a position the chapter as a whole. */
export const ReaderBookmark = model({
  personalBookId: text('personal_book_id'),
  personalUnitId: text('personal_unit_id'),
  personalPosition: objectOrNull('personal_position', PersonalPosition, isSpot),
  /** Empty for a chapter as a whole, which has at most one in each language. */
  bookmarkId: text('bookmark_id'),
  anchorKind: text('anchor_kind'),
  workId: text('work_id'),
  chapterId: text('chapter_id'),
  chapterNo: int('chapter_no'),
  locale: text('locale'),
  workTitle: text('work_title'),
  chapterTitle: text('chapter_title'),
  available: unlessFalse('available'),
  createdAt: date('created_at'),
  position,
})
export interface ReaderBookmark extends ModelOf<typeof ReaderBookmark> {}

export const ReaderBookmarkListResponse = model(pageOf(ReaderBookmark))
export interface ReaderBookmarkListResponse extends ModelOf<typeof ReaderBookmarkListResponse> {}

/** Whether a chapter as a whole is marked. */
export const ReaderBookmarkState = model({ bookmarked: flag('bookmarked'), position })

export const ReaderPersonalBookmark = model({ unitId: text('unit_id'), bookmarked: flag('bookmarked') })
