import type { CommentReviewState, ReaderCommentReply, ReaderParagraphComment } from '../../api/comments/comment'
import type { ReaderParagraphCommentApi } from '../../api/comments/reader-paragraph-comment-api'
import type { SafetyTargetType } from '../../api/safety/safety-target'
import type { ReaderWorkApi } from '../../api/works/reader-work-api'
import type { Read } from '../../core/latest'
import type { Page } from '../../core/model'
import { onceMoreOnDeadlock } from '../../net/once-more-on-deadlock'

/** What the server made of a changed text. */
export interface CommentEdit {
  /** As the server has it now, where it says so. */
  readonly body?: string
  readonly state: CommentReviewState
  readonly editedAt: Date | null
  readonly sourceLocale: string | null
}

export interface CommentLike {
  readonly likeCount: number
  readonly liked: boolean
}

/**
 * How the server is asked about one kind of comment. Replies are comments of the same kind there: they are changed, liked
 * and deleted like the comment that they answer.
 */
export interface CommentReplySource {
  /** What a report of such a comment is about. */
  readonly targetType: SafetyTargetType
  /** All of them, or the page that a cursor names. */
  readonly replies: (
    commentId: string,
    cursor?: string,
  ) => Read<readonly ReaderCommentReply[] | Page<ReaderCommentReply>>
  readonly reply: (commentId: string, body: string, replyToReplyId?: string) => Promise<ReaderCommentReply>
  readonly update: (id: string, body: string) => Promise<CommentEdit>
  /** Null when the server speaks of another comment than the one that was meant. */
  readonly setLiked: (id: string, liked: boolean) => Promise<CommentLike | null>
  /** The server turns a like round, whatever it was: after a lost answer it must be read, never sent again. */
  readonly flipsLikes?: boolean
  readonly remove: (id: string) => Promise<void>
  /** Where only members may write and like: lets the reader join. False when they would rather not. */
  readonly admit?: () => Promise<boolean>
  /** The booklist whose discussion it is. */
  readonly collectionId?: string
  /** The most characters of a changed text; 5000 unless said otherwise. */
  readonly longest?: number
}

export const longestComment = ({ longest = 5000 }: Pick<CommentReplySource, 'longest'>): number => longest

const editOf = ({ body, sourceBody, status, editedAt, sourceLocale }: ReaderParagraphComment): CommentEdit => ({
  body: sourceBody ?? body,
  state: status,
  editedAt,
  sourceLocale,
})

const likeOf = ({ commentId, likeCount, liked }: ReaderParagraphComment, id: string): CommentLike | null =>
  commentId === id ? { likeCount, liked } : null

export const chapterCommentSource = (api: ReaderParagraphCommentApi): CommentReplySource => ({
  targetType: 'chapter_comment',
  replies: api.chapterCommentReplies,
  reply: api.createChapterCommentReply,
  update: async (id, body) => editOf(await onceMoreOnDeadlock(() => api.updateChapterComment(id, body))),
  setLiked: async (id, liked) => likeOf(await api.setChapterCommentLike(id, liked), id),
  remove: (id) => onceMoreOnDeadlock(() => api.deleteChapterComment(id)),
})

export const paragraphCommentSource = (api: ReaderParagraphCommentApi): CommentReplySource => ({
  targetType: 'paragraph_comment',
  replies: api.paragraphCommentReplies,
  reply: api.createParagraphCommentReply,
  update: async (id, body) => editOf(await onceMoreOnDeadlock(() => api.updateParagraphComment(id, body))),
  setLiked: async (id, liked) => likeOf(await api.setParagraphCommentLike(id, liked), id),
  remove: (id) => onceMoreOnDeadlock(() => api.deleteParagraphComment(id)),
})

export const workReviewSource = (api: ReaderWorkApi, workId: string): CommentReplySource => ({
  targetType: 'work_comment',
  replies: (id) => api.reviewReplies(workId, id),
  reply: (id, body, replyToReplyId) => api.createReviewReply(workId, id, body, replyToReplyId),
  update: (id, body) => onceMoreOnDeadlock(() => api.updateReview(id, body)),
  setLiked: (id, liked) => api.setReviewLike(workId, id, liked),
  remove: (id) => onceMoreOnDeadlock(() => api.deleteReview(id)),
})
