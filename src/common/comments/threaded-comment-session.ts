import { signal } from '@preact/signals'
import type { ReaderCommentReply } from '../../api/comments/comment'
import { onceMoreOnDeadlock } from '../../net/once-more-on-deadlock'
import { findSent, pagesOfReplies } from '../sending/find-sent'
import { CommentReplySession } from './comment-reply-session'
import { CommentSession, type TakenText } from './comment-session'
import { type CommentsBefore, lifeWithin } from './listed-comments'
import type { CommentText, WrittenComment } from './written-comment'

/** Comments that can be answered. The replies to one of them are open at a time. */
export abstract class ThreadedCommentSession<T extends WrittenComment> extends CommentSession<T> {
  readonly replies = signal<CommentReplySession | null>(null)
  private latest: CommentReplySession | null = null

  openReplies = (comment: T, toWrite = false): CommentReplySession => {
    const id = this.idOf(comment)
    // A text that was begun waits with the comment that it answers.
    this.replyTarget.value = null
    if (this.latest?.id === id) {
      this.latest.resume()
      this.latest.load()
    } else {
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

  /** Those that were open last. */
  reopenReplies = (): void => {
    this.replies.value = this.latest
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
  protected async sendReply(text: CommentText, id: string): Promise<TakenText> {
    const listed = this.comments.first.peek()
    const { replyId, status } = await onceMoreOnDeadlock(() => this.source.reply(id, text.body))
    return this.takenAs(replyId, status, text, { parentId: id }, () => this.countReply(id, listed))
  }

  protected override async find(text: CommentText, before: CommentsBefore): Promise<TakenText | null> {
    const { answers: id } = text
    if (id === null) return super.find(text, before)
    const held = await this.findHeld(text, before, ({ parentId }) => parentId === id)
    if (held) return { id: held.id, state: held.state, show: () => {} }
    const isIt = (reply: ReaderCommentReply) => this.isIt(reply, reply.replyId, text, before)
    const reply = await findSent((cursor) => this.source.replies(id, cursor), isIt, pagesOfReplies)
    return reply && this.takenAs(reply.replyId, 'published', text, { parentId: id }, () => this.countReply(id))
  }

  /** `listed` is what the list was made of when the reply left: a newer answer may have counted it already. */
  private countReply(id: string, listed?: unknown): void {
    if (this.comments.first.peek() === listed) this.setReplyCount(id, (this.byId(id)?.replyCount ?? 0) + 1)
    else void this.comments.refresh()
    if (this.latest?.id === id) this.latest.load()
  }
}
