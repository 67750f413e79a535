/*
 * Carries requests about an account's own books to the server and parses the answers. A file comes
 * in through createImport, whose session id is then needed to look at the import, commit it or
 * cancel it; the commit answers with the finished book. Books, changes and units go through the
 * private storable helper, which pairs the parsed data with the server's word on keeping it.
 * Pictures go through bytes as raw data, and the other calls use the inherited read and write
 * directly.
 */
import type { Json } from '../../core/json'
import type { Read } from '../../core/latest'
import { flag, int, list, type ModelOf, model, objects, pageOf, text } from '../../core/model'
import { find, service } from '../../core/registry'
import { asMap } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { BackendApiError } from '../../net/backend-api-error'
import { HttpReply } from '../../net/http-answer-reading'
import { httpUtil } from '../../net/http-util'
import { ReaderWorkContentSearchResponse } from '../works/reader-work-api'
import { circlePath, LibraryArea } from './library-area'
import {
  PersonalLibraryBook,
  PersonalLibraryBookDetail,
  type PersonalLibraryReadingStateDraft,
  PersonalLibraryReadingStateResult,
  type PersonalLibraryViewMode,
} from './library-book'
import { PersonalLibraryCapabilities } from './library-capabilities'
import { PersonalLibraryImport } from './library-import'
import { PersonalLibraryUnit } from './library-unit'

export const PersonalLibraryBookList = model({ ...pageOf(PersonalLibraryBook), syncCursor: int('sync_cursor') })
export interface PersonalLibraryBookList extends ModelOf<typeof PersonalLibraryBookList> {}

/** What has happened to a reader's books since they were last asked for. */
export const PersonalLibraryChanges = model({
  books: list('books', PersonalLibraryBook),
  /** Ids of books that are gone. */
  removed: list('removed', text('book_id'), (id) => id !== ''),
  nextSince: int('next_since'),
  hasMore: flag('has_more'),
  /** Too long ago: all books are to be listed anew. */
  resyncRequired: flag('resync_required'),
})
export interface PersonalLibraryChanges extends ModelOf<typeof PersonalLibraryChanges> {}

/** An answer, and whether the server lets the device keep a copy. */
export interface Storable<T> {
  readonly data: T
  readonly storable: boolean
}

/**
 * Shared by updateBook and commitImport, which treat a null sourceLocale differently: the first
 * sends it as null, the second leaves the key out of the body.
 */
interface BookFields {
  readonly title: string
  readonly authorName: string
  readonly sourceLocale: string | null
}

/**
 * The limit sent by both books and changes. It bounds one answer, not the whole library: a longer
 * list goes on through the cursor of books or the since of changes.
 */
const wholeList = 100

/** Readers' own books: how they come in, what they hold, and where their reader stands. */
export class ReaderLibraryApi extends LibraryArea {
  capabilities = () => this.storable('/api/v1/reader/library/capabilities', PersonalLibraryCapabilities)

  books = (cursor: string | null = null) =>
    this.storable('/api/v1/reader/library/books', PersonalLibraryBookList, { limit: wholeList, cursor })

  /**
   * The answer's nextSince and hasMore tell where to go on and whether to. Look at resyncRequired
   * first, since it means that these changes are no substitute for a new listing.
   */
  changes = (since: number) =>
    this.storable('/api/v1/reader/library/changes', PersonalLibraryChanges, { since, limit: wholeList })

  book = (bookId: string) => this.storable(apiPath`/api/v1/reader/library/books/${bookId}`, PersonalLibraryBookDetail)

  /**
   * Sends all three fields on each call, so a caller that changes only the title must pass the
   * present author and locale along with it.
   */
  updateBook = (bookId: string, { title, authorName, sourceLocale }: BookFields) =>
    this.write('PATCH', apiPath`/api/v1/reader/library/books/${bookId}`, PersonalLibraryBookDetail, {
      data: { title, author_name: authorName, source_locale: sourceLocale },
    })

  deleteBook = (bookId: string) => this.write('DELETE', apiPath`/api/v1/reader/library/books/${bookId}`)

  /**
   * Bare bytes, without the storable flag that the book itself comes with.
   */
  cover = (bookId: string): Promise<Uint8Array> => this.bytes(apiPath`/api/v1/reader/library/books/${bookId}/cover`)

  /** The locale says which translation is meant. */
  unit = (bookId: string, unitId: string, view: PersonalLibraryViewMode, locale: string | null = null) =>
    this.storable(apiPath`/api/v1/reader/library/books/${bookId}/units/${unitId}`, PersonalLibraryUnit, {
      view,
      locale,
    })

  /** A picture by the digest that the unit's text names. */
  unitImage = (bookId: string, unitId: string, sha256: string): Promise<Uint8Array> =>
    this.bytes(apiPath`/api/v1/reader/library/books/${bookId}/units/${unitId}/images/${sha256}`)

  /** Fails without asking where the server doesn't search in own books. */
  searchContent = (
    bookId: string,
    capabilities: PersonalLibraryCapabilities | null,
    q: string,
  ): Read<ReaderWorkContentSearchResponse> => {
    const { path, contract } = circlePath`/api/v1/reader/library/books/${bookId}/search`
    // Made before the check below, but handed out only if search is offered; otherwise its ask is
    // never called.
    const read = this.gated(
      contract,
      this.read(path, ReaderWorkContentSearchResponse, { queryParameters: { q, limit: 100 } }),
    )
    // Null capabilities count as not offered. PersonalLibraryCapabilities already makes
    // searchEnabled false when enabled is, so the test of enabled matters only for an object built
    // in another way.
    const isOffered = this.contractProposalsEnabled && capabilities?.enabled && capabilities.searchEnabled
    if (isOffered) return read
    // Being async, it turns the throw into a rejected promise, so callers meet the refusal where
    // they would meet a failed request and can tell it by its code.
    const refuse = async () => {
      throw new BackendApiError({ code: 'personal_library_search_disabled', message: '' })
    }
    // Has the same shape as a real read, so callers need no special case: nothing is kept, and
    // asking fails.
    return { kept: () => null, ask: refuse }
  }

  /**
   * A null or empty viewLocale leaves view_locale out of the body altogether. The time goes out in
   * UTC; an invalid Date makes toISOString throw at once, before write is called, and not as a
   * rejected promise.
   */
  putReadingState = (bookId: string, draft: PersonalLibraryReadingStateDraft) =>
    this.write(
      'PUT',
      apiPath`/api/v1/reader/library/books/${bookId}/reading-state`,
      PersonalLibraryReadingStateResult,
      {
        leavesKept: true,
        data: {
          unit_id: draft.unitId,
          offset: draft.offset,
          progress_ratio: draft.progressRatio,
          view_mode: draft.viewMode,
          ...(draft.viewLocale && { view_locale: draft.viewLocale }),
          client_updated_at: draft.clientUpdatedAt.toISOString(),
          device_id: draft.deviceId,
        },
      },
    )

  /** Tells how long the reader has read since the last report. */
  recordReadingSegment = (bookId: string, unitId: string, activeMs: number) =>
    this.write('POST', apiPath`/api/v1/reader/library/books/${bookId}/reading-segments`, null, {
      leavesKept: true,
      data: { unit_id: unitId, active_ms: activeMs },
    })

  /** `format` is the ending of the file's name in small letters. */
  createImport = (file: File, format: string, onSendProgress?: (sent: number, total: number) => void) => {
    // The file travels as the form part "file" under its own name, while the format goes in the
    // query and not in the form.
    const data = new FormData()
    data.append('file', file, file.name)
    return this.write('POST', '/api/v1/reader/library/imports', PersonalLibraryImport, {
      data,
      queryParameters: { format },
      onSendProgress,
    })
  }

  /**
   * Gives what read gives, with kept and ask, and not the promise of a Storable that books gives.
   */
  imports = () => this.read('/api/v1/reader/library/imports', objects('items', PersonalLibraryImport))

  importSession = (sessionId: string) =>
    this.read(apiPath`/api/v1/reader/library/imports/${sessionId}`, PersonalLibraryImport)

  /** Makes the book. Without a locale the server takes the language that it has found. */
  commitImport = (sessionId: string, { title, authorName, sourceLocale }: BookFields, idempotencyKey: string) =>
    this.write('POST', apiPath`/api/v1/reader/library/imports/${sessionId}/commit`, PersonalLibraryBookDetail, {
      headers: { 'Idempotency-Key': idempotencyKey },
      data: { title, author_name: authorName, ...(sourceLocale !== null && { source_locale: sourceLocale }) },
    })

  cancelImport = (sessionId: string) => this.write('DELETE', apiPath`/api/v1/reader/library/imports/${sessionId}`)

  /**
   * For answers that are not JSON: no asMap and no model. The cast checks nothing at run time, so
   * the type rests on getBytes.
   */
  private bytes(path: string): Promise<Uint8Array> {
    return this.request(
      (http) => http.getBytes(path),
      (data) => data as Uint8Array,
    )
  }

  /**
   * Runs a request whose answer the device may perhaps keep. Only the reply's data goes on to
   * parse, so the server's permission has to be picked up on the way, while the whole reply is
   * still at hand.
   */
  private async storable<T>(
    path: string,
    parse: (map: Json) => T,
    queryParameters: Readonly<Record<string, string | number | null>> = {},
  ): Promise<Storable<T>> {
    // Set inside the request's callback and read only after the await; read any earlier, it would
    // still be false. False is also the start value, so nothing counts as storable without a reply
    // that says so.
    let storable = false
    const data = await this.request(
      async (http) => {
        const reply = await http.getReply(path, { queryParameters })
        // Must stay in this callback: the next line passes on the data alone, and parse never sees
        // the reply.
        storable = HttpReply.offlineStorable(reply)
        return reply.data
      },
      (answer) => parse(asMap(answer)),
    )
    return { data, storable }
  }
}

/**
 * The HTTP client is looked up inside the factory, when the service is made, and not when this
 * module is loaded.
 */
export const readerLibraryApi = service('ReaderLibraryApi', () => new ReaderLibraryApi(find(httpUtil)))
