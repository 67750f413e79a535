import { useRef } from 'preact/hooks'
import type { ReaderEssayComment } from '../../api/essays/essay-comment'
import { CommentInputBar } from '../../common/comments/comment-input-bar'
import { Focused } from '../../common/comments/comment-list'
import { CommentScroller } from '../../common/comments/comment-scroller'
import { VarnelCommentItem } from '../../common/comments/varnel-comment-item'
import { requireAccount } from '../../common/guest/guest-gate'
import { ListBody } from '../../common/lists/list-body'
import { openSafetyCallback } from '../../common/safety/open-safety'
import { tellUnsent } from '../../common/sending/tell-unsent'
import { openSpeakerHomeCallback } from '../../common/users/open-user-home'
import { VarnelFormat } from '../../text/format'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import type { TextElement } from '../../ui/input/text-control'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { EssayCommentSession } from './essay-comment-session'
import styles from './essay-comment-sheet.module.css'

interface CommentsProps {
  readonly session: EssayCommentSession
}

/** What readers say of an essay, over its page. */
export async function openEssayComments(session: EssayCommentSession): Promise<void> {
  void session.load()
  await VarnelSheet.show(() => <EssayComments session={session} />, { height: '82dvh', padding: '32px 20px 12px' })
  tellUnsent(session.sending, () => void openEssayComments(session))
}

const nobody = { userId: '', displayName: 'xxxxxxxx', avatarUrl: null }

const sample: ReaderEssayComment = {
  commentId: '',
  essayId: '',
  author: nobody,
  body: 'xxxx xxx xxxxx xxxx xxx xxxxxx xxxx',
  parentCommentId: null,
  replyTo: null,
  createdAt: new Date(),
  replyCount: 0,
  canDelete: false,
  status: '',
  replies: [],
}

function EssayComments({ session }: CommentsProps) {
  const text = useText(VarnelEssaysPageText)
  const field = useRef<TextElement>(null)
  const scroller = useRef<HTMLDivElement>(null)
  const { total } = session
  const answered = session.answered.value?.comment.author.displayName
  const answer = (first: ReaderEssayComment, comment: ReaderEssayComment) => {
    if (!requireAccount('comment')) return
    session.answer(first, comment)
    field.current?.focus()
  }
  const submit = async () => {
    const isReply = session.answered.peek() !== null
    // What is new stands first.
    if ((await session.submit()) && !isReply) scroller.current?.scrollTo({ top: 0, behavior: 'smooth' })
  }
  return (
    <div class={styles.sheet}>
      <VarnelSheetHeader title={text.commentsTitle} trailing={total > 0 ? VarnelFormat.count(total) : undefined} />
      <CommentScroller scroller={scroller}>
        <ListBody
          list={session.comments}
          sample={sample}
          text={{ ...text, loadFailed: text.commentsLoadFailed }}
          empty={{ drawing: 'letter', title: text.commentsEmpty }}
          row={(comment) => <Thread key={comment.commentId} session={session} first={comment} onAnswer={answer} />}
          compact
        />
      </CommentScroller>
      <CommentInputBar
        text={session.draft}
        hint={answered ? text.replyHint({ name: answered }) : text.commentHint}
        busy={session.sending.isBusy.value}
        error={session.sending.words}
        answering={answered ? { name: answered, onCancel: session.cancelAnswer } : null}
        inputRef={field}
        onSubmit={() => void submit()}
      />
    </div>
  )
}

interface ThreadProps extends CommentsProps {
  readonly first: ReaderEssayComment
  readonly onAnswer: (first: ReaderEssayComment, comment: ReaderEssayComment) => void
}

function Thread({ session, first, onAnswer }: ThreadProps) {
  const text = useText(VarnelEssaysPageText)
  const replies = session.repliesOf(first)
  const hidden = first.replyCount - replies.length
  const hasMore = session.hasMoreReplies(first)
  return (
    <div class={styles.thread} data-key={`essay-comment-${first.commentId}`}>
      <Comment session={session} comment={first} onAnswer={() => onAnswer(first, first)} />
      {(replies.length > 0 || hasMore) && (
        <div class={styles.replies}>
          {replies.map((reply) => (
            <Comment key={reply.commentId} session={session} comment={reply} onAnswer={() => onAnswer(first, reply)} />
          ))}
          {hasMore && (
            <VarnelButton
              label={hidden > 0 ? text.expandReplies({ count: hidden }) : text.moreReplies}
              variant="plain"
              size="small"
              loading={session.areRepliesComing(first)}
              onPressed={() => void session.loadReplies(first)}
              data-key="essay-more-replies"
            />
          )}
        </div>
      )}
    </div>
  )
}

interface CommentProps extends CommentsProps {
  readonly comment: ReaderEssayComment
  readonly onAnswer: () => void
}

function Comment({ session, comment, onAnswer }: CommentProps) {
  const text = useText(VarnelEssaysPageText)
  const { commentId, author, replyTo, canDelete, status } = comment
  const remove = async () => {
    const { commentDeleteTitle: title, delete: confirmLabel, cancel: cancelLabel } = text
    if (!(await VarnelSheet.confirm({ title, confirmLabel, cancelLabel, danger: true }))) return
    const trouble = await session.remove(comment)
    if (trouble) VarnelToast.show(trouble)
  }
  return (
    <Focused isWanted={session.focusedId.value === commentId}>
      <VarnelCommentItem
        authorName={author.displayName}
        avatarUrl={author.avatarUrl}
        onAuthorTap={openSpeakerHomeCallback(author.userId)}
        body={comment.body}
        createdAt={comment.createdAt}
        badge={status === 'pending' ? text.commentPending : null}
        replyToName={replyTo?.displayName}
        onReply={onAnswer}
        onReport={openSafetyCallback('essay_comment', commentId, { authorId: author.userId })}
        onDelete={canDelete && !session.isDeletePending(comment) ? () => void remove() : undefined}
      />
    </Focused>
  )
}
