import { computed, type ReadonlySignal, type Signal, signal, untracked } from '@preact/signals'
import type { CommentReviewState, ReaderCommentSubmission } from '../../api/comments/comment'
import { sameAccount } from '../../core/present-account'
import { SignalSet } from '../../core/signal-set'
import type { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { sendAgain, untilGone } from '../../net/sent'
import type { Failure } from '../../platform/failure'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { VarnelReaderParagraphCommentText } from '../../text/groups/reader/paragraph-comment-text'
import { textNow } from '../../text/use-text'
import { requireAccount } from '../guest/guest-gate'
import { Sending } from '../sending/sending'
import { sentWords } from '../sending/sent-words'
import { Switches } from '../sending/switches'
import { takeTextAlong, typedText } from '../sending/typed-text'
import type { CommentLike, CommentReplySource } from './comment-reply-source'
import { type CommentsBefore, ListedComments, type ListedCommentsOptions } from './listed-comments'
import { type CommentText, rewritten, submission, type WrittenComment } from './written-comment'

/** What went wrong last. */
export interface CommentNotice {
  /** The comment that could not be liked or deleted; null when a new text could not be sent. */
  readonly commentId: string | null
  readonly text: string
}

/** What the server has taken. */
export interface TakenText {
  readonly id: string
  readonly state: CommentReviewState
  /** Puts it where it belongs. */
  readonly show: () => void
}

interface CommentSessionOptions<T> extends ListedCommentsOptions<T> {
  readonly source: CommentReplySource
  /** Names what the comments are about, among all there is to comment on: what is typed there stays with it. */
  readonly about: string
}

/**
 * What a reader can do with comments that stand under one thing: write, like, change and delete. Comments on a chapter,
 * reviews of a work and the replies to any of them are such lists. It lives as long as the page that made it.
 */
export abstract class CommentSession<T extends WrittenComment> extends ListedComments<T> {
  readonly source: CommentReplySource
  /** The comment that the next text answers; without one it stands for itself. */
  readonly replyTarget = signal<T | null>(null)
  private readonly about: string
  readonly sending: Sending<CommentText, TakenText, CommentsBefore>
  private readonly likes: Switches<CommentLike>
  private readonly deletesUnderWay = new SignalSet<string>()
  /** Of a like or a deletion. */
  private readonly trouble = signal<CommentNotice | null>(null)

  constructor(life: PageController, { source, about, ...list }: CommentSessionOptions<T>) {
    super(life, list)
    this.source = source
    this.about = about
    this.sending = new Sending('CommentSession', {
      place: `comment.${about}`,
      before: () => this.asBefore(),
      send: (text) => this.sendToWhatIsThere(text),
      find: (text, before) => this.find(text, before),
      explain: (failure) => this.explainUnsent(failure),
      failed: () => textNow(VarnelCommentItemText).sendFailed,
    })
    this.likes = new Switches({
      source: 'CommentSession',
      name: 'a like was not saved',
      isOn: ({ liked }) => liked,
      show: (id, { liked, likeCount }) => this.change(id, (comment) => ({ ...comment, liked, likeCount })),
    })
  }

  readonly notice = computed<CommentNotice | null>(() => {
    const { words } = this.sending
    return this.trouble.value ?? (words ? { commentId: null, text: words } : null)
  })

  /** What the reader is writing here. It stays with what it answers, also on the device, until it is sent or emptied. */
  get draft(): Signal<string> {
    return this.draftFor(this.replyTarget.value)
  }

  get isSending(): ReadonlySignal<boolean> {
    return this.sending.isBusy
  }

  isLikePending = (id: string): boolean => this.likes.isPending(id)
  isDeletePending = (id: string): boolean => this.deletesUnderWay.has(id)

  /** False for a guest, who is invited to sign in. */
  startReply = (comment: T): boolean => {
    if (!requireAccount('comment')) return false
    this.forgetNotice()
    this.turnTo(comment)
    return true
  }

  cancelReply = (): void => this.turnTo(null)

  /** The reader comes back. What went wrong is old, and whom they meant to answer counts only if they had begun. */
  resume(): void {
    this.trouble.value = null
    if (this.draft.peek() === '') this.cancelReply()
  }

  /** Sends what was written, or a text of its own; null when nobody can say that it has arrived. Then the draft stays. */
  submit = async (text?: string, isTitled?: true): Promise<CommentReviewState | null> => {
    const body = (text ?? this.draft.peek()).trim()
    if (body === '' || this.isSending.peek() || !requireAccount('comment')) return null
    this.forgetNotice()
    const target = this.replyTarget.peek()
    const draft = this.draftFor(target)
    const written = draft.peek()
    if (this.source.admit && !(await this.source.admit())) return null
    const isSameAccount = sameAccount()
    const sent = await this.sending.run({ body, answers: target && this.idOf(target), isTitled })
    // An earlier text has arrived after all, and is in no list yet.
    if (!sent) this.load()
    if (sent?.end !== 'done') return null
    const { id, state, show } = sent.answer
    this.written.add(id)
    // The reader may be writing something else by now.
    if (text === undefined && draft.peek() === written) draft.value = ''
    if (isSameAccount()) show()
    if (this.replyTarget.peek() === target) this.cancelReply()
    return state
  }

  /** Shows at once, and goes back when the server refuses. */
  like = async (id: string): Promise<void> => {
    const comment = this.byId(id)
    if (!comment || this.isLikePending(id) || !requireAccount('like')) return
    const { liked, likeCount } = comment
    if (!liked && this.source.admit && !(await this.source.admit())) return
    this.forgetNotice()
    const failure = await this.likes.turn(
      id,
      { liked, likeCount },
      {
        state: { liked: !liked, likeCount: Math.max(0, likeCount + (liked ? -1 : 1)) },
        save: async () => (await this.source.setLiked(id, !liked)) ?? undefined,
        read: async () => (await this.readOne(id)) ?? comment,
        flips: this.source.flipsLikes,
      },
    )
    if (failure) this.trouble.value = { commentId: id, text: this.explainUnliked(failure) }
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
    this.onEdited()
    if (comment) this.showRewritten(id, (it) => rewritten(it, body, edit))
    else if (!former?.isEdit) {
      this.onAdded()
      void this.comments.load()
    }
    return state
  }

  /** Takes away a text of the reader's own: what is published of it, and a change of it that waits to be checked. */
  remove = async (id: string): Promise<boolean> => {
    if (id === '' || this.deletesUnderWay.has(id)) return false
    this.forgetNotice()
    this.deletesUnderWay.add(id)
    const isSameAccount = sameAccount()
    const sent = await sendAgain(untilGone(() => this.source.remove(id)))
    this.deletesUnderWay.delete(id)
    const text = sentWords(sent, textNow(VarnelCommentItemText).deleteFailed)
    if (text === null) {
      if (isSameAccount()) this.forget(id)
      return true
    }
    this.trouble.value = { commentId: id, text }
    return false
  }

  /** Where a text that waits to be checked stands, for those that this device adds. */
  protected abstract place(): Partial<ReaderCommentSubmission>
  protected abstract send(text: CommentText): Promise<TakenText>

  /** Others see one comment more or fewer. Called before the list shows it, unless a newer list has come with it. */
  protected onAdded(_isListed = false): void {}
  protected onRemoved(): void {}
  protected onEdited(): void {}

  /** Goes before the server's words, unless it is null. */
  protected explainUnsent(_failure: Failure): string | null {
    return null
  }

  protected explainUnliked(_failure: Failure): string {
    return textNow(VarnelReaderParagraphCommentText).likeFailed
  }

  /** Puts a new one among the others. */
  protected add(comment: T): void {
    this.comments.put(comment)
  }

  /** Where its own answer was slow, the reader may have found it in a newer list, and have changed or deleted it by now. */
  private publish(comment: T): void {
    const id = this.idOf(comment)
    const isListed = this.deleted.has(id) || untracked(() => this.byId(id)) !== null
    this.onAdded(isListed)
    if (!isListed) this.add(comment)
  }

  protected taken(comment: T, text: CommentText, state: CommentReviewState = 'published'): TakenText {
    return this.takenAs(this.idOf(comment), state, text, this.place(), () => this.publish(comment))
  }

  protected takenAs(
    id: string,
    state: CommentReviewState,
    { body }: CommentText,
    place: Partial<ReaderCommentSubmission>,
    publish: () => void,
  ): TakenText {
    if (state === 'published') return { id, state, show: publish }
    return { id, state, show: () => this.submissions.put(submission(body, state, { ...place, id })) }
  }

  /** Looks for a text that got no answer. */
  protected async find(text: CommentText, before: CommentsBefore): Promise<TakenText | null> {
    const held = await this.findHeld(text, before)
    if (held) return { id: held.id, state: held.state, show: () => {} }
    const comment = await this.findPublished(text, before)
    return comment && this.taken(comment, text)
  }

  protected forget(id: string): void {
    const wasPublic = untracked(() => this.byId(id)) !== null
    this.deleted.add(id)
    if (wasPublic) this.onRemoved()
    this.comments.remove(id)
    this.submissions.remove(id)
    const target = this.replyTarget.peek()
    if (target && this.idOf(target) === id) this.cancelReply()
  }

  /** Who answers a comment that is gone meanwhile hears of it, and keeps their words. */
  private async sendToWhatIsThere(text: CommentText): Promise<TakenText> {
    try {
      return await this.send(text)
    } catch (thrown) {
      if (!(thrown instanceof BackendApiError) || !(await this.isGone(text.answers, thrown))) throw thrown
      const target = this.replyTarget.peek()
      if (target && this.idOf(target) === text.answers) this.cancelReply()
      const { code, httpStatus } = thrown
      throw new BackendApiError({ code, httpStatus, message: textNow(PersonalLibraryText).replyTargetUnavailable })
    }
  }

  private async isGone(id: string | null, { httpStatus }: BackendApiError): Promise<boolean> {
    const mayBeGone = id !== null && (httpStatus === 404 || httpStatus === 410)
    if (!mayBeGone || !(await this.comments.refresh())) return false
    return this.comments.end.peek() === 'end' && untracked(() => this.byId(id)) === null
  }

  private turnTo(target: T | null): void {
    takeTextAlong(this.draftFor(this.replyTarget.peek()), this.draftFor(target))
    this.replyTarget.value = target
  }

  private draftFor(target: T | null): Signal<string> {
    return typedText(target ? `comment.reply.${this.idOf(target)}` : `comment.${this.about}`)
  }

  /** It has been told, or is old. */
  forgetNotice = (): void => {
    this.trouble.value = null
    this.sending.forgetError()
  }
}
