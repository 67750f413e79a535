import { useLayoutEffect, useRef } from 'preact/hooks'
import { discussionTextOf, type ReaderBooklistDiscussionPost } from '../../api/collections/discussion'
import { tellHeldBack } from '../../common/comments/comment-edit-sheet'
import { CommentInputBar } from '../../common/comments/comment-input-bar'
import { SubmissionRow } from '../../common/comments/comment-list'
import { VarnelCommentPost } from '../../common/comments/varnel-comment-post'
import { ListEnd } from '../../common/lists/list-body'
import { openSpeakerHomeCallback } from '../../common/users/open-user-home'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import type { TextElement } from '../../ui/input/text-control'
import { VarnelInput } from '../../ui/input/varnel-input'
import { LazyList } from '../../ui/lists/lazy-list'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import type { BooklistDetailController } from './booklist-detail-controller'
import { type BooklistDiscussion, longestPost } from './booklist-discussion'
import styles from './discussion-view.module.css'

type Post = ReaderBooklistDiscussionPost

interface Props {
  readonly controller: BooklistDetailController
}

/** The rules of the house, the pinned post, what the reader wrote and others don't see yet, and all the other posts. */
export function DiscussionView({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const { discussion } = controller
  const { items, isLoading, failure } = discussion.comments
  const submissions = discussion.ownSubmissions.value
  const pinned = discussion.pinned.value
  const others = items.value.filter((post) => post !== pinned)
  if (isLoading.value) return <GhostPosts />
  if (failure.value) {
    const retry = { label: text.retry, onPress: discussion.load, 'data-key': 'discussion-retry' }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
  }
  const row = (post: Post) => <PostRow key={post.id} post={post} controller={controller} />
  return (
    <div class={styles.discussion}>
      <Rules discussion={discussion} />
      {items.value.length + submissions.length === 0 && (
        <VarnelPageState drawing="quill" title={text.discussionEmpty} message={text.discussionEmptyDescription} />
      )}
      {pinned && row(pinned)}
      {submissions.map((submission) => (
        <SubmissionRow
          key={submission.id}
          session={discussion}
          submission={submission}
          isClosed={!controller.core.isOpen.value}
          isPost
        />
      ))}
      <LazyList count={others.length} rowsAtFirst={8} row={(index) => row(others[index]!)} />
      <ListEnd list={discussion.comments} text={text} />
    </div>
  )
}

function PostRow({ post, controller }: Props & { readonly post: Post }) {
  const { discussion, core } = controller
  const page = useText(VarnelBooklistDetailPageText)
  const item = useText(VarnelCommentItemText)
  const { title, content } = discussionTextOf(post, post.body)
  const notice = discussion.notice.value
  return (
    <div class={styles.post}>
      <VarnelCommentPost
        authorName={item.displayName(post.userDisplayName)}
        avatarUrl={post.userAvatarUrl}
        onAuthorTap={openSpeakerHomeCallback(post.userId)}
        badge={post.memberLevel === null ? null : page.memberLevel({ level: post.memberLevel })}
        title={title}
        body={content}
        maxBodyLines={4}
        pinLabel={discussion.isPinned(post.id) ? page.discussionPin : null}
        sourceLocale={post.sourceLocale}
        createdAt={post.createdAt}
        edited={post.editedAt !== null}
        replyCount={post.replyCount}
        likeCount={post.likeCount}
        liked={post.liked}
        notice={notice?.commentId === post.id ? notice.text : null}
        isLikePending={discussion.isLikePending(post.id)}
        onLike={core.isOpen.value ? () => void discussion.like(post.id) : undefined}
      />
      {/* Under the controls of the post, which have taps of their own. */}
      <button
        type="button"
        class={styles.open}
        aria-label={title ?? content.slice(0, 80)}
        onClick={() => controller.openPost(post.id)}
        data-key={`booklist-detail-post-${post.id}`}
      />
    </div>
  )
}

function Rules({ discussion }: { readonly discussion: BooklistDiscussion }) {
  const text = useText(VarnelBooklistDetailPageText)
  const highlights = discussion.highlights.value
  if (!highlights) return null
  const { rulesDraft: draft } = discussion
  const isEditing = highlights.canEdit && discussion.isEditingRules.value
  const isBusy = discussion.isChangingHighlights.value
  return (
    <section class={styles.rules}>
      <h2 class={styles.rulesTitle}>{text.discussionRulesTitle}</h2>
      {isEditing ? (
        <VarnelInput
          text={draft}
          hint={text.discussionRulesTitle}
          maxLength={longestPost}
          maxLines={3}
          data-key="booklist-rules"
        />
      ) : (
        <p class={styles.rulesText} dir="auto">
          {highlights.rulesText ?? text.discussionDefaultRules}
        </p>
      )}
      {highlights.canEdit && (
        <div class={styles.rulesActions}>
          <VarnelButton
            label={isEditing ? text.deleteCancel : text.discussionEditRules}
            variant="plain"
            size="small"
            onPressed={isBusy ? undefined : discussion.toggleRulesEditor}
            data-key="booklist-rules-edit"
          />
          {isEditing && (
            <VarnelButton
              label={text.discussionSaveRules}
              variant="plain"
              size="small"
              loading={isBusy}
              onPressed={[...draft.value.trim()].length <= longestPost ? () => void discussion.saveRules() : undefined}
              data-key="booklist-rules-save"
            />
          )}
        </div>
      )}
    </section>
  )
}

/** Below the discussion: where readers write, or why they can't. */
export function DiscussionBar({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const { discussion, core, writingWishes } = controller
  const field = useRef<TextElement>(null)
  const wishes = writingWishes.value
  useLayoutEffect(() => {
    if (wishes > 0) field.current?.focus({ preventScroll: true })
  }, [wishes])
  const status = core.discussionStatus.value
  const notice = discussion.notice.value
  const isToldAbove = notice && discussion.byId(notice.commentId ?? '')
  const error = isToldAbove ? null : notice?.text
  if (!core.isOpen.value) {
    const isClosed = status === 'closed_by_owner' || status === 'closed_by_operator'
    const reason = isClosed ? 'closed' : status === 'paused_not_public' ? 'paused' : 'notOpen'
    return (
      <div class={styles.closed} data-key="booklist-detail-discussion-read-only">
        {error && <p role="alert">{error}</p>}
        <p>{text.discussionReadOnly(reason)}</p>
      </div>
    )
  }
  const submit = async () => {
    const state = await discussion.submit()
    if (state) tellHeldBack(state)
  }
  return (
    <CommentInputBar
      text={discussion.draft}
      hint={discussion.membership.mustJoin.value ? text.joinInputHint : text.discussionInputHint}
      busy={discussion.isSending.value}
      error={error}
      inputRef={field}
      onSubmit={() => void submit()}
    />
  )
}

const GhostPosts = () => (
  <VarnelGhost>
    <div class={styles.discussion}>
      {[3, 6, 4, 7].map((words) => (
        <div key={words} class={styles.post}>
          <VarnelCommentPost
            authorName="xxxxxxx"
            title="xxxxx xxxxxxx xx"
            body={'xxxxxx xxxx '.repeat(words)}
            maxBodyLines={4}
            createdAt={null}
            edited
            likeCount={10}
          />
        </div>
      ))}
    </div>
  </VarnelGhost>
)
