import { parseIsoDate } from '../../core/iso-date'
import { isJsonObject, type Json } from '../../core/json'
import type { Field, ModelOf } from '../../core/model'
import { model } from '../../core/model'
import { invalidResponse } from '../../net/backend-api-error'

// Numbers that an author counts on: an answer with a hole in it fails as a whole, since a zero in its place would lie.

const count =
  (key: string): Field<number> =>
  (map) => {
    const value = map[key]
    if (!Number.isInteger(value) || Number(value) < 0) throw invalidResponse()
    return Number(value)
  }

const words =
  (key: string): Field<string> =>
  (map) => {
    const value = map[key]
    if (typeof value !== 'string') throw invalidResponse()
    return value
  }

const requiredObject = (value: unknown): Json => {
  if (!isJsonObject(value)) throw invalidResponse()
  return value
}

const part =
  <T>(key: string, read: Field<T>): Field<T> =>
  (map) =>
    read(requiredObject(map[key]))

const parts =
  <T>(key: string, read: Field<T>): Field<readonly T[]> =>
  (map) => {
    const value = map[key]
    if (!Array.isArray(value)) throw invalidResponse()
    return value.map((item) => read(requiredObject(item)))
  }

/** Null where nobody has rated yet; the server says so. */
function average({ average: value }: Json): number | null {
  if (value !== null && typeof value !== 'number') throw invalidResponse()
  return value
}

const Stats = model(
  {
    readers: part(
      'readers',
      model({
        total: count('total'),
        active7d: count('active_7d'),
        active30d: count('active_30d'),
        new7d: count('new_7d'),
        new30d: count('new_30d'),
        engaged: count('engaged'),
        finished: count('finished'),
      }),
    ),
    bookshelf: part(
      'bookshelf',
      model({ total: count('total'), added7d: count('added_7d'), added30d: count('added_30d') }),
    ),
    comments: part(
      'comments',
      model({
        workComments: count('work_comments'),
        chapterComments: count('chapter_comments'),
        paragraphComments: count('paragraph_comments'),
        new7d: count('new_7d'),
        new30d: count('new_30d'),
      }),
    ),
    ratings: part('ratings', model({ count: count('count'), average })),
    locales: parts('locales', model({ locale: words('locale'), readerCount: count('reader_count') })),
    chapters: parts(
      'chapters',
      model({
        chapterNo: count('chapter_no'),
        title: words('title'),
        reachedReaderCount: count('reached_reader_count'),
      }),
    ),
  },
  {
    /** Whether anybody has done anything with the work yet. */
    hasActivity: ({ readers, bookshelf, comments, ratings, locales, chapters }) =>
      [
        ...[readers, bookshelf, comments].flatMap((counts) => Object.values<number>(counts)),
        ratings.count,
        ...locales.map(({ readerCount }) => readerCount),
        ...chapters.map(({ reachedReaderCount }) => reachedReaderCount),
      ].some((number) => number > 0),
  },
)

/** How readers meet a work. */
export function AuthorWorkStats(map: Json) {
  words('work_id')(map)
  if (parseIsoDate(words('generated_at')(map)) === null) throw invalidResponse()
  return Stats(map)
}
export interface AuthorWorkStats extends ModelOf<typeof Stats> {}
