import { useLayoutEffect, useRef } from 'preact/hooks'
import type { ReaderParagraphComment } from '../../api/comments/comment'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { VarnelReaderParagraphCommentText } from '../../text/groups/reader/paragraph-comment-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import type { TextElement } from '../../ui/input/text-control'
import { tellHeldBack } from './comment-edit-sheet'
import { CommentInputBar } from './comment-input-bar'
import { CommentList } from './comment-list'
import { CommentScroller } from './comment-scroller'
import styles from './place-comments.module.css'
import type { CommentSheetController } from './reader-paragraph-comment-sheet'
import type { ThreadedCommentSession } from './threaded-comment-session'

/** The comments on one place, and where to write another. */
export function PlaceComments({ controller }: { readonly controller: CommentSheetController }) {
  const { comments: session, options } = controller
  const text = useText(VarnelReaderParagraphCommentText)
  const itemText = useText(VarnelCommentItemText)
  const field = useRef<TextElement>(null)
  const scroller = useRef<HTMLDivElement>(null)
  const target = session.replyTarget.value
  const targetName = target && itemText.displayName(target.userDisplayName)
  const { loadFailed, retry } = text

  useLayoutEffect(() => {
    if (options.focusInput) field.current?.focus({ preventScroll: true })
  }, [])

  const rowIn = (list: ThreadedCommentSession<ReaderParagraphComment>) => (comment: ReaderParagraphComment) => ({
    badge: comment.anchorStatus === 'changed' ? text.anchorChanged : null,
    pendingReplyCount: list.pendingRepliesTo(comment.commentId),
    onOpenReplies: () => void list.openReplies(comment),
    onReply: () => {
      if (list === session && session.startReply(comment)) field.current?.focus()
      else if (list !== session) list.openReplies(comment, true)
    },
  })
  const submit = async () => {
    const isReply = target !== null
    const state = await session.submit()
    if (state && isReply) tellHeldBack(state)
    // What is new stands first.
    if (state && !isReply) scroller.current?.scrollTo({ top: 0, behavior: 'smooth' })
  }
  const { orphaned } = session
  const orphanedCount = orphaned?.comments.items.value.length ?? 0
  const hint = session.isChapter ? text.chapterInputHint : text.inputHint
  return (
    <>
      <CommentScroller key={session.sort.value} scroller={scroller}>
        <CommentList
          session={session}
          text={{ loadFailed, retry, empty: session.isChapter ? text.chapterEmpty : text.empty }}
          rowOf={rowIn(session)}
          focusedId={options.focusedId}
        >
          {orphaned && orphanedCount > 0 && (
            <>
              <VarnelPressable
                class={styles.orphaned}
                pressedScale={0.99}
                aria-expanded={controller.showsOrphaned.value}
                onTap={() => {
                  controller.showsOrphaned.value = !controller.showsOrphaned.peek()
                }}
                data-key="paragraph-comment-orphaned-group"
              >
                <span class={styles.orphanedText}>{text.orphanedGroup(orphanedCount)}</span>
                <VarnelIcon
                  name="chevronRight"
                  size={14}
                  color="currentColor"
                  quarterTurns={controller.showsOrphaned.value ? 3 : 1}
                />
              </VarnelPressable>
              {controller.showsOrphaned.value && (
                <CommentList
                  session={orphaned}
                  text={{ loadFailed, retry, empty: text.chapterEmpty }}
                  rowOf={rowIn(orphaned)}
                  tellsFailures
                />
              )}
            </>
          )}
        </CommentList>
      </CommentScroller>
      <CommentInputBar
        text={session.draft}
        hint={targetName === null ? hint : itemText.replyHint({ name: targetName })}
        busy={session.isSending.value}
        error={session.notice.value?.text}
        answering={targetName === null ? null : { name: targetName, onCancel: session.cancelReply }}
        inputRef={field}
        onSubmit={() => void submit()}
      />
    </>
  )
}
