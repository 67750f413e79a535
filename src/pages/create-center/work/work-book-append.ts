import { batch, computed, signal } from '@preact/signals'
import type { AuthorImportChapter, AuthorImportSession } from '../../../api/publishing/author-import'
import { authorImportApi } from '../../../api/publishing/author-import-api'
import { authorPublishApi } from '../../../api/publishing/author-publish-api'
import { typedChaptersFile } from '../../../api/publishing/author-revision-api'
import { appendPendingBook, isBookGone } from '../../../common/authoring/append-pending-book'
import { type PendingBookAppend, pendingBookAppends } from '../../../common/authoring/pending-part-store'
import { pickAuthorBook } from '../../../common/authoring/pick-author-book'
import { developerLog } from '../../../core/developer-log'
import { newIdempotencyKey } from '../../../core/idempotency-key'
import { Superseded } from '../../../core/latest'
import { sameAccount } from '../../../core/present-account'
import { find } from '../../../core/registry'
import { BackendApiError, backendMessageOr } from '../../../net/backend-api-error'
import { asFailure, Failure } from '../../../platform/failure'
import { VarnelErrorText } from '../../../text/groups/app/error-text'
import type { VarnelInlineError } from '../../../text/inline-error'
import { textNow } from '../../../text/use-text'
import { type WorkCore, wordsOf } from './work-core'

export const mostChaptersAtOnce = 200

interface ParsedBook {
  readonly session: AuthorImportSession
  readonly chapters: readonly AuthorImportChapter[]
}

/** Gives a work that goes on many chapters at once, from a book file. */
export class WorkBookAppend {
  private readonly imports = find(authorImportApi)
  /** Its chapters can be chosen. */
  readonly book = signal<ParsedBook | null>(null)
  readonly chosen = signal<ReadonlySet<string>>(new Set())
  /** Chosen, and still pending: perhaps since it was published. */
  readonly pending = signal<PendingBookAppend | null>(null)
  readonly isPicking = signal(false)
  readonly isSending = signal(false)
  private readonly isGone = signal(false)
  /** The server won't have the pending ones: the author may choose other chapters. */
  private readonly isRefused = signal(false)
  private readonly isImportOpen = signal(this.imports.contractProposalsEnabled)
  readonly error = signal<VarnelInlineError | null>(null)
  private readonly isSameAccount = sameAccount()

  constructor(private readonly core: WorkCore) {
    core.onLoaded(this.readPending)
  }

  private readonly isBusy = computed(() => this.isPicking.value || this.isSending.value || this.core.isBusy.value)
  readonly canAppend = computed(
    () => this.core.work.value?.canContinueSerial === true && this.core.allows('append_chapter'),
  )
  readonly isInReview = computed(() => this.core.work.value?.publicationStatus === 'review_hold')
  readonly isExpired = computed(() => this.isGone.value || this.pending.value?.expired === true)
  readonly pendingCount = computed(() => this.pending.value?.chapters.length ?? 0)

  readonly canPick = computed(() => {
    const isFree = this.isExpired.value || this.isRefused.value || (!this.pending.value && !this.book.value)
    return this.canAppend.value && this.isImportOpen.value && !this.isBusy.value && isFree
  })
  readonly canSend = computed(() => {
    const count = this.chosen.value.size
    return this.canAppend.value && !this.isBusy.value && count > 0 && count <= mostChaptersAtOnce
  })
  readonly canResume = computed(
    () => this.canAppend.value && !this.isBusy.value && this.pending.value !== null && !this.isExpired.value,
  )

  /** Looks whether books can be brought in, and for one that the author has brought in and not used. */
  begin = async (): Promise<void> => {
    const isServerUnderTest = this.imports.contractProposalsEnabled
    try {
      if (!isServerUnderTest && this.canAppend.peek()) {
        this.isImportOpen.value = (await find(authorPublishApi).catalog().ask(this.isOpen)).wholeBookImportEnabled
      }
      const mayHaveOne = isServerUnderTest && (this.canAppend.peek() || this.isInReview.peek())
      if (mayHaveOne && !this.pending.peek() && !this.book.peek() && !this.isBusy.peek()) await this.findUnused()
    } catch (thrown) {
      if (!(thrown instanceof Superseded))
        developerLog('WorkBookAppend', 'No word of books to import', asFailure(thrown))
    }
  }

  pick = (): Promise<void> =>
    this.attempt(async () => {
      if (!this.canPick.peek()) return
      this.isPicking.value = true
      const book = await pickAuthorBook(this.mayAppend, { targetWorkId: this.core.workId })
      if (book) this.show(book, [])
    })

  choose = (chapterDraftId: string, isChosen: boolean): void => {
    if (this.isBusy.peek()) return
    const others = [...this.chosen.peek()].filter((id) => id !== chapterDraftId)
    this.chosen.value = new Set(isChosen ? [...others, chapterDraftId] : others)
  }

  /** Tells the server which chapters are wanted, and has them appended. */
  send = (): Promise<void> =>
    this.attempt(async () => {
      const book = this.book.peek()
      if (!book || !this.canSend.peek()) return
      this.isSending.value = this.core.isBusy.value = true
      const { sessionId } = book.session
      const earlier = pendingBookAppends.of(this.core.workId)?.key
      const chapters = await this.imports.synchronizeSelection(sessionId, this.chosen.peek(), this.mayAppend)
      await this.imports.verifyChapterImages(book.session, chapters, this.mayAppend)
      await this.imports.confirmSelection(sessionId, chapters, this.mayAppend)
      // Another page may have chosen others meanwhile.
      if (!this.mayAppend() || pendingBookAppends.of(this.core.workId)?.key !== earlier) return
      pendingBookAppends.save(this.core.workId, { sessionId, chapters, key: newIdempotencyKey(), expired: false })
      this.forget()
      await this.settle()
    })

  resume = (): Promise<void> =>
    this.attempt(async () => {
      if (!this.canResume.peek()) return
      this.isSending.value = this.core.isBusy.value = true
      await this.settle()
    })

  private async settle(): Promise<void> {
    this.readPending()
    const sent = await appendPendingBook(this.core.workId)
    if (!this.isOpen()) return
    this.readPending()
    await this.core.reload()
    if (!sent || sent.end === 'done' || isBookGone(sent.failure) || isReviewed(sent.failure)) return
    this.isRefused.value = sent.end === 'refused'
    this.error.value = () => wordsOf(sent, textNow(VarnelErrorText).requestFailed)
  }

  private async findUnused(): Promise<void> {
    for (const session of await this.imports.resumableSessions(this.core.workId, this.isOpen)) {
      if (!session.isReady || session.originalFileName === typedChaptersFile) continue
      const chapters = await this.imports.chapters(session.sessionId, this.isOpen).catch((failure) => {
        if (isBookGone(failure)) return []
        throw failure
      })
      if (this.pending.peek() || this.book.peek() || this.isBusy.peek()) return
      const included = chapters.filter((chapter) => chapter.included)
      if (included.length === 0) continue
      // The author had begun to choose.
      const isChosen = included.length < chapters.length
      return this.show({ session, chapters: included }, isChosen ? included : [])
    }
  }

  private show({ session, chapters }: ParsedBook, chosen: readonly AuthorImportChapter[]): void {
    batch(() => {
      this.isRefused.value = false
      this.book.value = { session, chapters }
      this.chosen.value = new Set(chosen.map(({ chapterDraftId }) => chapterDraftId))
      this.isGone.value = false
    })
  }

  private forget(): void {
    this.book.value = null
    this.chosen.value = new Set()
    this.isGone.value = false
  }

  private async attempt(run: () => Promise<void>): Promise<void> {
    if (this.isBusy.peek()) return
    this.error.value = null
    try {
      await run()
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      if (thrown instanceof Superseded || !this.isOpen()) return
      if (isBookGone(thrown)) {
        this.forget()
        this.isGone.value = true
      } else this.error.value = backendMessageOr(thrown, '') || (() => textNow(VarnelErrorText).requestFailed)
    } finally {
      if (this.isSending.peek()) this.core.isBusy.value = false
      this.isPicking.value = this.isSending.value = false
    }
  }

  private readPending = (): void => {
    this.pending.value = pendingBookAppends.of(this.core.workId)
  }

  private isOpen = (): boolean => !this.core.life.isClosed && this.isSameAccount()
  private mayAppend = (): boolean => this.isOpen() && this.canAppend.peek()
}

/** The page says so by itself. */
const isReviewed = (failure: Failure) =>
  failure instanceof BackendApiError && failure.code === 'author_work_review_active'
