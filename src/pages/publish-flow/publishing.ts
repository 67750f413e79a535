import { computed, signal } from '@preact/signals'
import { authorImportApi } from '../../api/publishing/author-import-api'
import { isPictureGone } from '../../api/publishing/author-publish-api'
import type { AuthorPublishResult } from '../../api/publishing/author-publish-command'
import { chapterImageUploadError } from '../../common/authoring/chapter-image-upload-error'
import { draftStore } from '../../common/authoring/draft-store'
import { type PendingBookAppend, pendingBookAppends, pendingSummaries } from '../../common/authoring/pending-work'
import { developerLog } from '../../core/developer-log'
import { newIdempotencyKey } from '../../core/idempotency-key'
import { isJsonObject, jsonTrimmedOrNull } from '../../core/json'
import { trimmedTexts } from '../../core/model'
import { find } from '../../core/registry'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import { sendAgain, sendOnce } from '../../net/sent'
import { asFailure, Failure } from '../../platform/failure'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { VarnelCreatorWorkDetailPageText } from '../../text/groups/create-center/creator-work-detail-text'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { BookRest } from './book-rest'
import { publishCommandOf } from './publish-command'
import { say } from './publish-core'
import type { PublishFlowController } from './publish-flow-controller'

/** On its way, or nobody knows whether it has arrived. */
interface PendingPublish {
  readonly key: string
  /** The request, word for word: sent again with its key, it publishes nothing twice. */
  readonly command: string
  /** What the author had made of the draft when it left. */
  readonly words: string
  /** The author's works before. */
  readonly workIds: readonly string[]
}

/** What of the draft is no part of the command, such as which chapters of a book come after the first. */
const besideCommand = ['book_excluded', 'illustration_asset_ids', 'pending', 'summary']

const wordsOfCommand = (words: string): string =>
  JSON.stringify(
    Object.fromEntries(Object.entries(JSON.parse(words)).filter(([name]) => !besideCommand.includes(name))),
  )

/** The chapter of an imported book with which the work appears. */
const importedIn = ({ command }: PendingPublish): string | null =>
  jsonTrimmedOrNull(JSON.parse(command).first_chapter, 'import_draft_id')

/** The readers' side may take a moment to know a new work. */
const notYet = (thrown: unknown): never => {
  throw new Failure('The new work is not there yet', { cause: asFailure(thrown) })
}

/** The server has read the command and won't have it: the next one is another. */
const isForGood = (failure: Failure, isFirstTry: boolean): boolean =>
  isPictureGone(failure) ||
  (failure instanceof BackendApiError &&
    ((isFirstTry && failure.httpStatus === 400) || failure.code === 'rights_proof_not_ready'))

function pendingIn(json: unknown): PendingPublish | null {
  if (!isJsonObject(json)) return null
  const [key, command, words] = ['key', 'command', 'words'].map((field) => jsonTrimmedOrNull(json, field))
  if (!key || !command || !words) return null
  // Earlier versions kept more of them.
  return { key, command, words: wordsOfCommand(words), workIds: trimmedTexts('workIds')(json) }
}

/**
 * Makes a work of the draft, once. The request is on the device before it leaves, and goes out again as it was until the
 * server has said yes or no; another one takes its place only when it is sure that no work has come of the first.
 */
export class Publishing {
  readonly result = signal<AuthorPublishResult | null>(null)
  private readonly trouble = signal<VarnelInlineError | null>(null)
  /** The author has tried, and something is missing: that is followed while they mend it. */
  private readonly showsProblem = signal(false)
  readonly rest: BookRest
  /** This tab remembers it even when another one, which had the draft before, has finished and removed it. */
  private readonly pending = signal<PendingPublish | null>(null)

  constructor(private readonly flow: PublishFlowController) {
    this.rest = new BookRest(flow)
    flow.core.keep({
      write: () => ({ pending: this.pending.value }),
      read: ({ pending }) => {
        this.pending.value = pendingIn(pending)
      },
    })
  }

  /** A request is out whose answer nobody knows. */
  readonly isPending = computed(() => this.pending.value !== null)

  readonly error = computed(
    () => this.trouble.value ?? this.rest.refusal.value ?? (this.showsProblem.value ? this.flow.problem.value : null),
  )

  publish = async (): Promise<void> => {
    const { core, problem, book } = this.flow
    if (core.isClosed.peek() || this.flow.isUploading.peek()) return
    if (!core.isCurrent()) {
      this.trouble.value = say((text) => text.sessionExpired)
      return
    }
    if (core.form.peek() === 'book') {
      await book.resume()
      if (core.isClosed.peek()) return
      if (book.isAwaited.peek()) {
        this.trouble.value = book.error.peek() ?? book.problem.peek()
        return
      }
    }
    core.save()
    const pending = this.pending.peek()
    const isUnchanged = this.isUnchanged()
    this.trouble.value = null
    this.showsProblem.value = !isUnchanged
    if (!isUnchanged && problem.peek()) return
    core.isPublishing.value = true
    try {
      const sent = pending && isUnchanged ? pending : await this.prepare(pending)
      const result = sent && (await this.send(sent, { isNew: sent !== pending }))
      if (result && core.isCurrent()) await this.finish(result)
    } catch (thrown) {
      this.explain(asFailure(thrown))
    } finally {
      core.isPublishing.value = false
    }
  }

  /** The request under way still says what the draft says: it only has to be sent again. */
  isUnchanged(): boolean {
    const pending = this.pending.peek()
    return pending?.words === this.words && !this.hasOtherFirst(pending)
  }

  private get words(): string {
    return wordsOfCommand(this.flow.core.words)
  }

  /** The chapter that was sent isn't the first any more. One that is no longer in the book has become a work. */
  private hasOtherFirst(pending: PendingPublish): boolean {
    const { chapters, selected } = this.flow.book
    const sent = importedIn(pending)
    const isThere = chapters.peek().some(({ chapterDraftId }) => chapterDraftId === sent)
    return isThere && selected.peek()[0]?.chapterDraftId !== sent
  }

  private keep(pending: PendingPublish | null): void {
    this.pending.value = pending
    this.flow.core.save()
  }

  /** Null when the author would rather not, or nobody can say what has become of the former request. */
  private async prepare(former: PendingPublish | null): Promise<PendingPublish | null> {
    const { core } = this.flow
    const workIds = await core.api.workIds()
    if (!core.isCurrent() || (former && !(await this.mayReplace(former, workIds)))) return null
    const firstChapter = await this.firstChapter()
    if (!firstChapter || !core.isCurrent()) return null
    const command = publishCommandOf(this.flow, firstChapter)
    const pending = { key: newIdempotencyKey(), command, words: this.words, workIds }
    this.keep(pending)
    return pending
  }

  private async mayReplace({ workIds: before }: PendingPublish, workIds: readonly string[]): Promise<boolean> {
    const session = this.flow.core.form.peek() === 'book' ? this.flow.book.session.peek() : null
    const isBound = session && (await find(authorImportApi).session(session.sessionId).ask()).targetWorkId !== null
    if (isBound || workIds.some((id) => !before.includes(id))) {
      this.trouble.value = say((text) => (isBound ? text.pendingPublishUnverified : text.pendingPublishNewWork))
      return false
    }
    const text = textNow(VarnelPublishFlowPageText)
    const agreed = await VarnelSheet.confirm({
      title: text.republishEditedTitle,
      message: text.republishEditedMessage,
      confirmLabel: text.republishEditedConfirm,
      cancelLabel: textNow(VarnelCreatorWorkDetailPageText).cancel,
    })
    return agreed === true && this.flow.core.isCurrent()
  }

  /** Null when one of its pictures can't be had. */
  private async firstChapter() {
    const { core, chapter, facts } = this.flow
    await Promise.all([chapter.restored, facts.restored])
    const cover = facts.coverAssetId.peek()
    if (cover && !(await core.api.isReviewableAsset(cover)) && !(await facts.sendCoverAgain())) {
      this.trouble.value = facts.coverError.peek()
      return null
    }
    if (core.form.peek() === 'book') return { importDraftId: await this.rest.prepare() }
    if (chapter.forgetLostHeader()) {
      this.trouble.value = say((text) => text.missingDraftImage('chapter_header'))
      return null
    }
    try {
      const headerAssetId = await chapter.images.uploadHeader()
      return { title: chapter.title.peek(), body: chapter.body.peek(), headerAssetId }
    } catch (thrown) {
      const fallback = say((text) => text.draftImageUploadFailed('chapter_header'))
      this.trouble.value = chapterImageUploadError(asFailure(thrown), { isHeader: true, fallback })
      return null
    }
  }

  private async send(
    pending: PendingPublish,
    { isNew, hasNewPictures = false }: { readonly isNew: boolean; readonly hasNewPictures?: boolean },
  ): Promise<AuthorPublishResult | null> {
    const { core } = this.flow
    const saved = await sendOnce(() => find(draftStore).saved(core.draft.id, core.draft.userId))
    if (saved.end !== 'done') {
      this.trouble.value = () => textNow(VarnelCreateCenterPageText).draftUnkept
      return null
    }
    // Another tab may have taken the draft, and knows nothing of a request that it hasn't read.
    if (!core.isCurrent() || !core.draft.isHere.peek()) return null
    let tries = 0
    const publish = () => {
      tries++
      return core.api.publish(pending.command, pending.key)
    }
    const sent = await sendAgain(publish, true)
    if (!core.isCurrent()) return null
    if (sent.end === 'unknown') {
      this.trouble.value = () => textNow(VarnelSendingText).unsure
      return null
    }
    if (sent.end === 'done') {
      const { isPublished, isHeld } = sent.answer
      if (isPublished || isHeld) return sent.answer
      throw new BackendApiError({ code: 'publish_result_unknown', message: '' })
    }
    const { failure } = sent
    const isTaken = failure instanceof BackendApiError && failure.code === 'asset_unavailable'
    if (!hasNewPictures && (isPictureGone(failure) || (isTaken && (await this.isNothingNew(pending))))) {
      const renewed = await this.withNewPictures(pending, failure)
      return renewed && this.send(renewed, { isNew: true, hasNewPictures: true })
    }
    if (isForGood(failure, isNew && tries === 1)) this.keep(null)
    throw failure
  }

  private async isNothingNew({ workIds: before }: PendingPublish): Promise<boolean> {
    return (await this.flow.core.api.workIds()).every((id) => before.includes(id))
  }

  /** The same work once more, with those pictures sent anew that the server names or doesn't have any more. */
  private async withNewPictures(refused: PendingPublish, failure: Failure): Promise<PendingPublish | null> {
    const { chapter, core } = this.flow
    const named = failure instanceof BackendApiError && failure.params.asset_id
    const isLost = async (id: string) => (named ? id === named : !(await core.api.isReviewableAsset(id)))
    this.keep(null)
    const body = await chapter.images.sendAgain(chapter.body.peek(), isLost, chapter.keepIllustration)
    if (body === null) {
      this.trouble.value = say((text) => text.missingDraftImage('chapter_body'))
      return null
    }
    chapter.body.value = body
    const firstChapter = await this.firstChapter()
    if (!firstChapter || !core.isCurrent()) return null
    const command = publishCommandOf(this.flow, firstChapter)
    const pending = { ...refused, key: newIdempotencyKey(), command, words: this.words }
    this.keep(pending)
    return pending
  }

  /** What the work is still to get is on the device before the draft goes. */
  private async finish(result: AuthorPublishResult): Promise<void> {
    const { core, facts } = this.flow
    // Its pictures may have been sent anew.
    const sent = this.pending.peek()!
    // The server has said yes: whatever else it says now, the work isn't called unpublished.
    const seen = await sendAgain(() => core.api.verifyResult(result).catch(notYet))
    if (seen.end !== 'done') {
      this.trouble.value = () => textNow(VarnelSendingText).unsure
      return
    }
    const rest: PendingBookAppend | null = core.form.peek() === 'book' ? await this.rest.owed(importedIn(sent)) : null
    // Another tab that has taken the draft over ends it there, with the same answer.
    if (!core.isCurrent() || !core.draft.isHere.peek()) return
    const summary = facts.summary.peek().trim()
    if (rest && !pendingBookAppends.of(result.workId)) pendingBookAppends.save(result.workId, rest)
    if (summary) pendingSummaries.save(result.workId, summary)
    await Promise.all([pendingBookAppends.saved(), pendingSummaries.saved()])
    core.end(result.workId)
    this.result.value = result
    await this.rest.append(result)
    if (summary) await this.sendSummary(result, summary)
  }

  private async sendSummary({ workId, isPublished }: AuthorPublishResult, summary: string): Promise<void> {
    const sent = await sendAgain(() => this.flow.core.api.syncSummary(workId, summary))
    if (sent.end === 'done' && sent.answer) pendingSummaries.remove(workId, (kept) => kept === summary)
    // Nobody can give one to a work that is looked at first: it gets its summary once it is out.
    else if (isPublished) this.trouble.value = say((text) => text.summaryPending)
  }

  private explain(failure: Failure): void {
    developerLog('PublishFlowController', 'The work was not published', failure)
    if (!this.flow.core.isCurrent()) return
    this.trouble.value = backendMessageOr(failure, '') || say((text) => text.releaseInvalid)
  }
}
