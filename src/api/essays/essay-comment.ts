import { jsonList } from '../../core/json'
import {
  date,
  int,
  looseFlag,
  type ModelOf,
  model,
  object,
  objectOrNull,
  pageOf,
  text,
  trimmedOrNull,
} from '../../core/model'
import { ReaderEssayAuthor } from './essay'

export const ReaderEssayComment = model({
  commentId: text('comment_id'),
  essayId: text('essay_id'),
  author: object('author', ReaderEssayAuthor),
  body: text('body'),
  /** Of a reply: the comment that its thread began with. */
  parentCommentId: trimmedOrNull('parent_comment_id'),
  /** Whose reply is answered, when it isn't the comment itself. */
  replyTo: objectOrNull('reply_to', ReaderEssayAuthor),
  createdAt: date('created_at'),
  replyCount: int('reply_count'),
  canDelete: looseFlag('can_delete'),
  status: text('status'),
  replies: (map): readonly ReaderEssayComment[] => jsonList(map, 'replies', ReaderEssayComment),
})
export interface ReaderEssayComment extends ModelOf<typeof ReaderEssayComment> {}

export const ReaderEssayCommentPage = model(pageOf(ReaderEssayComment, ({ commentId }) => commentId !== ''))
export interface ReaderEssayCommentPage extends ModelOf<typeof ReaderEssayCommentPage> {}
