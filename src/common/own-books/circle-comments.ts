import type { ReaderCommentReply, ReaderCommentSubmission } from '../../api/comments/comment'
import { readerLibraryCircleApi } from '../../api/own-books/reader-library-circle-api'
import { type Read, readAs } from '../../core/latest'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { onceMoreOnDeadlock } from '../../net/once-more-on-deadlock'
import type { CommentReplySource } from '../comments/comment-reply-source'
import type { ReviewSource } from '../comments/review-source'
import { personalLibrarySession } from './personal-library-session'

/**
 * How the server is asked about what the readers of one shared book say to each other. Everything goes through the library:
 * an answer for another account is dropped, and a refusal shows on every page.
 */
export class CircleComments {
  readonly api = find(readerLibraryCircleApi)
  private readonly library = find(personalLibrarySession)

  constructor(
    readonly bookId: string,
    /** Told when somebody has deleted the comment whose replies are wanted. */
    private readonly onGone = () => {},
  ) {}

  run = <T>(request: () => Promise<T>): Promise<T> => this.library.runBookRequest(this.bookId, request)

  asking = <T>({ ask }: Read<T>): Read<T> => ({ kept: () => null, ask: (isCurrent) => this.run(() => ask(isCurrent)) })

  /** Comments, replies and reviews are answered, changed, liked and deleted alike. */
  get actions(): CommentReplySource {
    const { api, bookId, run } = this
    return {
      targetType: 'personal_library_comment',
      replies: this.repliesTo,
      reply: (id, body, answeredId) => run(() => api.createCommentReply(bookId, id, body, answeredId)),
      update: async (id, body) => {
        const edit = await onceMoreOnDeadlock(() => run(() => api.updateComment(bookId, id, body)))
        return { ...edit, state: edit.status }
      },
      setLiked: async (id, liked) => {
        const like = await run(() => api.setCommentLike(bookId, id, liked))
        return like.commentId === id ? like : null
      },
      remove: (id) => onceMoreOnDeadlock(() => run(() => api.deleteComment(bookId, id))),
    }
  }

  private repliesTo = (id: string): Read<readonly ReaderCommentReply[]> => {
    const { kept, ask } = this.asking(this.api.commentReplies(this.bookId, id))
    const askAndTell = async (isCurrent?: () => boolean) => {
      try {
        return await ask(isCurrent)
      } catch (thrown) {
        const isGone = thrown instanceof BackendApiError && thrown.code === 'personal_library_comment_not_found'
        if (isGone) this.onGone()
        throw thrown
      }
    }
    return { kept, ask: askAndTell }
  }

  /** The reader's own texts of one kind that wait to be checked. */
  submissions = (
    targetType: ReaderCommentSubmission['targetType'],
    unitId?: string,
  ): Read<readonly ReaderCommentSubmission[]> =>
    readAs(this.asking(this.api.commentSubmissions(this.bookId, unitId)), (all) =>
      all.filter((submission) => submission.targetType === targetType),
    )

  get reviews(): ReviewSource {
    return {
      actions: this.actions,
      list: () => this.asking(this.api.reviews(this.bookId)),
      submissions: () => this.submissions('work_comment'),
      rate: (stars) => this.run(() => this.api.rate(this.bookId, stars)),
      create: (body) =>
        this.run(() => this.api.createReview(this.bookId, body, this.library.book(this.bookId)?.sourceLocale)),
    }
  }
}
