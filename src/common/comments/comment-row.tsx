import { displayBody } from '../../api/comments/comment'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { useText } from '../../text/use-text'
import { openSafetyCallback } from '../safety/open-safety'
import { openSpeakerHomeCallback } from '../users/open-user-home'
import { openCommentEditSheet } from './comment-edit-sheet'
import { confirmDeleteComment } from './comment-parts'
import type { CommentActions } from './comment-reply-session'
import { longestComment } from './comment-reply-source'
import styles from './comment-row.module.css'
import { VarnelCommentItem } from './varnel-comment-item'
import type { WrittenComment } from './written-comment'

export interface CommentRowProps {
  readonly id: string
  readonly comment: WrittenComment
  /** The list in which the comment stands. */
  readonly comments: CommentActions
  readonly badge?: string | null
  readonly pendingReplyCount?: number
  readonly onReply?: () => void
  readonly onOpenReplies?: () => void
  /** For what isn't changed by its text alone, as reviews have stars. */
  readonly onEdit?: () => void
  /** Where an input bar tells what went wrong, the row needn't. */
  readonly tellsFailures?: boolean
  /** Nobody writes, changes or likes anything here any more. */
  readonly isClosed?: boolean
}

/** A comment, review or reply with all that this reader may do with it. */
export function CommentRow({
  id,
  comment,
  comments,
  tellsFailures = false,
  isClosed = false,
  ...props
}: CommentRowProps) {
  const text = useText(VarnelCommentItemText)
  const isMine = comments.isOwn(comment) && !comments.isDeletePending(id)
  const showingSource = comments.isShowingSource(id)
  const edit = () =>
    openCommentEditSheet(comment.sourceBody ?? comment.body, longestComment(comments.source), (changed) =>
      comments.edit(id, changed),
    )
  const remove = async () => {
    if (await confirmDeleteComment()) await comments.remove(id)
  }
  return (
    <div class={styles.row}>
      <VarnelCommentItem
        {...props}
        authorName={text.displayName(comment.userDisplayName)}
        avatarUrl={comment.userAvatarUrl}
        onAuthorTap={openSpeakerHomeCallback(comment.userId)}
        body={displayBody(comment, showingSource)}
        sourceLocale={comment.sourceLocale}
        createdAt={comment.createdAt}
        edited={comment.editedAt !== null}
        rating={comment.rating}
        replyToName={comment.replyToDisplayName}
        replyCount={comment.replyCount}
        likeCount={comment.likeCount}
        liked={comment.liked}
        isLikePending={comments.isLikePending(id)}
        onLike={isClosed ? undefined : () => void comments.like(id)}
        showingSource={comment.hasSourceToggle ? showingSource : undefined}
        onToggleSource={() => comments.toggleSource(id)}
        onReport={openSafetyCallback(comments.source.targetType, id, { authorId: comment.userId })}
        onReply={isClosed ? undefined : props.onReply}
        onEdit={isMine && !isClosed ? (props.onEdit ?? edit) : undefined}
        onDelete={isMine ? () => void remove() : undefined}
        data-key={`comment-${id}`}
      />
      {tellsFailures && <RowFailure id={id} comments={comments} />}
    </div>
  )
}

/** Why something that the reader did to a comment has come to nothing. */
export function RowFailure({
  id,
  comments,
}: Pick<CommentRowProps, 'id'> & { comments: Pick<CommentActions, 'notice'> }) {
  const notice = comments.notice.value
  if (notice?.commentId !== id) return null
  return (
    <p class={styles.failure} role="alert">
      {notice.text}
    </p>
  )
}
