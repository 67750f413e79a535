import { discussionTextOf } from '../../api/collections/discussion'
import { displayBody } from '../../api/comments/comment'
import { openCommentEditSheet } from '../../common/comments/comment-edit-sheet'
import { Focused } from '../../common/comments/comment-list'
import { confirmDeleteComment, useTimeLabel } from '../../common/comments/comment-parts'
import type { CommentReplySession } from '../../common/comments/comment-reply-session'
import { CommentReplies } from '../../common/comments/comment-reply-view'
import type { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import { openSafetyCallback } from '../../common/safety/open-safety'
import { openSpeakerHomeCallback } from '../../common/users/open-user-home'
import { BookshelfHeart } from '../../common/works/bookshelf-heart'
import { type PageProps, pageModule } from '../../navigation/route'
import { backendMessageOr } from '../../net/backend-api-error'
import { keyboardInset } from '../../platform/screen'
import { VarnelFormat } from '../../text/format'
import { SafetyText } from '../../text/groups/account/safety-text'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { VarnelUserHomePageText } from '../../text/groups/users/user-home-text'
import { useText } from '../../text/use-text'
import { VarnelAppBar } from '../../ui/bars/varnel-app-bar'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSelectableText } from '../../ui/input/varnel-selectable-text'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../ui/language/varnel-language-chip'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { longestPost } from './booklist-discussion'
import { DiscussionPostController } from './discussion-post-controller'
import styles from './discussion-post-page.module.css'

type Props = PageProps<DiscussionPostController>

/** One post of a booklist's discussion, in full and with its replies. */
function DiscussionPostPage({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const booklist = controller.discussion.core.detail.value
  const thread = controller.thread.value
  return (
    <div class={styles.page}>
      <VarnelAppBar
        title={booklist ? text.postPageTitle({ title: booklist.title }) : text.threadTitle}
        backLabel={text.back}
        actions={thread && <More controller={controller} />}
      />
      <main class={styles.thread} style={{ '--keyboard': `${keyboardInset.value}px` }}>
        {thread ? <Thread controller={controller} thread={thread} /> : <Waiting controller={controller} />}
      </main>
    </div>
  )
}

function Waiting({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const failure = controller.failure.value
  const { detail } = controller.discussion.core
  if (controller.isGone.value) {
    // The others are still there.
    const booklist = detail.value && { label: detail.value.title, onPress: controller.openBooklist }
    return <VarnelPageState drawing="letter" title={text.postUnavailable} action={booklist ?? undefined} />
  }
  if (failure) {
    const retry = { label: text.retry, onPress: controller.retry, 'data-key': 'booklist-post-retry' }
    return <VarnelPageState drawing="letter" title={backendMessageOr(failure, text.loadFailed)} action={retry} />
  }
  return (
    <p class={styles.waiting}>
      <VarnelSpinner size={20} />
    </p>
  )
}

function Thread({ controller, thread }: Props & { readonly thread: CommentReplySession }) {
  const text = useText(VarnelBooklistDetailPageText)
  const { core, membership } = controller.discussion
  const count = thread.replyCount.value
  return (
    <CommentReplies
      session={thread}
      focusedId={controller.replyId}
      hint={membership.mustJoin.value ? text.joinInputHint : undefined}
      badgeOf={({ memberLevel }) => (memberLevel ? text.memberLevel({ level: memberLevel }) : null)}
      isClosed={!core.isOpen.value}
    >
      <Focused isWanted={controller.isSought}>
        <Post controller={controller} />
      </Focused>
      {count > 0 && <h2 class={styles.heading}>{text.allReplies({ count })}</h2>}
    </CommentReplies>
  )
}

function Post({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const item = useText(VarnelCommentItemText)
  const userText = useText(VarnelUserHomePageText)
  const { discussion } = controller
  const post = controller.post.value
  const time = useTimeLabel({ createdAt: post?.createdAt ?? null, edited: post?.editedAt !== null })
  if (!post) return null
  const showsSource = discussion.isShowingSource(post.id)
  const { title, content } = discussionTextOf(post, displayBody(post, showsSource))
  const name = item.displayName(post.userDisplayName)
  const language = VarnelSupportedLanguage.fromLocale(post.sourceLocale)
  const languageName = language && VarnelSupportedLanguage.label(language)
  const toggle = post.hasSourceToggle ? () => discussion.toggleSource(post.id) : undefined
  const openAuthor = openSpeakerHomeCallback(post.userId)
  return (
    <article class={styles.post}>
      <VarnelPressable
        class={styles.author}
        onTap={openAuthor}
        aria-label={openAuthor && userText.openSemanticLabel({ name })}
      >
        <VarnelAvatar name={name} imageUrl={post.userAvatarUrl} size={20} />
        <span class={styles.name}>{name}</span>
        {post.memberLevel !== null && <span>{text.memberLevel({ level: post.memberLevel })}</span>}
        {discussion.isPinned(post.id) && <span class={styles.pinned}>{text.discussionPin}</span>}
        {language && <VarnelLanguageChip language={language} />}
        {time && <time>{time}</time>}
      </VarnelPressable>
      {title && content && (
        <h1 class={styles.title} dir="auto" data-key="booklist-post-title">
          {title}
        </h1>
      )}
      <VarnelSelectableText class={styles.body} onTap={toggle}>
        <p
          dir="auto"
          title={toggle && (showsSource ? item.showTranslation : item.showOriginal)}
          data-key="booklist-post-body"
        >
          {content || title}
        </p>
      </VarnelSelectableText>
      {toggle && <p class={styles.note}>{item.sourceNote(languageName, showsSource)}</p>}
      {discussion.core.isOpen.value && (
        <VarnelButton
          label={VarnelFormat.count(post.likeCount)}
          semanticLabel={text.discussionLikeSemanticLabel(post.likeCount)}
          variant="bordered"
          leading={<BookshelfHeart active={post.liked} size={16} color={post.liked ? undefined : 'currentColor'} />}
          onPressed={() => void controller.like()}
          aria-pressed={post.liked}
          data-key="booklist-post-like"
        />
      )}
    </article>
  )
}

interface PostAction {
  readonly label: string
  readonly description?: string | null
  /** None while the reader can't. */
  readonly value?: false | (() => unknown)
}

/** What can be done with the post besides reading and answering it. */
function More({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const item = useText(VarnelCommentItemText)
  const { report } = useText(SafetyText)
  const { discussion } = controller
  const post = controller.post.value
  if (!post) return null
  const { id, userId: authorId } = post
  const isMine = discussion.isOwn(post) && !discussion.isDeletePending(id)
  const isPinned = discussion.isPinned(id)
  const edit = () =>
    openCommentEditSheet(post.sourceBody ?? post.body, longestPost, (changed) => discussion.edit(id, changed))
  const remove = async () => {
    if (await confirmDeleteComment()) await controller.remove()
  }
  const actions: readonly PostAction[] = [
    {
      label: isPinned ? text.discussionUnpin : text.discussionPinAction,
      description: isPinned ? null : text.discussionPinHint,
      value: discussion.canPin(id) && (() => discussion.togglePin(id)),
    },
    { label: report, value: openSafetyCallback('collection_discussion_post', id, { authorId }) },
    { label: item.edit, value: isMine && discussion.core.isOpen.value && edit },
    { label: item.delete, value: isMine && remove },
  ]
  const options = actions.flatMap(({ value, ...option }) => (value ? [{ ...option, value }] : []))
  if (options.length === 0) return null
  const choose = async () => {
    const run = await VarnelSheet.options({ title: item.moreActions, options, selected: null })
    run?.()
  }
  return (
    <VarnelPressable roomy onTap={() => void choose()} aria-label={item.moreActions} data-key="booklist-post-more">
      <VarnelIcon name="more" size={24} color="currentColor" />
    </VarnelPressable>
  )
}

export default pageModule({
  page: DiscussionPostPage,
  controller: (args: BooklistDetailArgs) => new DiscussionPostController(args),
})
