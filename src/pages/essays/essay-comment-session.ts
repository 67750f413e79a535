import { signal } from '@preact/signals'
import type { ReaderEssayComment } from '../../api/essays/essay'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { essaySession } from '../../common/essays/essay-session'
import { PagedList } from '../../common/lists/paged-list'
import { developerLog } from '../../core/developer-log'
import { Latest } from '../../core/latest'
import { sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { SignalSet } from '../../core/signal-set'
import type { PageController } from '../../navigation/page-controller'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { textNow } from '../../text/use-text'

const longest = 2000

type Comments = PagedList<ReaderEssayComment>

const idOf = ({ commentId }: ReaderEssayComment): string => commentId

interface Answered {
  /** The comment that the thread began with. */
  readonly first: ReaderEssayComment
  readonly comment: ReaderEssayComment
}

/** What became of the search for a comment that somebody was told of. */
type Found = 'found' | 'missing' | 'failed'

/**
 * What readers say of one essay. Each comment comes with its first replies; the others are loaded below it, page by page.
 * Lives as long as the essay's page, so that a sheet opened again shows what was there.
 */
export class EssayCommentSession {
  private readonly api = find(readerEssayApi)
  private readonly essays = find(essaySession)
  readonly comments: Comments
  readonly draft = signal('')
  readonly isSending = signal(false)
  /** Why the text could not be sent. */
  readonly error = signal<string | null>(null)
  readonly answered = signal<Answered | null>(null)
  /** The comment or reply that the reader came for. */
  readonly focusedId = signal<string | null>(null)
  /** All replies to a comment, once somebody wants more than came with it. */
  private readonly threads = signal<ReadonlyMap<string, Comments>>(new Map())
  private readonly deletesUnderWay = new SignalSet<string>()

  constructor(
    private readonly page: PageController,
    private readonly essayId: string,
  ) {
    const read = (cursor?: string) => this.api.comments(essayId, cursor)
    this.comments = new PagedList(new Latest(page), read, idOf, { startsLater: true })
  }

  /** How many there are, with all replies. */
  get total(): number {
    return this.essays.commentCount(this.essayId, this.comments.items.value.length)
  }

  /** Asks once; after a failure again. */
  load = async (): Promise<void> => {
    if (this.comments.first.peek() === null) await this.comments.load()
  }

  repliesOf = (comment: ReaderEssayComment): readonly ReaderEssayComment[] =>
    this.loadedThread(comment)?.items.value ?? comment.replies

  hasMoreReplies(comment: ReaderEssayComment): boolean {
    const thread = this.loadedThread(comment)
    return thread ? thread.end.value !== 'end' : comment.replyCount > comment.replies.length
  }

  areRepliesComing({ commentId }: ReaderEssayComment): boolean {
    const thread = this.threads.value.get(commentId)
    return thread !== undefined && (thread.isLoading.value || thread.end.value === 'loading')
  }

  /** The next page of replies; the first one takes the place of those that came with the comment. */
  loadReplies = async ({ commentId }: ReaderEssayComment): Promise<Comments> => {
    const known = this.threads.peek().get(commentId)
    if (known?.first.peek()) {
      await known.more()
      return known
    }
    const read = (cursor?: string) => this.api.replies(this.essayId, commentId, cursor)
    const thread = known ?? new PagedList(new Latest(this.page), read, idOf, { startsLater: true })
    if (!known) this.threads.value = new Map(this.threads.peek()).set(commentId, thread)
    await thread.load()
    return thread
  }

  answer = (first: ReaderEssayComment, comment: ReaderEssayComment): void => {
    this.answered.value = { first, comment }
    this.error.value = null
  }

  cancelAnswer = (): void => {
    this.answered.value = null
    this.error.value = null
  }

  /** True when the text has arrived. Until then it stays where it was written. */
  submit = async (): Promise<boolean> => {
    const written = this.draft.peek()
    const body = written.trim()
    if (body === '' || this.isSending.peek()) return false
    const text = textNow(VarnelEssaysPageText)
    const answered = this.answered.peek()
    this.error.value = [...body].length > longest ? text.commentTooLong : null
    if (this.error.peek()) return false
    this.isSending.value = true
    const isSameAccount = sameAccount()
    const first = answered?.first.commentId
    const answeredId = answered?.comment.commentId
    try {
      const place = { parentCommentId: first, replyToCommentId: answeredId === first ? undefined : answeredId }
      const comment = await this.api.createComment(this.essayId, body, place)
      // The reader may be writing something else by now.
      if (this.draft.peek() === written) this.draft.value = ''
      if (this.answered.peek() === answered) this.answered.value = null
      if (isSameAccount()) this.add(comment, first)
      return true
    } catch (thrown) {
      developerLog('EssayCommentSession', `随笔评论发送失败：${this.essayId}`, asFailure(thrown))
      this.error.value = backendMessageOr(thrown, text.commentSubmitFailed)
      return false
    } finally {
      this.isSending.value = false
    }
  }

  isDeletePending = ({ commentId }: ReaderEssayComment): boolean => this.deletesUnderWay.has(commentId)

  /** False when the server refused. */
  remove = async (comment: ReaderEssayComment): Promise<boolean> => {
    const { commentId } = comment
    // One request is enough; what comes of it is told to whoever asked first.
    if (this.deletesUnderWay.has(commentId)) return true
    this.deletesUnderWay.add(commentId)
    const isSameAccount = sameAccount()
    try {
      await this.api.deleteComment(this.essayId, commentId)
      if (isSameAccount()) this.forget(comment)
      return true
    } catch (thrown) {
      developerLog('EssayCommentSession', `随笔评论删除失败：${this.essayId}`, asFailure(thrown))
      return false
    } finally {
      this.deletesUnderWay.delete(commentId)
    }
  }

  /** Looks page by page for a comment, and for a reply to it. What is found stands first. */
  seek = async (commentId: string, replyId?: string): Promise<Found> => {
    await this.load()
    const comment = await reach(this.comments, commentId)
    if (typeof comment === 'string') return comment
    if (replyId && !comment.replies.some((reply) => idOf(reply) === replyId)) {
      const thread = await this.loadReplies(comment)
      const reply = await reach(thread, replyId)
      if (typeof reply === 'string') return reply
    }
    this.comments.edit((comments) => [
      ...comments.filter((other) => idOf(other) === commentId),
      ...comments.filter((other) => idOf(other) !== commentId),
    ])
    this.focusedId.value = replyId ?? commentId
    return 'found'
  }

  private loadedThread({ commentId }: ReaderEssayComment): Comments | undefined {
    const thread = this.threads.value.get(commentId)
    return thread?.first.value ? thread : undefined
  }

  private add(comment: ReaderEssayComment, first: string | undefined): void {
    this.count(1)
    if (first === undefined) {
      this.comments.put(comment)
      // The first page had failed.
      if (this.comments.first.peek() === null) void this.comments.load()
      return
    }
    const append = (replies: readonly ReaderEssayComment[]) => [
      ...replies.filter((reply) => idOf(reply) !== idOf(comment)),
      comment,
    ]
    this.threads.peek().get(first)?.edit(append)
    this.comments.update(first, (thread) => {
      const isCounted = thread.replies.some((reply) => idOf(reply) === idOf(comment))
      return isCounted ? thread : { ...thread, replyCount: thread.replyCount + 1, replies: append(thread.replies) }
    })
  }

  private forget(comment: ReaderEssayComment): void {
    const { commentId, parentCommentId } = comment
    if (this.answered.peek()?.comment.commentId === commentId) this.cancelAnswer()
    if (parentCommentId === null) {
      const listed = this.comments.items.peek().find((other) => idOf(other) === commentId)
      this.count(-1 - (listed?.replyCount ?? 0))
      this.comments.remove(commentId)
      return
    }
    this.count(-1)
    this.threads.peek().get(parentCommentId)?.remove(commentId)
    this.comments.update(parentCommentId, (thread) => ({
      ...thread,
      replyCount: Math.max(0, thread.replyCount - 1),
      replies: thread.replies.filter((reply) => idOf(reply) !== commentId),
    }))
  }

  private count(change: number): void {
    this.essays.setCommentCount(this.essayId, this.essays.commentCount(this.essayId, 0) + change)
  }
}

/** Loads on until the comment is there. */
async function reach(list: Comments, id: string): Promise<ReaderEssayComment | Exclude<Found, 'found'>> {
  const failure = list.failure.peek()
  if (failure) return failure instanceof BackendApiError && failure.httpStatus === 404 ? 'missing' : 'failed'
  for (;;) {
    const comment = list.items.peek().find((other) => idOf(other) === id)
    if (comment) return comment
    if (list.end.peek() === 'end') return 'missing'
    // Somebody else is loading, or nobody is left to load for.
    if (list.isRefreshing.peek() || list.end.peek() === 'loading') return 'failed'
    await list.more()
    if (list.end.peek() === 'failed') return 'failed'
  }
}
