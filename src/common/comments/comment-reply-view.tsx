import type { ComponentChildren } from 'preact'
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import type { ReaderCommentReply } from '../../api/comments/comment'
import { VarnelFormat } from '../../text/format'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import type { TextElement } from '../../ui/input/text-control'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { CommentInputBar } from './comment-input-bar'
import { CommentList } from './comment-list'
import type { CommentReplySession } from './comment-reply-session'
import styles from './comment-reply-view.module.css'
import { CommentRow } from './comment-row'
import { CommentScroller } from './comment-scroller'

interface CommentReplyViewProps {
  readonly session: CommentReplySession
  readonly onBack: () => void
  /** For a first comment that isn't changed by its text alone. */
  readonly onEditFirst?: () => void
  /** A reply that the reader came for. */
  readonly focusedId?: string | null
}

/** One comment, the replies to it and a place to answer. Fills what it stands in. */
export function CommentReplyView({ session, onBack, onEditFirst, focusedId }: CommentReplyViewProps) {
  const text = useText(VarnelCommentItemText)
  const first = session.first.value
  return (
    <div class={styles.view}>
      <header class={styles.header}>
        <VarnelPressable class={styles.back} roomy onTap={onBack} aria-label={text.back} data-key="replies-back">
          <VarnelIcon name="back" size={20} color="currentColor" />
        </VarnelPressable>
        <div class={styles.title}>
          <VarnelSheetHeader
            title={text.repliesTitle}
            trailing={VarnelFormat.count(session.replyCount.value)}
            compact
          />
        </div>
      </header>
      <CommentReplies session={session} focusedId={focusedId}>
        <CommentRow
          id={session.id}
          comment={{ ...first, replyCount: 0 }}
          comments={session.list}
          badge={text.badgeAuthor}
          onEdit={onEditFirst}
          tellsFailures
        />
      </CommentReplies>
    </div>
  )
}

interface CommentRepliesProps {
  readonly session: CommentReplySession
  /** What is answered; it scrolls with the replies. */
  readonly children: ComponentChildren
  readonly focusedId?: string | null
  /** Behind the name of whoever replies; unless said otherwise, whether that is the author or the reader. */
  readonly badgeOf?: (reply: ReaderCommentReply) => string | null
  /** What the input says while nobody in particular is answered. */
  readonly hint?: string
  /** Nobody writes or likes anything here any more. */
  readonly isClosed?: boolean
}

/** The replies to what stands above them, and a place to answer, for a column that is as high as there is room. */
export function CommentReplies({ session, children, focusedId, badgeOf, hint, isClosed }: CommentRepliesProps) {
  const text = useText(VarnelCommentItemText)
  const field = useRef<TextElement>(null)
  const end = useRef<HTMLDivElement>(null)
  const first = session.first.value
  const target = session.replyTarget.value
  const notice = session.notice.value?.text

  useLayoutEffect(() => {
    if (session.opensToWrite) field.current?.focus({ preventScroll: true })
  }, [session])

  const isLoading = session.comments.isLoading.value || session.submissions.isLoading.value
  useEffect(() => {
    const shown = [
      ...session.comments.items.peek().map(session.idOf),
      ...session.ownSubmissions.peek().map(({ id }) => id),
    ]
    const isMissing = focusedId && !isLoading && !session.comments.failure.peek() && !shown.includes(focusedId)
    if (isMissing) VarnelToast.show(textNow(PersonalLibraryText).commentUnavailable)
  }, [isLoading])

  const reply = (answered: ReaderCommentReply) => {
    if (session.startReply(answered)) field.current?.focus()
  }
  const submit = async () => {
    // One that waits to be checked says so itself.
    if (await session.submit()) end.current?.scrollIntoView({ behavior: 'smooth', block: 'end' })
  }
  const usualBadgeOf = (comment: ReaderCommentReply) => {
    if (comment.userId !== '' && comment.userId === first.userId) return text.badgeAuthor
    return session.isOwn(comment) ? text.badgeSelf : null
  }
  const texts = { loadFailed: text.repliesLoadFailed, retry: text.retry, empty: text.repliesEmpty }
  const usualHint = hint ?? text.replyHint({ name: text.displayName(first.userDisplayName) })
  return (
    <>
      <CommentScroller>
        {children}
        <CommentList
          session={session}
          text={texts}
          rowOf={(comment) => ({ badge: (badgeOf ?? usualBadgeOf)(comment), onReply: () => reply(comment) })}
          focusedId={focusedId}
          isClosed={isClosed}
          submissionsLast
        />
        <div ref={end} />
      </CommentScroller>
      {isClosed ? (
        // Texts can still be deleted.
        notice && (
          <p class={styles.failure} role="alert">
            {notice}
          </p>
        )
      ) : (
        <CommentInputBar
          text={session.draft}
          hint={target ? text.replyHint({ name: text.displayName(target.userDisplayName) }) : usualHint}
          busy={session.isSending.value}
          error={notice}
          answering={target && { name: text.displayName(target.userDisplayName), onCancel: session.cancelReply }}
          inputRef={field}
          onSubmit={() => void submit()}
        />
      )}
    </>
  )
}
