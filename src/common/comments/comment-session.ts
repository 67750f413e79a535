import { computed, signal, untracked } from '@preact/signals'
import type { CommentReviewState, ReaderCommentSubmission } from '../../api/comments/comment'
import { developerLog } from '../../core/developer-log'
import { Latest, type Read } from '../../core/latest'
import type { Page } from '../../core/model'
import { presentAccount, sameAccount } from '../../core/present-account'
import { findExisting } from '../../core/registry'
import { SignalSet } from '../../core/signal-set'
import { localStorageService } from '../../core/storage/local-storage-service'
import { PageController } from '../../navigation/page-controller'
import { backendMessageOr } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { VarnelReaderParagraphCommentText } from '../../text/groups/reader/paragraph-comment-text'
import { textNow } from '../../text/use-text'
import { requireAccount } from '../guest/guest-gate'
import { onePage, PagedList } from '../lists/paged-list'
import type { CommentLike, CommentReplySource } from './comment-reply-source'
import { rewritten, submission, type WrittenComment } from './written-comment'

/** What went wrong last. */
export interface CommentNotice {
  /** The comment that could not be liked or deleted; null when a new text could not be sent. */
  readonly commentId: string | null
  readonly text: string
}

/** What the server has taken. */
interface SentText {
  readonly id: string
  readonly state: CommentReviewState
  /** Where it stands while it waits to be checked. */
  readonly place: Partial<ReaderCommentSubmission>
  /** Shows it among the others, once it is published. */
  readonly publish: () => void
}

interface CommentSessionOptions<T> {
  readonly source: CommentReplySource
  readonly idOf: (comment: T) => string
  /** The whole list, or the page of it that a cursor names. */
  readonly read: (cursor?: string) => Read<readonly T[] | Page<T>>
  readonly isWanted?: (comment: T) => boolean
  /** The reader's own texts that wait to be checked, those of the replies among them. */
  readonly submissions: PagedList<ReaderCommentSubmission>
  /** Waits for `load()`. */
  readonly startsLater?: boolean
}

export const submissionList = (
  life: PageController,
  read: () => Read<readonly ReaderCommentSubmission[]>,
  startsLater = false,
): PagedList<ReaderCommentSubmission> =>
  new PagedList(
    new Latest(life),
    () => onePage(read()),
    ({ id }) => id,
    { startsLater },
  )

/** Ends with its owner, or before. */
export function lifeWithin(owner: PageController): PageController {
  const life = new PageController()
  if (owner.isClosed) life.close()
  else owner.onClose(() => life.close())
  return life
}

/**
 * The comments that stand under one thing, and what a reader can do there: write, like, change and delete. Comments on a
 * chapter, reviews of a work and the replies to any of them are such lists. It lives as long as the page that made it.
 */
export abstract class CommentSession<T extends WrittenComment> {
  readonly source: CommentReplySource
  readonly comments: PagedList<T>
  readonly submissions: PagedList<ReaderCommentSubmission>
  /** What the reader is writing here; it waits for them when they look elsewhere. */
  readonly draft = signal('')
  readonly isSending = signal(false)
  readonly notice = signal<CommentNotice | null>(null)
  /** The comment that the next text answers; without one it stands for itself. */
  readonly replyTarget = signal<T | null>(null)
  readonly idOf: (comment: T) => string
  private readonly likesUnderWay = new SignalSet<string>()
  private readonly deletesUnderWay = new SignalSet<string>()
  private readonly originals = new SignalSet<string>()
  /** Kept out of the list: a server that lags behind would bring them back. */
  private readonly deleted = new Set<string>()

  constructor(
    protected readonly life: PageController,
    { source, idOf, read, isWanted = () => true, submissions, startsLater }: CommentSessionOptions<T>,
  ) {
    this.source = source
    this.idOf = idOf
    this.submissions = submissions
    const page = (cursor?: string) =>
      onePage(read(cursor), (comment) => isWanted(comment) && !this.deleted.has(idOf(comment)))
    this.comments = new PagedList(new Latest(life), page, idOf, { startsLater })
  }

  /** The reader's own texts in this list that others don't see yet, the newest first. */
  readonly ownSubmissions = computed(() =>
    this.submissions.items.value.filter((submission) => this.holds(submission) && !this.deleted.has(submission.id)),
  )

  /** Asks for all of it anew: what waited to be checked may stand among the others by now. */
  load = (): void => {
    void this.comments.load()
    void this.submissions.load()
  }

  isLikePending = (id: string): boolean => this.likesUnderWay.has(id)
  isDeletePending = (id: string): boolean => this.deletesUnderWay.has(id)
  isShowingSource = (id: string): boolean => this.originals.has(id)
  toggleSource = (id: string): void => this.originals.toggle(id)

  byId = (id: string): T | null => this.comments.items.value.find((comment) => this.idOf(comment) === id) ?? null

  isOwn({ userId }: WrittenComment): boolean {
    presentAccount()
    return userId !== '' && userId === findExisting(localStorageService)?.userId
  }

  /** False for a guest, who is invited to sign in. */
  startReply = (comment: T): boolean => {
    if (!requireAccount('comment')) return false
    this.notice.value = null
    this.replyTarget.value = comment
    return true
  }

  cancelReply = (): void => {
    this.replyTarget.value = null
  }

  /** Sends a new text; null when that failed or nothing was sent, and the draft stays. */
  submit = async (text = this.draft.peek()): Promise<CommentReviewState | null> => {
    const body = text.trim()
    if (body === '' || this.isSending.peek() || !requireAccount('comment')) return null
    this.notice.value = null
    if (this.source.admit && !(await this.source.admit())) return null
    const target = this.replyTarget.peek()
    this.isSending.value = true
    const isSameAccount = sameAccount()
    const known = new Set([
      ...this.comments.items.peek().map(this.idOf),
      ...this.submissions.items.peek().map(({ id }) => id),
    ])
    try {
      const { id, state, place, publish } = await this.send(body, target)
      // The reader may be writing something else by now.
      if (this.draft.peek() === text) this.draft.value = ''
      if (!isSameAccount()) return state
      if (state === 'published') publish()
      else this.submissions.put(submission(body, state, { ...place, id }))
      if (this.replyTarget.peek() === target) this.replyTarget.value = null
      return state
    } catch (thrown) {
      developerLog('CommentSession', 'a text was not sent', asFailure(thrown))
      const state = await this.findSent(body, known)
      if (state) {
        if (this.draft.peek() === text) this.draft.value = ''
        return state
      }
      this.notice.value = { commentId: null, text: this.explainUnsent(thrown) }
      return null
    } finally {
      this.isSending.value = false
    }
  }

  private async findSent(body: string, known: ReadonlySet<string>): Promise<CommentReviewState | null> {
    await Promise.all([this.comments.refresh(), this.submissions.refresh()])
    const isSent = (it: T) => !known.has(this.idOf(it)) && this.isOwn(it) && it.sourceBody?.trim() === body
    if (this.comments.items.peek().some(isSent)) return 'published'
    return this.submissions.items.peek().find((it) => !known.has(it.id) && it.body.trim() === body)?.state ?? null
  }

  /** Shows at once, and goes back when the server refuses. */
  like = async (id: string): Promise<void> => {
    const comment = this.byId(id)
    if (!comment || this.likesUnderWay.has(id) || !requireAccount('like')) return
    const { liked, likeCount } = comment
    if (!liked && this.source.admit && !(await this.source.admit())) return
    const isSameAccount = sameAccount()
    const show = (like: CommentLike) => {
      if (isSameAccount()) this.change(id, (it) => ({ ...it, liked: like.liked, likeCount: like.likeCount }))
    }
    this.notice.value = null
    this.likesUnderWay.add(id)
    show({ liked: !liked, likeCount: Math.max(0, likeCount + (liked ? -1 : 1)) })
    try {
      const answer = await this.source.setLiked(id, !liked)
      if (answer) show(answer)
    } catch (thrown) {
      developerLog('CommentSession', 'a like was not saved', asFailure(thrown))
      show({ liked, likeCount })
      this.notice.value = { commentId: id, text: this.explainUnliked(thrown) }
    } finally {
      this.likesUnderWay.delete(id)
    }
  }

  /**
   * Replaces a text of the reader's own, published or not. A published one stays as it was while its change waits to be
   * checked. Fails when the server refuses, for whoever asks to show it beside the text.
   */
  edit = async (id: string, text: string): Promise<CommentReviewState> => {
    const body = text.trim()
    const isSameAccount = sameAccount()
    const edit = await this.source.update(id, body)
    const { state, sourceLocale } = edit
    if (!isSameAccount()) return state
    const comment = this.byId(id)
    const former = this.submissions.items.peek().find((submission) => submission.id === id)
    if (state !== 'published') {
      const place = former ?? { ...this.place(), id, isEdit: true }
      this.submissions.put(submission(body, state, { ...place, sourceLocale: sourceLocale ?? former?.sourceLocale }))
      return state
    }
    this.submissions.remove(id)
    this.originals.delete(id)
    this.onEdited()
    if (comment) this.change(id, (it) => rewritten(it, body, edit))
    else if (!former?.isEdit) {
      this.onAdded()
      void this.comments.load()
    }
    return state
  }

  /** Takes away a text of the reader's own: what is published of it, and a change of it that waits to be checked. */
  remove = async (id: string): Promise<boolean> => {
    if (id === '' || this.deletesUnderWay.has(id)) return false
    this.notice.value = null
    this.deletesUnderWay.add(id)
    try {
      await this.source.remove(id)
      this.forget(id)
      return true
    } catch (thrown) {
      developerLog('CommentSession', 'a comment was not deleted', asFailure(thrown))
      const text = backendMessageOr(thrown, textNow(VarnelCommentItemText).deleteFailed)
      this.notice.value = { commentId: id, text }
      return false
    } finally {
      this.deletesUnderWay.delete(id)
    }
  }

  /** Whether a text that waits to be checked belongs into this list. */
  protected abstract holds(submission: ReaderCommentSubmission): boolean
  /** Where such a text stands, for those that this device adds. */
  protected abstract place(): Partial<ReaderCommentSubmission>
  protected abstract send(body: string, target: T | null): Promise<SentText>

  /** Others see one comment more or fewer. Called before the list shows it. */
  protected onAdded(): void {}
  protected onRemoved(): void {}
  protected onEdited(): void {}

  protected explainUnsent(thrown: unknown): string {
    return backendMessageOr(thrown, textNow(VarnelCommentItemText).sendFailed)
  }

  protected explainUnliked(_thrown: unknown): string {
    return textNow(VarnelReaderParagraphCommentText).likeFailed
  }

  protected change(id: string, change: (comment: T) => T): void {
    this.comments.update(id, change)
  }

  protected forget(id: string): void {
    const wasPublic = untracked(() => this.byId(id)) !== null
    this.deleted.add(id)
    if (wasPublic) this.onRemoved()
    this.comments.remove(id)
    this.submissions.remove(id)
    if (this.replyTarget.peek() && this.idOf(this.replyTarget.peek()!) === id) this.cancelReply()
  }
}
