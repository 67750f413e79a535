/*
 * Turns the server's JSON about comments, likes and ratings of a shared book into typed objects.
 * These are functions from the raw map to a value, which ReaderLibraryCircleApi hands to its
 * requests as parsers. Review answers are read twice from the same map, once by the works' review
 * parser and once for the rating, and the two results are merged.
 */
import { type Json, jsonInt, jsonIntOrNull } from '../../core/json'
import { date, double, flag, int, list, type ModelOf, model, text, textOrNull } from '../../core/model'
import { reviewState } from '../comments/comment'
import { ReaderWorkReviewListResponse } from '../works/reader-work-api'

/**
 * An index that reads as null becomes -1, so that the filter below drops it instead of counting it
 * for paragraph 0. [-1, 3] and [4, 0] are both dropped and [4, 2] stays, so a paragraph without
 * comments has no entry at all.
 */
const countOfParagraph = (map: Json) => [jsonIntOrNull(map, 'paragraph_index') ?? -1, jsonInt(map, 'count')] as const

/** How much is said about a unit. */
export const PersonalLibraryCommentCounts = model({
  unitCommentCount: int('unit_comment_count'),
  /** By the index of the paragraph. */
  paragraphs: (map): ReadonlyMap<number, number> =>
    new Map(list('paragraphs', countOfParagraph, ([index, count]) => index >= 0 && count > 0)(map)),
})
export interface PersonalLibraryCommentCounts extends ModelOf<typeof PersonalLibraryCommentCounts> {}

export const PersonalLibraryCommentMutationResult = model({
  commentId: text('comment_id'),
  status: reviewState('status'),
  editedAt: date('edited_at'),
  sourceLocale: textOrNull('source_locale'),
})
export interface PersonalLibraryCommentMutationResult extends ModelOf<typeof PersonalLibraryCommentMutationResult> {}

export const PersonalLibraryCommentLike = model({
  commentId: text('comment_id'),
  likeCount: int('like_count'),
  liked: flag('liked'),
})

/**
 * Spread last into the review answer, so its two fields win over fields of the same name.
 */
const CircleRating = model({ averageRating: double('average_rating'), ratingCount: int('rating_count') })

/** What the readers of a shared book say of it: a work's reviews, and their average. */
export const PersonalLibraryReviewListResponse = (map: Json) => ({
  ...ReaderWorkReviewListResponse(map),
  ...CircleRating(map),
})
export type PersonalLibraryReviewListResponse = ReturnType<typeof PersonalLibraryReviewListResponse>
