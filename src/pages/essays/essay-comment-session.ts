import { type Signal, signal } from '@preact/signals'
import type { ReaderEssayComment } from '../../api/essays/essay-comment'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { type CommentsBefore, commentsBefore, isNewSince } from '../../common/comments/listed-comments'
import { essaySession } from '../../common/essays/essay-session'
import { PagedList } from '../../common/lists/paged-list'
import { findSent, pagesOfReplies } from '../../common/sending/find-sent'
import { Sending } from '../../common/sending/sending'
import { sentWords } from '../../common/sending/sent-words'
import { takeTextAlong, typedText } from '../../common/sending/typed-text'
import { Latest } from '../../core/latest'
import { sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { SignalSet } from '../../core/signal-set'
import type { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { sendAgain, untilGone } from '../../net/sent'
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

interface EssayCommentText {
  readonly body: string
  /** The comment that the thread began with; null for a new one. */
  readonly first: string | null
  readonly answers: string | null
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
  readonly sending: Sending<EssayCommentText, ReaderEssayComment, CommentsBefore>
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
    this.comments = new PagedList(new Latest(page), read, idOf, { startsLater: true, keepsLength: true })
    this.sending = new Sending('EssayCommentSession', {
      // Its author may have sent a change of the essay itself, and have no answer to that.
      place: `essay-comment.${essayId}`,
      before: ({ first }) => commentsBefore(this.idsBelow(first)),
      send: ({ body, first, answers }) => {
        const replyToCommentId = answers === first ? undefined : (answers ?? undefined)
        return this.api.createComment(essayId, body, { parentCommentId: first ?? undefined, replyToCommentId })
      },
      find: ({ body, first }, before) => {
        const isIt = (it: ReaderEssayComment) =>
          isNewSince(before, idOf(it), it.createdAt) && it.canDelete && it.body.trim() === body
        if (!first) return findSent(read, isIt)
        return findSent((cursor) => this.api.replies(essayId, first, cursor), isIt, pagesOfReplies)
      },
      failed: () => textNow(VarnelEssaysPageText).commentSubmitFailed,
    })
  }

  /** What the reader is writing. It stays with what it answers until it has arrived. */
  get draft(): Signal<string> {
    return this.draftFor(this.answered.value)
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
    this.turnTo({ first, comment })
  }

  cancelAnswer = (): void => this.turnTo(null)

  /** True when the text has arrived. Until then it stays where it was written. */
  submit = async (): Promise<boolean> => {
    const written = this.draft.peek()
    const body = written.trim()
    if (body === '' || this.sending.isBusy.peek()) return false
    if ([...body].length > longest) {
      this.sending.error.value = () => textNow(VarnelEssaysPageText).commentTooLong
      return false
    }
    const answered = this.answered.peek()
    const isSameAccount = sameAccount()
    const [first, answers] = [answered?.first.commentId ?? null, answered?.comment.commentId ?? null]
    const sent = await this.sending.run({ body, first, answers })
    if (!sent) this.loadAnew()
    if (sent?.end !== 'done') return false
    // The reader may be writing something else by now.
    if (this.draft.peek() === written) this.draft.value = ''
    if (this.answered.peek() === answered) this.answered.value = null
    if (isSameAccount()) this.add(sent.answer, first)
    return true
  }

  isDeletePending = ({ commentId }: ReaderEssayComment): boolean => this.deletesUnderWay.has(commentId)

  /** What the reader has to hear of it; null when it is gone. */
  remove = async (comment: ReaderEssayComment): Promise<string | null> => {
    const { commentId } = comment
    // One request is enough; what comes of it is told to whoever asked first.
    if (this.deletesUnderWay.has(commentId)) return null
    this.deletesUnderWay.add(commentId)
    const isSameAccount = sameAccount()
    const sent = await sendAgain(untilGone(() => this.api.deleteComment(this.essayId, commentId)))
    this.deletesUnderWay.delete(commentId)
    if (sent.end === 'done' && isSameAccount()) this.forget(comment)
    return sentWords(sent, textNow(VarnelEssaysPageText).commentDeleteFailed)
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

  /** An earlier text has arrived after all, and is neither listed nor counted yet. */
  private loadAnew(): void {
    this.threads.value = new Map()
    void this.comments.refresh()
    const { ask } = this.api.detail(this.essayId)
    void new Latest(this.page).run(ask, (essay) => this.essays.remember(essay))
  }

  private turnTo(answered: Answered | null): void {
    takeTextAlong(this.draftFor(this.answered.peek()), this.draftFor(answered))
    this.answered.value = answered
    this.sending.forgetError()
  }

  private draftFor(answered: Answered | null): Signal<string> {
    return typedText(`essay.${answered ? `reply.${idOf(answered.comment)}` : this.essayId}`)
  }

  /** Those that are known to answer a comment, or to stand for themselves. */
  private idsBelow(first: string | null): readonly string[] {
    const comments = this.comments.items.peek()
    const known = first ? comments.find((comment) => idOf(comment) === first)?.replies : comments
    return [
      ...(known ?? []),
      ...(this.threads
        .peek()
        .get(first ?? '')
        ?.items.peek() ?? []),
    ].map(idOf)
  }

  private loadedThread({ commentId }: ReaderEssayComment): Comments | undefined {
    const thread = this.threads.value.get(commentId)
    return thread?.first.value ? thread : undefined
  }

  private add(comment: ReaderEssayComment, first: string | null): void {
    this.count(1, first)
    if (first === null) {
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
    this.count(-1, parentCommentId)
    this.threads.peek().get(parentCommentId)?.remove(commentId)
    this.comments.update(parentCommentId, (thread) => ({
      ...thread,
      replyCount: Math.max(0, thread.replyCount - 1),
      replies: thread.replies.filter((reply) => idOf(reply) !== commentId),
    }))
  }

  /** A thread that was deleted meanwhile has taken its replies out of the count. */
  private count(change: number, first: string | null = null): void {
    if (first !== null && !this.comments.items.peek().some((comment) => idOf(comment) === first)) return
    this.essays.setCommentCount(this.essayId, this.essays.commentCount(this.essayId, 0) + change)
  }
}

/** Loads on until the comment is there. */
async function reach(list: Comments, id: string): Promise<ReaderEssayComment | Exclude<Found, 'found'>> {
  const failure = list.failure.peek()
  if (failure) return failure instanceof BackendApiError && failure.isGone ? 'missing' : 'failed'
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
