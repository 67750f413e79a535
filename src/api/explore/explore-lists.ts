/*
 * Describes how answers about works, booklists, rankings and searches are read, as models put
 * together from small field readers. A field is a function from the JSON map to a value; the
 * `required` ones throw `invalidResponse` where the value is missing or of the wrong kind.
 * `requiredPageOf` gives the fields that paged answers share. The two `verify` functions stand
 * apart from the models: a caller runs them on the raw map before it builds the model, because the
 * echoed filters don't appear in the result.
 */
import { isJsonObject, type Json, jsonIntOrNull, jsonList } from '../../core/json'
import {
  date,
  double,
  type Field,
  int,
  list,
  type ModelOf,
  model,
  object,
  objectOrNull,
  text,
  textOrNull,
  trimmedOrNull,
} from '../../core/model'
import { invalidResponse } from '../../net/backend-api-error'
import { Failure } from '../../platform/failure'
import { BookTagSelection } from './book-tag-selection'
import { CatalogClassification } from './classification'

// The explore lists are read strictly: a card without an id would lead nowhere.

export const requiredText =
  (key: string): Field<string> =>
  (map) => {
    const value = map[key]
    // Only a non-text or the empty text fails; a text of spaces passes and is returned untrimmed.
    if (typeof value !== 'string' || value === '') throw invalidResponse()
    return value
  }

export const requiredInt =
  (key: string): Field<number> =>
  (map) => {
    const value = jsonIntOrNull(map, key)
    // Compared with null and not by truthiness, so a count of 0 is a valid value.
    if (value === null) throw invalidResponse()
    return value
  }

export const requiredList =
  <T>(key: string, item: Field<T>): Field<readonly T[]> =>
  (map) => {
    // An empty list and a missing one are different things here: [] gives [], while an absent or
    // null value fails.
    if (!Array.isArray(map[key])) throw invalidResponse()
    return jsonList(map, key, item)
  }

/**
 * Returns bare fields and not a model, so that a response can spread them beside its own, as the
 * ranking does with `computedAt`.
 */
export const requiredPageOf = <T>(item: Field<T>) => ({
  items: requiredList('items', item),
  nextCursor: trimmedOrNull('next_cursor'),
})

export const ExploreCatalogCategory = model({
  key: requiredText('key'),
  displayName: text('display_name'),
  workCount: requiredInt('work_count'),
  imageUrl: trimmedOrNull('image_url'),
})
/**
 * Shares its name with the constant, so that one import brings both the reader and the type of
 * what it returns.
 */
export interface ExploreCatalogCategory extends ModelOf<typeof ExploreCatalogCategory> {}

/**
 * A filter needs a display name as well, where a category gets by with its key and count.
 */
const LengthFilter = model({ key: requiredText('key'), displayName: requiredText('display_name') })
export interface ExploreLengthFilter extends ModelOf<typeof LengthFilter> {}

/**
 * For `lengthFilters` the presence of the key decides: absent gives null, [] gives an empty list,
 * and a key that is present but holds null fails in `requiredList`.
 */
export const ExploreCatalogCategoryListResponse = model({
  items: requiredList('items', ExploreCatalogCategory),
  /** Null when the server knows none. */
  lengthFilters: (map) => ('length_filters' in map ? requiredList('length_filters', LengthFilter)(map) : null),
})
export interface ExploreCatalogCategoryListResponse extends ModelOf<typeof ExploreCatalogCategoryListResponse> {}

/** A work as the explore lists show it. */
export const ExploreWorkCard = model({
  workId: requiredText('work_id'),
  title: requiredText('title'),
  author: text('author'),
  summary: text('summary'),
  coverUrl: textOrNull('cover_url'),
  locale: text('locale'),
  projectionStatus: text('projection_status'),
  sourceLocale: textOrNull('source_locale'),
  classification: objectOrNull('classification', CatalogClassification),
})
export interface ExploreWorkCard extends ModelOf<typeof ExploreWorkCard> {}

/**
 * Books inside a booklist come in another shape than work cards, so each is recast first: its
 * recommendation reason serves as the summary and the booklist lends its locale. These values come
 * after the spread and so replace what the book itself holds under the same keys.
 */
const booksOf: Field<readonly ExploreWorkCard[]> = (collection) =>
  jsonList(collection, 'books', (book) =>
    ExploreWorkCard({
      ...book,
      summary: book.recommendation_reason,
      locale: collection.locale,
      projection_status: '',
      classification: null,
    }),
  )

/** A public booklist as the explore lists show it. */
export const ExploreBooklist = model(
  {
    collectionId: requiredText('collection_id'),
    title: requiredText('title'),
    curator: text('owner_label'),
    description: text('description'),
    bookCount: requiredInt('book_count'),
    subscriberCount: requiredInt('subscriber_count'),
    books: booksOf,
    avatarUrl: trimmedOrNull('avatar_url'),
    origin: textOrNull('origin'),
    recommendationReason: trimmedOrNull('recommendation_reason'),
    ownerType: textOrNull('owner_type'),
  },
  {
    isAiGenerated: ({ origin }) => origin === 'ai_generated',
    // A missing owner type becomes the empty text, which isn't in the list, so such a booklist is
    // no editor's pick.
    isEditorPick: ({ ownerType }) => ['operator', 'official', 'system'].includes(ownerType ?? ''),
  },
)
export interface ExploreBooklist extends ModelOf<typeof ExploreBooklist> {}

export const ExploreBooklistPage = model(requiredPageOf(ExploreBooklist))

/**
 * The three metric fields are read from the same nested `metric` object and laid flat beside the
 * rank.
 */
export const ExploreRankingItem = model({
  rank: requiredInt('rank'),
  /** "readers" or "rating"; what the list is ordered by. */
  metricKind: object('metric', text('kind')),
  metricValue: object('metric', double('value')),
  metricCount: object('metric', int('count')),
  publishedAt: date('published_at'),
  work: object('work', ExploreWorkCard),
})
export interface ExploreRankingItem extends ModelOf<typeof ExploreRankingItem> {}

export const ExploreRankingResponse = model({ ...requiredPageOf(ExploreRankingItem), computedAt: date('computed_at') })
export interface ExploreRankingResponse extends ModelOf<typeof ExploreRankingResponse> {}

export const ExploreRecommendationItem = model({
  workId: requiredText('work_id'),
  title: requiredText('title'),
  author: text('author'),
  summary: text('summary'),
  locale: text('locale'),
  projectionStatus: text('projection_status'),
  reasonKey: textOrNull('reason_key'),
  coverUrl: textOrNull('cover_url'),
  sourceLocale: textOrNull('source_locale'),
})
export interface ExploreRecommendationItem extends ModelOf<typeof ExploreRecommendationItem> {}

export const ExploreRecommendationListResponse = model({
  /** Goes back to the server with reports of what the reader saw, to tell which list they mean. */
  requestId: (map) => {
    // Folds an absent id and a null one into null; a number or an object fails instead of being
    // turned into text.
    const id = map.rec_request_id ?? null
    if (id !== null && typeof id !== 'string') throw invalidResponse()
    return id
  },
  locale: text('locale'),
  items: requiredList('items', ExploreRecommendationItem),
})
export interface ExploreRecommendationListResponse extends ModelOf<typeof ExploreRecommendationListResponse> {}

/**
 * `isPaged` looks for the key and not its value. A last page with `next_cursor: null` is still
 * paged, which `nextCursor` alone couldn't tell from an answer without the key.
 */
export const ExploreSearchResponse = model({
  total: requiredInt('total'),
  items: requiredList('items', ExploreWorkCard),
  nextCursor: textOrNull('next_cursor'),
  /** Only then is `total` the count of all matches. */
  isPaged: (map) => 'next_cursor' in map,
})
export interface ExploreSearchResponse extends ModelOf<typeof ExploreSearchResponse> {}

/**
 * A popular work counts as such only with a work id.
 */
export const ExploreHotQuery = model(
  { query: text('query'), metric: text('metric'), kind: text('kind'), workId: textOrNull('work_id') },
  { isPopularWork: ({ kind, workId }) => kind === 'popular_work' && Boolean(workId) },
)
export interface ExploreHotQuery extends ModelOf<typeof ExploreHotQuery> {}

export const hotQueries = list('items', ExploreHotQuery, ({ query }) => query !== '')

/** The server doesn't know how to filter by tags, and has sent everything. */
export class BookTagsIgnored extends Failure {}

/**
 * One of the three keys is enough as an echo, whatever its value, and the tags themselves aren't
 * compared. An absent or empty selection passes without an echo. The failure has its own class, so
 * a caller can tell it from a malformed answer.
 */
export function verifyBookTags(map: Json, wanted: BookTagSelection | undefined): void {
  const isEchoed = ['form_key', 'content_keys', 'domain_keys'].some((key) => key in map)
  if (wanted && !BookTagSelection.isEmpty(wanted) && !isEchoed) throw new BookTagsIgnored('book tags were ignored')
}

/** Fails when the server ignored a filter: the reader would take the list for what they asked for. */
export function verifyFilter(map: Json, key: string, wanted: string | null | undefined): void {
  // Null, undefined and the empty text all mean that no filter was asked for, and skip the check.
  if (wanted && (!isJsonObject(map) || map[key] !== wanted)) throw invalidResponse()
}
