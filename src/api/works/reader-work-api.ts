import { jsonStringOrNull } from '../../core/json'
import {
  date,
  flag,
  int,
  intOrNull,
  list,
  looseFlag,
  type ModelOf,
  model,
  objectOrNull,
  text,
  textOrNull,
} from '../../core/model'
import { find, service } from '../../core/registry'
import { baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { ReaderCommentReply, ReaderWorkReview, reviewState } from '../comments/comment'
import { CommentSubmissionsApi, commentReplyBody } from '../comments/comment-submissions-api'
import { ReaderRelatedWork, ReaderWorkDetailResponse } from './reader-work'

export const ReaderWorkReviewListResponse = model({
  total: int('total'),
  items: list('items', ReaderWorkReview),
  myRating: intOrNull('my_rating'),
  myReview: objectOrNull('my_review', ReaderWorkReview),
})
export interface ReaderWorkReviewListResponse extends ModelOf<typeof ReaderWorkReviewListResponse> {}

const ReviewEdit = model({
  editedAt: date('edited_at'),
  sourceLocale: textOrNull('source_locale'),
  state: reviewState('status'),
})

/** How the server must have chosen similar books for them to be worth showing. */
const shownStrategies: readonly string[] = [
  'classification_with_catalog_fallback',
  'catalog_fallback',
  'source_not_readable',
]

export const SimilarBooks = model({
  /** Whether the work's page offers them at all. */
  isOffered: (map) => shownStrategies.includes(jsonStringOrNull(map, 'strategy') ?? ''),
  items: list('items', ReaderRelatedWork),
})
export interface SimilarBooks extends ModelOf<typeof SimilarBooks> {}

/** One place in a work where the searched words stand. */
export const ReaderWorkContentSearchItem = model({
  chapterId: text('chapter_id'),
  chapterNo: int('chapter_no'),
  chapterTitle: text('chapter_title'),
  paragraphIndex: int('paragraph_index'),
  charOffset: int('char_offset'),
  matchLength: int('match_length'),
  snippet: text('snippet'),
  snippetMatchStart: int('snippet_match_start'),
  snippetMatchLength: int('snippet_match_length'),
})
export interface ReaderWorkContentSearchItem extends ModelOf<typeof ReaderWorkContentSearchItem> {}

export const ReaderWorkContentSearchResponse = model({
  /** There are more places than the server lists. */
  truncated: looseFlag('truncated'),
  items: list('items', ReaderWorkContentSearchItem),
})
export interface ReaderWorkContentSearchResponse extends ModelOf<typeof ReaderWorkContentSearchResponse> {}

/** How far a work is translated into a language. */
const TranslationLocale = model({
  locale: text('locale'),
  isSource: flag('source'),
  allowBody: flag('allow_book_body'),
  readyCount: int('ready_count'),
  isEnabled: ({ policy_status }) => policy_status === 'enabled',
})
export interface TranslationLocale extends ModelOf<typeof TranslationLocale> {}

const translations = list('locales', TranslationLocale, ({ locale, isSource }) => locale !== '' && !isSource)

export interface TakedownRequest {
  readonly identity: string
  readonly contactEmail: string
  readonly requestedAction: string
  readonly proofRefs: readonly string[]
}

const open = { authMode: 'optionalToken' } as const

/** Works as readers see them: what they are, what others say of them, and who has a claim to them. */
export class ReaderWorkApi extends CommentSubmissionsApi {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'conflict',
    'invalid_value',
    'rate_limited',
    'work_already_claimed',
    'work_attribution_not_found',
    'work_claim_not_allowed',
  ])

  workDetail = (workId: string, locale?: string | null) =>
    this.read(apiPath`/api/v1/reader/works/${workId}`, ReaderWorkDetailResponse, {
      ...open,
      queryParameters: { locale },
    })

  workReviews = (workId: string, limit: number) =>
    this.read(apiPath`/api/v1/reader/works/${workId}/reviews`, ReaderWorkReviewListResponse, {
      ...open,
      queryParameters: { limit },
    })

  createReview = (workId: string, body: string) =>
    this.write('POST', '/api/v1/reader/work-comments', reviewState('status'), { data: { work_id: workId, body } })

  updateReview = (reviewId: string, body: string) =>
    this.write('PUT', apiPath`/api/v1/reader/work-comments/${reviewId}`, ReviewEdit, { data: { body } })

  deleteReview = (reviewId: string) => this.write('DELETE', apiPath`/api/v1/reader/work-comments/${reviewId}`)

  /** Fails when the server speaks of another review than the one that was meant. */
  setReviewLike = (workId: string, reviewId: string, liked: boolean) =>
    this.write(
      'PUT',
      apiPath`/api/v1/reader/works/${workId}/reviews/${reviewId}/like`,
      (map) => {
        const { review_id, like_count, liked: isLiked } = map
        const isCount = Number.isInteger(like_count) && Number(like_count) >= 0
        if (review_id !== reviewId || !isCount || typeof isLiked !== 'boolean') throw invalidResponse()
        return { likeCount: Number(like_count), liked: isLiked }
      },
      { data: { liked } },
    )

  reviewReplies = (workId: string, reviewId: string) =>
    this.readList(apiPath`/api/v1/reader/works/${workId}/reviews/${reviewId}/replies`, ReaderCommentReply, open)

  createReviewReply = (workId: string, reviewId: string, body: string, replyToReplyId?: string | null) =>
    this.write('POST', apiPath`/api/v1/reader/works/${workId}/reviews/${reviewId}/replies`, ReaderCommentReply, {
      data: commentReplyBody(body, replyToReplyId),
    })

  similarBooks = (workId: string) =>
    this.read(apiPath`/api/v1/reader/works/${workId}/similar-books`, SimilarBooks, {
      ...open,
      queryParameters: { limit: 10 },
    })

  /** Every language that the work is or may be translated into; its own is not among them. */
  translationLocales = (workId: string) =>
    this.read(apiPath`/api/v1/reader/works/${workId}/translation-progress`, translations, open)

  searchWorkContent = (workId: string, q: string, mode: 'source' | 'auto', locale: string) =>
    this.read(apiPath`/api/v1/reader/works/${workId}/search`, ReaderWorkContentSearchResponse, {
      ...open,
      queryParameters: { q, mode, locale, limit: 100 },
    })

  submitClaim = (workId: string, proofRefs: readonly string[]) =>
    this.write('POST', apiPath`/api/v1/reader/works/${workId}/claim-requests`, null, {
      data: { proof_refs: proofRefs, declaration_accepted: true },
    })

  submitTakedown = (workId: string, { identity, contactEmail, requestedAction, proofRefs }: TakedownRequest) =>
    this.write('POST', apiPath`/api/v1/reader/works/${workId}/takedown-requests`, null, {
      data: {
        identity,
        contact_email: contactEmail,
        requested_action: requestedAction,
        ...(proofRefs.length > 0 ? { proof_refs: proofRefs } : {}),
      },
    })
}

export const readerWorkApi = service('ReaderWorkApi', () => new ReaderWorkApi(find(httpUtil)))

/** Whether the work can be read in that language today. */
export const isTranslated = ({ isEnabled, allowBody, readyCount }: TranslationLocale): boolean =>
  isEnabled && allowBody && readyCount >= 1
