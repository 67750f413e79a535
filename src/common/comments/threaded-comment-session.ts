import { signal } from '@preact/signals'
import { onceMoreOnDeadlock } from '../../net/once-more-on-deadlock'
import { CommentReplySession } from './comment-reply-session'
import { CommentSession, lifeWithin } from './comment-session'
import type { WrittenComment } from './written-comment'

/** Comments that can be answered. The replies to one of them are open at a time. */
export abstract class ThreadedCommentSession<T extends WrittenComment> extends CommentSession<T> {
  readonly replies = signal<CommentReplySession | null>(null)
  private latest: CommentReplySession | null = null

  openReplies = (comment: T, toWrite = false): CommentReplySession => {
    const id = this.idOf(comment)
    this.cancelReply()
    if (this.latest?.id === id) this.latest.load()
    else {
      this.latest?.close()
      this.latest = new CommentReplySession(lifeWithin(this.life), this, id, comment)
    }
    this.latest.opensToWrite = toWrite
    this.replies.value = this.latest
    return this.latest
  }

  /** What was loaded and what is still being sent stays, for a reader who comes back. */
  closeReplies = (): void => {
    this.replies.value = null
  }

  /** The reader's own replies that others don't see yet. */
  pendingRepliesTo = (id: string): number =>
    this.submissions.items.value.filter(({ parentId }) => parentId === id).length

  setReplyCount = (id: string, replyCount: number): void => {
    if (this.byId(id)?.replyCount !== replyCount) this.change(id, (comment) => ({ ...comment, replyCount }))
  }

  protected override forget(id: string): void {
    super.forget(id)
    if (this.replies.peek()?.id === id) this.closeReplies()
  }

  /** Answers a comment without opening its replies. */
  protected async sendReply(body: string, comment: T) {
    const id = this.idOf(comment)
    const reply = await onceMoreOnDeadlock(() => this.source.reply(id, body))
    const publish = () => this.setReplyCount(id, (this.byId(id)?.replyCount ?? 0) + 1)
    return { id: reply.replyId, state: reply.status, place: { parentId: id }, publish }
  }
}
