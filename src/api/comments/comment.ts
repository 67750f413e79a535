import { jsonString, jsonStringOrNull } from '../../core/json'
import {
  date,
  type Field,
  flag,
  int,
  intOrNull,
  looseFlag,
  type ModelOf,
  model,
  objects,
  text,
  textOrNull,
  unlessFalse,
  word,
} from '../../core/model'
import { canToggleCommentSource } from '../../core/projected-locale'

/** Whether others can see what a reader wrote. */
export type CommentReviewState = 'pending' | 'published' | 'rejected'

const publishedWords: readonly string[] = ['', 'approved_mock', 'approved', 'published', 'visible']

export const reviewState =
  (key: string): Field<CommentReviewState> =>
  (map) => {
    const status = jsonString(map, key)
    if (publishedWords.includes(status)) return 'published'
    return status === 'rejected' ? 'rejected' : 'pending'
  }

/** What comments, replies and reviews share: who wrote it, in which words and when. */
const written = {
  userId: text('user_id'),
  userDisplayName: text('user_display_name'),
  userAvatarUrl: textOrNull('user_avatar_url'),
  /** As it was written, where `body` is a translation. */
  sourceBody: textOrNull('source_body'),
  sourceLocale: textOrNull('source_locale'),
  projectionStatus: textOrNull('projection_status'),
  likeCount: int('like_count'),
  createdAt: date('created_at'),
  editedAt: date('edited_at'),
}

export const bodyOrSource: Field<string> = (map) => jsonStringOrNull(map, 'body') ?? jsonString(map, 'source_body')

interface Translated {
  readonly body: string
  readonly projectionStatus: string | null
  readonly sourceBody: string | null
}

/** Whether the reader may switch to the words as they were written. */
const hasSourceToggle = ({ body, projectionStatus, sourceBody }: Translated) =>
  canToggleCommentSource(body, projectionStatus, sourceBody)

export const displayBody = (comment: Translated & { readonly hasSourceToggle: boolean }, wantsSource: boolean) =>
  wantsSource && comment.hasSourceToggle ? (comment.sourceBody ?? comment.body) : comment.body

export const ReaderCommentReply = model(
  {
    replyId: text('reply_id'),
    ...written,
    body: bodyOrSource,
    liked: flag('liked'),
    /** Who is answered, when that isn't the comment itself. */
    replyToDisplayName: textOrNull('reply_to_display_name'),
    status: reviewState('status'),
  },
  { hasSourceToggle },
)
export interface ReaderCommentReply extends ModelOf<typeof ReaderCommentReply> {
  /** Of who replies in the discussion of a booklist, from 1. */
  readonly memberLevel?: number | null
}

/** On a paragraph, or on a whole chapter: then it has no paragraph. */
export const ReaderParagraphComment = model(
  {
    commentId: text('comment_id'),
    workId: text('work_id'),
    chapterId: text('chapter_id'),
    paragraphId: text('paragraph_id'),
    paragraphIndex: int('paragraph_index'),
    ...written,
    body: bodyOrSource,
    liked: flag('liked'),
    replyCount: int('reply_count'),
    replies: objects('replies', ReaderCommentReply),
    status: reviewState('status'),
    /** Whether the text it was written on is still there. */
    anchorStatus: word('anchor_status', ['active', 'changed', 'orphaned'], 'active'),
    anchorSourceVersion: intOrNull('anchor_source_version'),
  },
  { hasSourceToggle },
)
export interface ReaderParagraphComment extends ModelOf<typeof ReaderParagraphComment> {}

export const ReaderWorkReview = model(
  {
    reviewId: text('review_id'),
    ...written,
    body: text('body'),
    liked: looseFlag('liked'),
    /** From 1 to 5; 0 for a review without stars. */
    rating: int('rating'),
    helpfulCount: int('helpful_count'),
    replyCount: int('reply_count'),
    replies: objects('replies', ReaderCommentReply),
    /** The server's own word. */
    status: textOrNull('status'),
  },
  { hasSourceToggle },
)
export interface ReaderWorkReview extends ModelOf<typeof ReaderWorkReview> {}

/** Something of the reader's own that the server holds back until somebody has looked at it, or has refused. */
export const ReaderCommentSubmission = model({
  id: text('id'),
  /** Of a reply: the comment that it answers. */
  parentId: textOrNull('parent_id'),
  chapterId: textOrNull('chapter_id'),
  paragraphId: textOrNull('paragraph_id'),
  body: text('body'),
  sourceLocale: textOrNull('source_locale'),
  state: (map): Exclude<CommentReviewState, 'published'> =>
    map.review_state === 'rejected' || map.status === 'rejected' ? 'rejected' : 'pending',
  reviewReasonCategory: textOrNull('review_reason_category'),
  createdAt: date('created_at'),
  /** A change of something that is published already. */
  isEdit: looseFlag('is_edit'),
  editable: unlessFalse('editable'),
  targetType: textOrNull('target_type'),
})
export interface ReaderCommentSubmission extends ModelOf<typeof ReaderCommentSubmission> {}
