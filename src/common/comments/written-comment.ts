import type { ReaderCommentReply, ReaderCommentSubmission } from '../../api/comments/comment'
import type { CommentEdit } from './comment-reply-source'

/** What comments, reviews and replies have in common. */
export interface WrittenComment extends Omit<ReaderCommentReply, 'replyId' | 'replyToDisplayName' | 'status'> {
  readonly replyToDisplayName?: string | null
  readonly replyCount?: number
  /** Of a review, from 1 to 5. */
  readonly rating?: number
}

/** What a reader sends. */
export interface CommentText {
  readonly body: string
  /** The comment that it answers; null when it stands for itself. */
  readonly answers: string | null
  /** Its first line is a title. */
  readonly isTitled?: true
}

/** A text as the server will list it while it waits to be checked. */
export const submission = (
  body: string,
  state: ReaderCommentSubmission['state'],
  known: Partial<ReaderCommentSubmission>,
): ReaderCommentSubmission => ({
  id: '',
  parentId: null,
  chapterId: null,
  paragraphId: null,
  sourceLocale: null,
  createdAt: new Date(),
  isEdit: false,
  editable: true,
  targetType: null,
  ...known,
  body,
  state,
  reviewReasonCategory: null,
})

/** The author's new words are no translation. */
export const rewritten = <T extends WrittenComment>(comment: T, sent: string, edit: CommentEdit): T => ({
  ...comment,
  body: edit.body || sent,
  sourceBody: edit.body || sent,
  sourceLocale: edit.sourceLocale ?? comment.sourceLocale,
  projectionStatus: 'source',
  hasSourceToggle: false,
  editedAt: edit.editedAt ?? new Date(),
})
