import { signal } from '@preact/signals'
import type { AuthorImportChapter } from '../../api/publishing/author-import'
import { authorImportApi } from '../../api/publishing/author-import-api'
import type { AuthorPublishResult } from '../../api/publishing/author-publish-command'
import { appendPendingBook } from '../../common/authoring/append-pending-book'
import { type PendingBookAppend, pendingBookAppends } from '../../common/authoring/pending-work'
import { newIdempotencyKey } from '../../core/idempotency-key'
import { find } from '../../core/registry'
import { BackendApiError, backendMessageOr, invalidResponse } from '../../net/backend-api-error'
import type { VarnelInlineError } from '../../text/inline-error'
import type { PublishFlowController } from './publish-flow-controller'

const idsOf = (chapters: readonly AuthorImportChapter[]) => chapters.map(({ chapterDraftId }) => chapterDraftId)

/** A book's chapters behind the first: the work gets them in one go, once it is out. */
export class BookRest {
  private readonly imports = find(authorImportApi)
  readonly state = signal<'none' | 'appending' | 'done' | 'deferred' | 'failed'>('none')
  readonly count = signal(0)
  /** What the server said where it refused them. */
  readonly refusal = signal<VarnelInlineError | null>(null)
  /** As the server has confirmed them. */
  private confirmed: readonly AuthorImportChapter[] | null = null

  constructor(private readonly flow: PublishFlowController) {}

  /** Has the server take the chosen chapters as they are; returns the first one. */
  async prepare(): Promise<string> {
    const [first, ...others] = await this.confirm(idsOf(this.flow.book.selected.peek()))
    if (!first) throw invalidResponse()
    this.confirmed = others
    return first.chapterDraftId
  }

  /** What the work is to get. The author may have chosen others since the first chapter left, perhaps on another day. */
  async owed(published: string | null): Promise<PendingBookAppend | null> {
    const session = this.flow.book.session.peek()
    const wanted = idsOf(this.flow.book.selected.peek()).filter((id) => id !== published)
    if (!session || wanted.length === 0) return null
    const isConfirmed = this.confirmed && idsOf(this.confirmed).join() === wanted.join()
    const chapters = isConfirmed ? this.confirmed! : await this.confirm(wanted)
    return { sessionId: session.sessionId, chapters, key: newIdempotencyKey(), expired: false }
  }

  append = async ({ workId, isPublished }: Pick<AuthorPublishResult, 'workId' | 'isPublished'>): Promise<void> => {
    const owed = pendingBookAppends.of(workId)
    if (!owed) return
    this.count.value = owed.chapters.length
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
