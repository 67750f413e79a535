import { signal } from '@preact/signals'
import type { AuthorImportChapter } from '../../api/publishing/author-import'
import { authorImportApi } from '../../api/publishing/author-import-api'
import type { AuthorPublishResult } from '../../api/publishing/author-publish'
import { appendPendingBook } from '../../common/authoring/append-pending-book'
import { type PendingBookAppend, pendingBookAppends, pendingSummaries } from '../../common/authoring/pending-part-store'
import { newIdempotencyKey } from '../../core/idempotency-key'
import { find } from '../../core/registry'
import { BackendApiError, backendMessageOr, invalidResponse } from '../../net/backend-api-error'
import { sendAgain } from '../../net/sent'
import type { VarnelInlineError } from '../../text/inline-error'
import { say } from './publish-core'
import type { PublishFlowController } from './publish-flow-controller'

type Published = Pick<AuthorPublishResult, 'workId' | 'isPublished'>

const idsOf = (chapters: readonly AuthorImportChapter[]) => chapters.map(({ chapterDraftId }) => chapterDraftId)

/** What a work gets only once it is there: a book's chapters behind the first, in one go, and its summary. */
export class PendingParts {
  private readonly imports = find(authorImportApi)
  /** Of the chapters. */
  readonly state = signal<'none' | 'appending' | 'done' | 'deferred' | 'failed'>('none')
  readonly count = signal(0)
  /** What the server said where it refused them. */
  readonly refusal = signal<VarnelInlineError | null>(null)
  /** As the server has confirmed them. */
  private confirmed: readonly AuthorImportChapter[] | null = null

  constructor(private readonly flow: PublishFlowController) {}

  /** Has the server take the chosen chapters as they are; returns the first one. */
  async confirmBook(): Promise<string> {
    const [first, ...others] = await this.confirm(idsOf(this.flow.book.selected.peek()))
    if (!first) throw invalidResponse()
    this.confirmed = others
    return first.chapterDraftId
  }

  /** Has them on the device before the draft goes. False when another tab has the draft now, and ends it there. */
  async keep({ workId }: Published, first: string | null): Promise<boolean> {
    const { core } = this.flow
    const chapters = core.form.peek() === 'book' ? await this.chaptersBehind(first) : null
    if (!core.isCurrent() || !core.draft.isHere.peek()) return false
    if (chapters && !pendingBookAppends.of(workId)) pendingBookAppends.save(workId, chapters)
    if (this.summary) pendingSummaries.save(workId, this.summary)
    await Promise.all([pendingBookAppends.saved(), pendingSummaries.saved()])
    return true
  }

  async send(result: Published): Promise<void> {
    await this.append(result)
    if (this.summary) await this.sendSummary(result)
  }

  append = async ({ workId, isPublished }: Published): Promise<void> => {
    const pending = pendingBookAppends.of(workId)
    if (!pending) return
    this.count.value = pending.chapters.length
    if (!isPublished) {
      this.state.value = 'deferred'
      return
    }
    this.state.value = 'appending'
    this.refusal.value = null
    const sent = await appendPendingBook(workId)
    const isInReview = sent?.end === 'refused' && codeOf(sent.failure) === 'author_work_review_active'
    this.state.value = sent?.end === 'done' ? 'done' : isInReview ? 'deferred' : 'failed'
    if (sent?.end === 'refused' && !isInReview) this.refusal.value = backendMessageOr(sent.failure, '') || null
  }

  private get summary(): string {
    return this.flow.facts.summary.peek().trim()
  }

  private async sendSummary({ workId, isPublished }: Published): Promise<void> {
    const { core } = this.flow
    const { summary } = this
    const sent = await sendAgain(() => core.api.syncSummary(workId, summary))
    if (sent.end === 'done' && sent.answer) pendingSummaries.remove(workId, (kept) => kept === summary)
    // Nobody can give one to a work that is looked at first: it gets its summary once it is out.
    else if (isPublished) core.trouble.value = say((text) => text.summaryPending)
  }

  /** The author may have chosen others since the first chapter left, perhaps on another day. */
  private async chaptersBehind(first: string | null): Promise<PendingBookAppend | null> {
    const session = this.flow.book.session.peek()
    const wanted = idsOf(this.flow.book.selected.peek()).filter((id) => id !== first)
    if (!session || wanted.length === 0) return null
    const isConfirmed = this.confirmed && idsOf(this.confirmed).join() === wanted.join()
    const chapters = isConfirmed ? this.confirmed! : await this.confirm(wanted)
    return { sessionId: session.sessionId, chapters, key: newIdempotencyKey(), expired: false }
  }

  private async confirm(ids: readonly string[]): Promise<readonly AuthorImportChapter[]> {
    const session = this.flow.book.session.peek()
    if (!session) throw invalidResponse()
    const { isCurrent } = this.flow.core
    const chapters = await this.imports.synchronizeSelection(session.sessionId, new Set(ids), isCurrent)
    await this.imports.verifyChapterImages(session, chapters, isCurrent)
    await this.imports.confirmSelection(session.sessionId, chapters, isCurrent)
    return chapters
  }
}

const codeOf = (failure: unknown) => (failure instanceof BackendApiError ? failure.code : '')
