import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { ReaderCommentSubmission } from '../../api/comments/comment'
import { useSoon } from '../../ui/layout/use-soon'
import { LazyList, type LazyListProps } from '../../ui/lists/lazy-list'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { ListEnd } from '../lists/list-body'
import { openCommentEditSheet } from './comment-edit-sheet'
import { confirmDeleteComment } from './comment-parts'
import { longestComment } from './comment-reply-source'
import { CommentRow, type CommentRowProps, RowFailure } from './comment-row'
import styles from './comment-row.module.css'
import type { CommentSession } from './comment-session'
import { CommentSubmissionItem } from './comment-submission-item'
import { VarnelCommentItem } from './varnel-comment-item'
import type { WrittenComment } from './written-comment'

interface CommentListProps<T extends WrittenComment> {
  readonly session: CommentSession<T>
  /** Which of them, in which order; all as they came when left out. */
  readonly comments?: readonly T[]
  readonly text: { readonly loadFailed: string; readonly retry: string; readonly empty: string }
  /** What a row has besides what every comment has. */
  readonly rowOf?: (comment: T) => Partial<CommentRowProps>
  /** For texts that are not changed in the edit sheet. */
  readonly onEditSubmission?: (submission: ReaderCommentSubmission) => void
  /** A comment, or a text that waits to be checked, that the reader came for. */
  readonly focusedId?: string | null
  /** The reader's own texts that others don't see yet stand first, but after replies, which are read in their order. */
  readonly submissionsLast?: boolean
  /** Nobody writes, changes or likes anything here any more. */
  readonly isClosed?: boolean
  /** Where an input bar tells what went wrong, the rows needn't. */
  readonly tellsFailures?: boolean
  /** Below the last comment; with it the list isn't empty. */
  readonly children?: ComponentChildren
}

/** The comments of a session in whatever state they are. Stands in something that scrolls. */
export function CommentList<T extends WrittenComment>(props: CommentListProps<T>) {
  const { session, text, rowOf, focusedId = null, submissionsLast = false, isClosed = false, children } = props
  const { tellsFailures } = props
  const comments = props.comments ?? session.comments.items.value
  const submissions = session.ownSubmissions.value
  if (comments.length === 0 && session.comments.isLoading.value) return <GhostComments />
  if (comments.length === 0 && session.comments.failure.value) {
    const retry = { label: text.retry, onPress: session.load, 'data-key': 'comments-retry' }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} compact />
  }
  if (comments.length + submissions.length === 0 && !children) {
    return <VarnelPageState drawing="letter" title={text.empty} compact />
  }
  const held = submissions.map((submission) => (
    <Focused key={submission.id} isWanted={submission.id === focusedId}>
      <SubmissionRow {...{ session, submission, isClosed, tellsFailures }} onEdit={props.onEditSubmission} />
    </Focused>
  ))
  const focusedPlace = comments.findIndex((comment) => session.idOf(comment) === focusedId)
  return (
    <>
      {!submissionsLast && held}
      <Comments
        count={comments.length}
        rowsAtFirst={Math.max(6, focusedPlace + 6)}
        row={(index) => {
          const comment = comments[index]!
          const id = session.idOf(comment)
          return (
            <Focused key={id} isWanted={id === focusedId}>
              <CommentRow {...{ id, comment, isClosed, tellsFailures }} comments={session} {...rowOf?.(comment)} />
            </Focused>
          )
        }}
      >
        {session.comments.end.value !== 'end' && <ListEnd list={session.comments} text={text} />}
        {submissionsLast && held.toReversed()}
        {children}
      </Comments>
    </>
  )
}

/** The first two come by themselves, before all that follows: six at once would hold the page up for long. */
function Comments({ count, children, ...props }: LazyListProps & { readonly children: ComponentChildren }) {
  const isSoon = useSoon()
  return (
    <>
      <LazyList {...props} count={isSoon ? count : Math.min(count, 2)} />
      {isSoon && children}
    </>
  )
}

interface SubmissionRowProps {
  readonly session: Pick<CommentSession<WrittenComment>, 'edit' | 'remove' | 'isDeletePending' | 'notice' | 'source'>
  readonly submission: ReaderCommentSubmission
  readonly isClosed?: boolean
  readonly tellsFailures?: boolean
  /** Among the posts of a discussion. */
  readonly isPost?: boolean
  readonly onEdit?: (submission: ReaderCommentSubmission) => void
}

export function SubmissionRow({ session, submission, isClosed, tellsFailures, isPost, onEdit }: SubmissionRowProps) {
  const { id, body } = submission
  const edit = () => {
    if (onEdit) onEdit(submission)
    else void openCommentEditSheet(body, longestComment(session.source), (text) => session.edit(id, text))
  }
  const remove = async () => {
    if (await confirmDeleteComment()) await session.remove(id)
  }
  const isGoing = session.isDeletePending(id)
  return (
    <div class={styles.row}>
      <CommentSubmissionItem
        submission={submission}
        isPost={isPost}
        onEdit={isGoing || isClosed ? undefined : edit}
        onDelete={isGoing ? undefined : () => void remove()}
      />
      {tellsFailures && <RowFailure id={id} comments={session} />}
    </div>
  )
}

/** Brings what the reader came for into view, once: afterwards it stays where they scroll it. */
export function Focused({ isWanted, children }: { readonly isWanted: boolean; readonly children: ComponentChildren }) {
  const place = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (!isWanted) return
    // A long one shows from its beginning.
    const isLong = place.current!.clientHeight > innerHeight / 2
    place.current!.scrollIntoView({ block: isLong ? 'start' : 'center' })
  }, [isWanted])
  return (
    <div ref={place} class={isWanted ? styles.focused : undefined}>
      {children}
    </div>
  )
}

const GhostComments = () => (
  <VarnelGhost>
    {[18, 44, 26].map((length) => (
      <div key={length} class={styles.row}>
        <VarnelCommentItem authorName="xxxxxxxx" body={'xxxx '.repeat(length / 2)} createdAt={new Date(0)} />
      </div>
    ))}
  </VarnelGhost>
)
