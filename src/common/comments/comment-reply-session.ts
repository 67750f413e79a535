import { computed, effect, untracked } from '@preact/signals'
import type { ReaderCommentReply, ReaderCommentSubmission } from '../../api/comments/comment'
import { Behavior } from '../../core/behavior'
import type { PageController } from '../../navigation/page-controller'
import { pagesOfReplies } from '../sending/find-sent'
import { CommentSession, type TakenText } from './comment-session'
import type { ThreadedCommentSession } from './threaded-comment-session'
import type { CommentText, WrittenComment } from './written-comment'

/** What the replies need to know of the list in which their comment stands, and tell it. */
type CommentList = Pick<
  ThreadedCommentSession<WrittenComment>,
  'byId' | 'source' | 'submissions' | 'setReplyCount' | keyof CommentActions
>

/** What a reader can do with one comment of a list. */
export type CommentActions = Pick<
  CommentSession<WrittenComment>,
  | 'edit'
  | 'isDeletePending'
  | 'isLikePending'
  | 'isOwn'
  | 'isShowingSource'
  | 'like'
  | 'notice'
  | 'remove'
  | 'source'
  | 'toggleSource'
>

/** The replies to one comment. Made by the session of the list in which that comment stands, when a reader opens them. */
export class CommentReplySession extends CommentSession<ReaderCommentReply> {
  protected override readonly mostPages = pagesOfReplies
  /** Whether the reader came to write rather than to read. */
  opensToWrite = false
  /** The comment that is answered, as it is now. */
  readonly first = computed(() => this.list.byId(this.id) ?? this.opened)

  constructor(
    life: PageController,
    readonly list: CommentList,
    readonly id: string,
    private readonly opened: WrittenComment,
  ) {
    const { source, submissions } = list
    super(life, {
      source,
      about: `reply.${id}`,
      idOf: ({ replyId }) => replyId,
      read: (cursor) => source.replies(id, cursor),
      submissions,
    })
    // Goes on after the reader has opened other replies: one that was sent here may still arrive.
    effect(() => this.tellCount())
  }

  /** How many replies there are; until the last of them is here, what the list was told. */
  readonly replyCount = computed(() =>
    this.isWhole ? this.comments.items.value.length : (this.first.value.replyCount ?? 0),
  )

  close = (): void => this.life.close()

  protected override holds({ parentId }: ReaderCommentSubmission): boolean {
    return parentId === this.id
  }

  protected override place(): Partial<ReaderCommentSubmission> {
    return { parentId: this.id }
  }

  protected override async send(text: CommentText): Promise<TakenText> {
    const { body, answers } = text
    const reply = await this.source.reply(this.id, body, answers ?? undefined)
    const { collectionId, targetType } = this.source
    // What friends say to each other over a book of their own is nobody else's business.
    if (targetType !== 'personal_library_comment') {
      Behavior.track('comment_post', { collectionId, properties: { target_type: 'reply', chars: [...body].length } })
    }
    return this.taken(reply, text, reply.status)
  }

  protected override onRemoved(): void {
    if (!this.isWhole) this.list.setReplyCount(this.id, Math.max(0, this.replyCount.peek() - 1))
  }

  protected override add(reply: ReaderCommentReply): void {
    if (this.isLoaded && !this.isWhole) this.list.setReplyCount(this.id, this.replyCount.peek() + 1)
    this.comments.edit((replies) => [...replies.filter(({ replyId }) => replyId !== reply.replyId), reply])
    if (!this.isLoaded) void this.comments.load()
  }

  private get isLoaded(): boolean {
    return !this.comments.isLoading.value && !this.comments.failure.value
  }

  private get isWhole(): boolean {
    return this.isLoaded && this.comments.end.value === 'end'
  }

  private tellCount(): void {
    if (!this.isWhole) return
    const { length } = this.comments.items.value
    untracked(() => this.list.setReplyCount(this.id, length))
  }
}
