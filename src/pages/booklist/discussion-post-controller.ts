import { computed, signal } from '@preact/signals'
import type { ReaderBooklistDiscussionPost } from '../../api/collections/discussion'
import type { CommentReplySession } from '../../common/comments/comment-reply-session'
import type { BooklistDetailArgs } from '../../common/route-arguments/routes'
import { onChange } from '../../core/on-change'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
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
    this.discussion =
      lender ?? new BooklistDiscussion(new BooklistCore(this, args.collectionId), { postId, replyId, isAlone: true })
    if (!lender) void this.discussion.core.load()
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

  readonly trouble = computed(() => {
    if (this.thread.value) return null
    if (this.isMissing.value || this.discussion.core.trouble.value === 'gone') return 'gone'
    return this.loads.failure.value || this.discussion.comments.failure.value ? 'failed' : null
  })

  retry = (): void => {
    if (this.discussion.comments.failure.peek()) void this.discussion.comments.load()
    else this.open()
  }

  /** Closes the page when the post is deleted. */
  remove = async (): Promise<boolean> => {
    const isGone = await this.discussion.remove(this.postId)
    if (isGone) navigator.closePageOf(this)
    return isGone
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
