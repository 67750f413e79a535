/*
 * Sends and fetches the comments, replies, likes, reviews and ratings of a shared book. Each
 * method builds its address with circlePath, which yields both the path to request and the
 * contract that belongs to it. Reads hand the contract to gated; changes hand it to
 * requireContractProposal before anything is sent. POST and PUT requests share the private send
 * for this, while deleteComment takes the same two steps itself.
 */
import type { Json } from '../../core/json'
import { list } from '../../core/model'
import { find, service } from '../../core/registry'
import { httpUtil } from '../../net/http-util'
import { ReaderCommentReply, ReaderCommentSubmission, ReaderParagraphComment, reviewState } from '../comments/comment'
import { commentReplyBody } from '../comments/comment-submissions-api'
import type { ReaderParagraphCommentSort } from '../comments/reader-paragraph-comment-api'
import { type CirclePath, circlePath, LibraryArea } from './library-area'
import {
  PersonalLibraryCommentCounts,
  PersonalLibraryCommentLike,
  PersonalLibraryCommentMutationResult,
  PersonalLibraryReviewListResponse,
} from './library-circle'

/** Where in a unit a comment is made, told in the unit's stored paragraphs. */
export interface CommentedUnitPlace {
  /**
   * The four values belong together and are sent as given, so take the index, the hash and both
   * offsets from the same state of the same paragraph.
   */
  readonly paragraphIndex: number
  readonly paragraphContentHash: string
  readonly anchorStartOffset: number
  readonly anchorEndOffset: number
}

/**
 * Made to be spread into a body: undefined, null and an empty string all give {}, so the key is
 * missing rather than null, while 'en' gives { source_locale: 'en' }.
 */
const withLocale = (sourceLocale?: string | null) => (sourceLocale ? { source_locale: sourceLocale } : {})

/**
 * What the readers of a shared book say to each other. A comment, a reply and a review are changed, deleted and liked alike,
 * by the id of the comment.
 */
export class ReaderLibraryCircleApi extends LibraryArea {
  commentCounts = (bookId: string, unitId: string) => {
    // Path and contract come from one template, so the request and the gate cannot come to mean
    // different routes.
    const { path, contract } = circlePath`/api/v1/reader/library/books/${bookId}/units/${unitId}/comment-counts`
    return this.gated(contract, this.read(path, PersonalLibraryCommentCounts))
  }

  /** Without an index: of all paragraphs. */
  paragraphComments = (
    bookId: string,
    unitId: string,
    { paragraphIndex, sort = 'hot' }: { paragraphIndex?: number; sort?: ReaderParagraphCommentSort } = {},
  ) => {
    const { path, contract } = circlePath`/api/v1/reader/library/books/${bookId}/units/${unitId}/paragraph-comments`
    // The index is passed on without a test for truth, so paragraph 0 is asked for as 0 and not
    // mistaken for a missing index. The sort is 'hot' even when the whole options object is left
    // out.
    const queryParameters = { paragraph_index: paragraphIndex, sort }
    return this.gated(contract, this.readList(path, ReaderParagraphComment, { queryParameters }))
  }

  unitComments = (bookId: string, unitId: string) => {
    const { path, contract } = circlePath`/api/v1/reader/library/books/${bookId}/units/${unitId}/comments`
    return this.gated(contract, this.readList(path, ReaderParagraphComment))
  }

  createParagraphComment = (
    bookId: string,
    unitId: string,
    place: CommentedUnitPlace,
    body: string,
    sourceLocale?: string | null,
  ) =>
    this.send(
      'POST',
      circlePath`/api/v1/reader/library/books/${bookId}/units/${unitId}/paragraph-comments`,
      ReaderParagraphComment,
      {
        paragraph_index: place.paragraphIndex,
        paragraph_content_hash: place.paragraphContentHash,
        anchor_start_offset: place.anchorStartOffset,
        anchor_end_offset: place.anchorEndOffset,
        body,
        ...withLocale(sourceLocale),
      },
    )

  createUnitComment = (bookId: string, unitId: string, body: string, sourceLocale?: string | null) =>
    this.send(
      'POST',
      circlePath`/api/v1/reader/library/books/${bookId}/units/${unitId}/comments`,
      ReaderParagraphComment,
      { body, ...withLocale(sourceLocale) },
    )

  commentReplies = (bookId: string, commentId: string) => {
    const { path, contract } = circlePath`/api/v1/reader/library/books/${bookId}/comments/${commentId}/replies`
    return this.gated(contract, this.readList(path, ReaderCommentReply))
  }

  /**
   * The body is built by the same helper that comment-submissions-api exports, so a change there
   * changes these replies too.
   */
  createCommentReply = (bookId: string, commentId: string, body: string, replyToReplyId?: string | null) =>
    this.send(
      'POST',
      circlePath`/api/v1/reader/library/books/${bookId}/comments/${commentId}/replies`,
      ReaderCommentReply,
      commentReplyBody(body, replyToReplyId),
    )

  /**
   * Answers with the id, review state, time of editing and locale, but not the text. A caller that
   * shows the comment has to put in the new body itself.
   */
  updateComment = (bookId: string, commentId: string, body: string) =>
    this.send(
      'PUT',
      circlePath`/api/v1/reader/library/books/${bookId}/comments/${commentId}`,
      PersonalLibraryCommentMutationResult,
      { body },
    )

  deleteComment = async (bookId: string, commentId: string): Promise<void> => {
    const { path, contract } = circlePath`/api/v1/reader/library/books/${bookId}/comments/${commentId}`
    // Comes first so that a throw here rejects the promise before any DELETE goes out. The helper
    // send does not fit, as it takes only POST and PUT and needs a body and a parser.
    this.http.requireContractProposal('DELETE', contract)
    await this.write('DELETE', path)
  }

  /**
   * Sends the state that is wanted, not a switch: repeating it with true asks for a like again and
   * does not take it back.
   */
  setCommentLike = (bookId: string, commentId: string, liked: boolean) =>
    this.send(
      'PUT',
      circlePath`/api/v1/reader/library/books/${bookId}/comments/${commentId}/like`,
      PersonalLibraryCommentLike,
      { liked },
    )

  /** The reader's own words that nobody else sees yet. */
  commentSubmissions = (bookId: string, unitId?: string) => {
    const { path, contract } = circlePath`/api/v1/reader/library/books/${bookId}/comment-submissions`
    // A single request for up to 100 entries, with no cursor to go on from.
    const queryParameters = { unit_id: unitId, limit: 100 }
    return this.gated(contract, this.read(path, list('items', ReaderCommentSubmission), { queryParameters }))
  }

  reviews = (bookId: string, limit = 20) => {
    const { path, contract } = circlePath`/api/v1/reader/library/books/${bookId}/reviews`
    return this.gated(contract, this.read(path, PersonalLibraryReviewListResponse, { queryParameters: { limit } }))
  }

  /**
   * The parser reads only the status from the answer, so callers learn the new review's state and
   * have to fetch the review itself through reviews.
   */
  createReview = (bookId: string, body: string, sourceLocale?: string | null) =>
    this.send('POST', circlePath`/api/v1/reader/library/books/${bookId}/reviews`, reviewState('status'), {
      body,
      ...withLocale(sourceLocale),
    })

  /**
   * The parser throws the answer away. A new average comes only with another call of reviews.
   */
  rate = (bookId: string, rating: number): Promise<void> =>
    this.send('PUT', circlePath`/api/v1/reader/library/books/${bookId}/rating`, () => undefined, { rating })

  /**
   * The one way out for POST and PUT here. The contract is checked before the write, so a throw
   * from the check means that nothing was sent; as the method is async, callers see it as a
   * rejected promise.
   */
  private async send<T>(
    method: 'POST' | 'PUT',
    { path, contract }: CirclePath,
    parse: (map: Json) => T,
    data: Json,
  ): Promise<T> {
    this.http.requireContractProposal(method, contract)
    return this.write(method, path, parse, { data })
  }
}

export const readerLibraryCircleApi = service(
  'ReaderLibraryCircleApi',
  () => new ReaderLibraryCircleApi(find(httpUtil)),
)
