/*
 * Asks the server for rankings, booklists, search results, banners and tag counts, and saves what
 * a reader likes. A method hands path, parser and options to the inherited `read`, or to `write`
 * for a change. Where an answer has to echo a filter, the method wraps the model in a local
 * `parse` that checks the echo first, so a list for another question isn't turned into a model.
 * The parsers before the class serve answers that are a bare number or a table of counts.
 */
import { isJsonObject, type Json, jsonMap } from '../../core/json'
import type { Read } from '../../core/latest'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { ExploreBannerListResponse, type ExploreBannerPlacement } from './banners'
import { BookTagSelection } from './book-tag-selection'
import { ClassificationDictionary } from './classification'
import {
  ExploreDiscussionCollectionPage,
  ExploreDiscussionPostPage,
  ExploreFrequentCollection,
  ExploreTrendingPost,
} from './discussions'
import {
  ExploreBooklistPage,
  ExploreCatalogCategoryListResponse,
  ExploreRankingResponse,
  ExploreRecommendationListResponse,
  ExploreSearchResponse,
  hotQueries,
  requiredList,
  verifyBookTags,
  verifyFilter,
} from './explore-lists'

/**
 * A null or absent `categoryKey` or `lengthKey` means that the answer isn't checked for that
 * filter. An absent `limit` becomes 20.
 */
export interface RankingQuestion {
  readonly board: 'popular' | 'rating' | 'new' | 'discussed'
  readonly period?: '7d' | '30d'
  readonly categoryKey?: string | null
  readonly lengthKey?: string | null
  readonly bookTags?: BookTagSelection
  readonly cursor?: string
  readonly limit?: number
}

export interface SearchQuestion {
  readonly query?: string
  readonly sort?: 'latest' | 'popular' | 'rating'
  readonly sourceLocale?: string
  readonly categoryKey?: string
  readonly bookTags?: BookTagSelection
  readonly cursor?: string
  readonly limit?: number
}

/** How many works carry each tag, by texts such as "content.mystery". */
export type BookTagCounts = ReadonlyMap<string, number>

/**
 * `Number.isInteger` is false for a string, so "3" is refused like a missing revision, while 0
 * passes. `Number()` is there for the type, which the check doesn't narrow.
 */
function classificationRevision({ revision }: Json): number {
  if (!Number.isInteger(revision) || Number(revision) < 0) throw invalidResponse()
  return Number(revision)
}

/**
 * Strict about the frame, lenient about the entries: a missing `axes` or `items` fails the whole
 * answer, but an entry without a text key or a whole count is left out. Axis "content" with { key:
 * "mystery", work_count: 12 } becomes "content.mystery" → 12.
 */
function bookTagCounts({ axes }: Json): BookTagCounts {
  if (!Array.isArray(axes)) throw invalidResponse()
  const entries = axes.flatMap((value) => {
    const { axis, items } = jsonMap(value)
    if (typeof axis !== 'string' || !Array.isArray(items)) throw invalidResponse()
    // Objects are sifted out first, because taking `key` from a null entry in the next step would
    // throw.
    return items
      .filter(isJsonObject)
      .filter(({ key, work_count }) => typeof key === 'string' && Number.isInteger(work_count))
      .map(({ key, work_count }) => [`${axis}.${key}`, Number(work_count)] as const)
  })
  // If the same axis and key come twice, the later count stands.
  return new Map(entries)
}

/**
 * Zero is a valid answer: no work matches the selection.
 */
function workCount({ work_count }: Json): number {
  if (!Number.isInteger(work_count) || Number(work_count) < 0) throw invalidResponse()
  return Number(work_count)
}

const open = { authMode: 'optionalToken' } as const
/**
 * Without a selection this is an empty object, so spreading it adds no parameters.
 */
const tagQuery = (tags?: BookTagSelection) => (tags ? BookTagSelection.toQuery(tags) : {})

/** Everything in which readers look for their next book. */
export class ExploreApi extends ApiClient {
  catalogCategories = () => this.read('/api/v1/reader/catalog/categories', ExploreCatalogCategoryListResponse, open)

  /**
   * The filters stay in reach of `parse`, so an answer is checked against the very question it
   * belongs to. Asked for "mystery", a list that echoes "fantasy" or no `category_key` at all
   * fails before the model is built.
   */
  rankings = ({ bookTags, limit = 20, ...question }: RankingQuestion): Read<ExploreRankingResponse> => {
    const { board, period, cursor, categoryKey, lengthKey } = question
    const parse = (map: Json) => {
      verifyFilter(map, 'category_key', categoryKey)
      verifyFilter(map, 'length_key', lengthKey)
      verifyBookTags(map, bookTags)
      return ExploreRankingResponse(map)
    }
    return this.read('/api/v1/reader/rankings', parse, {
      ...open,
      queryParameters: {
        board,
        period,
        cursor,
        category_key: categoryKey,
        length_key: lengthKey,
        ...tagQuery(bookTags),
        limit,
      },
    })
  }

  /**
   * The second argument may be left out entirely; then neither cursor nor category is set and the
   * echo check passes.
   */
  publicBooklists = (limit: number, { categoryKey, cursor }: { categoryKey?: string; cursor?: string } = {}) => {
    const parse = (map: Json) => {
      verifyFilter(map, 'category_key', categoryKey)
      return ExploreBooklistPage(map)
    }
    return this.read('/api/v1/reader/collections', parse, {
      ...open,
      queryParameters: { sort: 'popular', cursor, category_key: categoryKey, limit },
    })
  }

  recommendations = (section = 'operator_picks', limit = 20) =>
    this.read('/api/v1/reader/recommendations', ExploreRecommendationListResponse, {
      ...open,
      queryParameters: { section, limit },
    })

  /**
   * `verifyBookTags` runs before the model is built, so a server that can't filter by tags leads
   * to `BookTagsIgnored` and not to a list of everything.
   */
  search = ({ query, sort, sourceLocale, categoryKey, bookTags, cursor, limit = 20 }: SearchQuestion) => {
    const parse = (map: Json) => {
      verifyBookTags(map, bookTags)
      return ExploreSearchResponse(map)
    }
    return this.read('/api/v1/reader/search', parse, {
      ...open,
      queryParameters: {
        q: query,
        sort,
        source_locale: sourceLocale,
        category_key: categoryKey,
        ...tagQuery(bookTags),
        cursor,
        limit,
      },
    })
  }

  banners = (placement: ExploreBannerPlacement) =>
    this.read('/api/v1/reader/explore/banners', ExploreBannerListResponse, { ...open, queryParameters: { placement } })

  /** Booklists that are talked about, three at a time. */
  discussionCollections = (cursor?: string) =>
    this.read('/api/v1/reader/explore/discussion/collections', ExploreDiscussionCollectionPage, {
      ...open,
      queryParameters: { cursor, limit: 3 },
    })

  /** The newest posts of all booklists. */
  discussionPosts = (cursor?: string) =>
    this.read('/api/v1/reader/explore/discussion/posts', ExploreDiscussionPostPage, {
      ...open,
      queryParameters: { cursor, limit: 10 },
    })

  /**
   * Gives a plain array without a cursor, so there is no way to ask for more than these ten.
   */
  trendingPosts = (board: 'overall' | 'rising') =>
    this.read('/api/v1/reader/explore/trending/posts', requiredList('items', ExploreTrendingPost), {
      ...open,
      queryParameters: { board, limit: 10 },
    })

  /**
   * Passes no `authMode`, unlike the other reads here, so the client's own default applies.
   */
  frequentCollections = () =>
    this.read(
      '/api/v1/reader/explore/discussion/frequent-collections',
      requiredList('items', ExploreFrequentCollection),
      { queryParameters: { limit: 4 } },
    )

  /**
   * Fewer than ten may come back, since `hotQueries` drops entries with an empty query.
   */
  hotSearches = () => this.read('/api/v1/reader/search/hot', hotQueries, { ...open, queryParameters: { limit: 10 } })

  deleteRecentSearchQueries = () => this.write('DELETE', '/api/v1/reader/search/recent-queries')

  /**
   * The bare `bookTagCounts` in the call is the parser above the class, not this member, which is
   * reached only through `this`.
   */
  bookTagCounts = () => this.read('/api/v1/reader/catalog/book-tags', bookTagCounts, open)

  /** How many works match a selection. */
  bookTagCount = (selection: BookTagSelection) =>
    this.read('/api/v1/reader/catalog/book-tags/count', workCount, { ...open, queryParameters: tagQuery(selection) })

  /** The new revision, which the next change has to name. A taste is told once for each key. */
  saveClassificationPreference = (
    key: string,
    action: 'like' | 'dislike' | 'clear',
    expectedRevision: number,
    idempotencyKey: string,
  ): Promise<number> =>
    this.write('PUT', '/api/v1/reader/classification-preferences', classificationRevision, {
      headers: { 'Idempotency-Key': idempotencyKey },
      data: { expected_revision: expectedRevision, key, action },
    })

  classificationDictionary = () =>
    this.read('/api/v1/reader/catalog/classification-dictionary', ClassificationDictionary, open)
}

export const exploreApi = service('ExploreApi', () => new ExploreApi(find(httpUtil)))
