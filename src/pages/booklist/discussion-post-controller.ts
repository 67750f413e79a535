import { computed, signal } from '@preact/signals'
import type { ReaderBooklistDiscussionPost } from '../../api/collections/discussion'
import type { CommentReplySession } from '../../common/comments/comment-reply-session'
import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import { onChange } from '../../core/on-change'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { BooklistCore } from './booklist-core'
import { BooklistDiscussion } from './booklist-discussion'

const lent = new WeakMap<BooklistDetailArgs, BooklistDiscussion>()

/** A post that is opened from the booklist's page shows, and changes, what that page has. */
export const lendDiscussion = (args: BooklistDetailArgs, discussion: BooklistDiscussion) => lent.set(args, discussion)

/** The page of one post with its replies. Opened from elsewhere, it has a discussion of its own, of that post alone. */
export class DiscussionPostController extends PageController {
  readonly discussion: BooklistDiscussion
  readonly postId: string
  /** A reply that the reader came for. */
  readonly replyId: string | null
  /** They came for the post itself, such as from a notice, and didn't pick it from the others. */
  readonly isSought: boolean
  /** Null until the post is there. */
  readonly thread = signal<CommentReplySession | null>(null)
  private readonly isMissing = signal(false)
  private readonly loads = this.latest()

  constructor(args: BooklistDetailArgs) {
    super()
    const { discussionId: postId = '', replyId } = args.place
    const lender = lent.get(args)
    this.postId = postId
    this.replyId = replyId ?? null
    this.isSought = !lender && !replyId
    this.discussion =
      lender ?? new BooklistDiscussion(new BooklistCore(this, args.collectionId), { postId, replyId, isAlone: true })
    if (!lender) void this.discussion.core.open()
    this.open()
    if (!this.thread.peek()) {
      const { comments } = this.discussion
      const stop = onChange(() => !comments.isLoading.value && !comments.failure.value, this.open)
      this.onClose(stop)
    }
    this.onClose(() => this.discussion.closeReplies())
  }

  /** As it is now; a list that was loaded again without it doesn't take it away. */
  readonly post = computed(() => {
    const post = this.discussion.byId(this.postId)
    if (post) this.lastSeen = post
    return this.lastSeen
  })
  private lastSeen: ReaderBooklistDiscussionPost | null = null

  readonly isGone = computed(
    () => !this.thread.value && (this.isMissing.value || this.discussion.core.trouble.value === 'gone'),
  )
  /** Why there is nothing to show. */
  readonly failure = computed(() =>
    this.thread.value ? null : (this.loads.failure.value ?? this.discussion.comments.failure.value),
  )

  retry = (): void => {
    if (this.discussion.comments.failure.peek()) void this.discussion.comments.load()
    else this.open()
  }

  /** Back to the booklist's page where the post was opened from it. */
  openBooklist = (): void => {
    const { life, collectionId } = this.discussion.core
    if (life === this) void navigator.replace('/booklist-detail', new BooklistDetailArgs(collectionId))
    else navigator.closePageOf(this)
  }

  like = async (): Promise<void> => {
    await this.discussion.like(this.postId)
    this.tellFailure()
  }

  /** Closes the page when the post is deleted. */
  remove = async (): Promise<boolean> => {
    const isGone = await this.discussion.remove(this.postId)
    if (isGone) navigator.closePageOf(this)
    else this.tellFailure()
    return isGone
  }

  /** The page has no place for it, and the list of posts below needn't say it again. */
  private tellFailure(): void {
    const { notice } = this.discussion
    if (notice.peek()) VarnelToast.show(notice.peek()!.text)
    this.discussion.forgetNotice()
  }

  private open = (): void => {
    const post = this.discussion.byId(this.postId)
    const { isLoading, failure } = this.discussion.comments
    if (post) this.thread.value = this.discussion.openReplies(post)
    else if (!isLoading.peek() && !failure.peek()) void this.bring()
  }

  /** An older post may not be among those that the list begins with. */
  private bring(): Promise<void> {
    const { api, collectionId } = this.discussion.core
    return this.loads.run(
      () => api.discussionPost(collectionId, this.postId),
      (post) => {
        this.isMissing.value = post === null
        if (!post) return
        this.discussion.comments.put(post)
        this.thread.value = this.discussion.openReplies(post)
      },
    )
  }
}
