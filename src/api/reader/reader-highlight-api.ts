/*
 * Reads and writes a reader's highlights and bookmarks, for works on the server as well as for
 * books of a personal library. The methods build a path with a query or body and leave sending and
 * parsing to the inherited `read`, `readList`, `readData` and `write`, handing over the function
 * that reads the answer. Marks at places within a chapter depend on a flag held by the shared
 * `http` object, which an answer can change; `bookmarks` therefore compares it before and after
 * its request. Adding or removing such a place first goes through `requireContractProposal`.
 */
import { isJsonObject } from '../../core/json'
import { list } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes, requireList } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'
import {
  bookmarkPositionJson,
  ReaderBookmark,
  ReaderBookmarkListResponse,
  type ReaderBookmarkPosition,
  ReaderBookmarkState,
  ReaderPersonalBookmark,
  type ReaderPersonalBookmarkPosition,
} from './bookmark'
import {
  type ReaderHighlight,
  ReaderHighlightCreateRequest,
  ReaderHighlightListResponse,
  ReaderHighlightUpdateRequest,
  readerHighlightIn,
} from './highlight'

interface HighlightQuery {
  readonly cursor?: string | null
  readonly includePersonal?: boolean
  readonly limit?: number
  /** Asks for what changed since, deletions included. */
  readonly updatedAfter?: string | null
  readonly workId?: string
}

interface BookmarkQuery extends Omit<HighlightQuery, 'updatedAfter'> {}

/**
 * Only handed to `requireContractProposal`, with `:param` where an id goes. The requests build
 * their real paths separately with `apiPath`, so a change of route has to be made in both places.
 */
const positions = '/api/v1/reader/bookmarks/:param/positions'
/**
 * For listings that take no cursor: they make one request for up to 2000 entries and do not ask
 * for more.
 */
const wholeList = { queryParameters: { limit: 2000 } }
/**
 * Gives null and not false when personal entries are not wanted, since `include` takes a word.
 */
const personal = (isWanted: boolean) => (isWanted ? 'personal_library' : null)

/** What readers mark in a text: highlights with their notes, and bookmarks. */
export class ReaderHighlightApi extends ApiClient {
  /**
   * Takes the place of the inherited set, so the base codes must be spread in to remain part of
   * it.
   */
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'authentication_required',
    'session_inactive',
    'invalid_value',
    'not_found',
    'rate_limited',
    'rights_not_available',
    'conflict',
    'chapter_source_changed',
    'chapter_source_updating',
    'retranslation_source_changed',
    'personal_library_disabled',
    'personal_library_book_not_found',
    'personal_library_unit_not_found',
    'personal_library_annotations_disabled',
  ])

  /**
   * One page. Called without an argument it asks for 100 entries without the personal library; to
   * go on, the caller passes a cursor.
   */
  list = ({ cursor, includePersonal = false, limit = 100, updatedAfter, workId }: HighlightQuery = {}) =>
    this.read('/api/v1/reader/highlights', ReaderHighlightListResponse, {
      queryParameters: {
        limit,
        cursor,
        work_id: workId,
        updated_after: updatedAfter,
        include: personal(includePersonal),
      },
    })

  /**
   * Accepts two shapes of answer: an object is read as a list response and gives its `items`,
   * while anything else goes to `requireList` and is read entry by entry.
   */
  listForWork = (workId: string) =>
    this.readData(
      apiPath`/api/v1/reader/works/${workId}/highlights`,
      (data): readonly ReaderHighlight[] =>
        isJsonObject(data) ? ReaderHighlightListResponse(data).items : requireList(data, readerHighlightIn),
      wholeList,
    )

  listForPersonalBook = (bookId: string) =>
    this.readList(apiPath`/api/v1/reader/library/books/${bookId}/highlights`, readerHighlightIn, wholeList)

  create = (request: ReaderHighlightCreateRequest) =>
    this.write('POST', '/api/v1/reader/highlights', readerHighlightIn, {
      data: ReaderHighlightCreateRequest.toJson(request),
    })

  update = (highlightId: string, request: ReaderHighlightUpdateRequest) =>
    this.write('PUT', apiPath`/api/v1/reader/highlights/${highlightId}`, readerHighlightIn, {
      data: ReaderHighlightUpdateRequest.toJson(request),
    })

  delete = (highlightId: string) =>
    this.write('DELETE', apiPath`/api/v1/reader/highlights/${highlightId}`, readerHighlightIn)

  /** Whether places within a chapter can be marked, and not only chapters as a whole. */
  get canBookmarkPositions(): boolean {
    // Read from `http` each time and not kept in a field, because the value may differ after the
    // next answer.
    return this.http.bookmarkPositionsEnabled
  }

  /**
   * Calls itself again with the same query when the flag changed during the request. If it was
   * false before and true after, the first list was asked for without positions and is dropped;
   * the second request sends `include_positions: true` and its list is returned, provided the flag
   * stays as it is.
   */
  bookmarks = async (query: BookmarkQuery = {}): Promise<ReaderBookmarkListResponse> => {
    // A `workId` outweighs `includePersonal`: with both given, `include` becomes null.
    const { workId, cursor, limit = 100, includePersonal = false } = query
    // Must be taken before the request, or there would be no earlier value to compare with.
    const hasPositions = this.canBookmarkPositions
    const queryParameters = {
      work_id: workId,
      include_positions: hasPositions || null,
      cursor,
      limit,
      include: personal(!workId && includePersonal),
    }
    const list = await this.read('/api/v1/reader/bookmarks', ReaderBookmarkListResponse, { queryParameters }).ask()
    // Whoever is the first to ask the server anything learns only with the answer that places can be marked.
    return hasPositions === this.canBookmarkPositions ? list : this.bookmarks(query)
  }

  /** Marks a chapter as a whole, or takes that back. */
  setBookmark = (
    chapterId: string,
    bookmarked: boolean,
    locale: string,
    position: ReaderBookmarkPosition | null = null,
  ) =>
    this.write('PUT', apiPath`/api/v1/reader/bookmarks/${chapterId}`, ReaderBookmarkState, {
      data: {
        bookmarked,
        ...(locale && { locale }),
        ...(bookmarked && position && { position: bookmarkPositionJson(position) }),
      },
    })

  /** Without a position, the chapter's heading is marked. */
  addBookmarkPosition = async (chapterId: string, locale: string, position: ReaderBookmarkPosition | null) => {
    // Comes before the write, so that nothing is sent if it throws; as the method is async, the
    // caller then sees a rejected promise.
    this.http.requireContractProposal('POST', positions)
    const place = position ? { position: bookmarkPositionJson(position) } : { anchor_kind: 'chapter_heading' }
    return this.write('POST', apiPath`/api/v1/reader/bookmarks/${chapterId}/positions`, ReaderBookmark, {
      data: { locale, ...place },
    })
  }

  removeBookmarkPosition = async ({ chapterId, bookmarkId, locale }: ReaderBookmark) => {
    this.http.requireContractProposal('DELETE', `${positions}/:param`)
    const path = apiPath`/api/v1/reader/bookmarks/${chapterId}/positions/${bookmarkId}`
    // An empty locale is turned into null, and the null in place of a model means that no result
    // is read.
    await this.write('DELETE', path, null, { queryParameters: { locale: locale || null } })
  }

  personalBookmarks = (bookId: string) =>
    this.read(apiPath`/api/v1/reader/library/books/${bookId}/bookmarks`, list('items', ReaderPersonalBookmark))

  /**
   * A position counts only together with `bookmarked`: with false, the body is just `{ bookmarked:
   * false }`, even if a position is passed.
   */
  setPersonalBookmark = (
    bookId: string,
    unitId: string,
    bookmarked: boolean,
    position: ReaderPersonalBookmarkPosition | null,
  ) =>
    this.write(
      'PUT',
      apiPath`/api/v1/reader/library/books/${bookId}/units/${unitId}/bookmark`,
      ReaderPersonalBookmark,
      {
        data: {
          bookmarked,
          ...(bookmarked && position && { position: bookmarkPositionJson(position) }),
        },
      },
    )
}

export const readerHighlightApi = service('ReaderHighlightApi', () => new ReaderHighlightApi(find(httpUtil)))
