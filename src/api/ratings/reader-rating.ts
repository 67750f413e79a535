import { type Json, jsonDateTime, jsonDoubleOrNull, jsonTrimmed } from '../../core/json'

/** A work that the reader has rated. */
export interface ReaderRatingItem {
  readonly workId: string
  readonly title: string
  readonly author: string
  readonly sourceLocale: string
  readonly myRating: number | null
  readonly updatedAt: Date | null
}

export const ReaderRatingItem = {
  fromJson: (json: Json): ReaderRatingItem => ({
    workId: jsonTrimmed(json, 'work_id'),
    title: jsonTrimmed(json, 'title'),
    author: jsonTrimmed(json, 'author'),
    sourceLocale: jsonTrimmed(json, 'source_locale'),
    myRating: jsonDoubleOrNull(json, 'my_rating'),
    updatedAt: jsonDateTime(json, 'updated_at'),
  }),
}
