import { computed, signal } from '@preact/signals'
import { authorImportApi } from '../../api/publishing/author-import-api'
import type { AuthorPublishResult } from '../../api/publishing/author-publish'
import { isPictureGone } from '../../api/publishing/author-publish-api'
import { chapterImageUploadError } from '../../common/authoring/chapter-image-upload-error'
import { draftStore } from '../../common/authoring/draft-store'
import { newIdempotencyKey } from '../../core/idempotency-key'
import { isJsonObject, jsonTrimmedOrNull } from '../../core/json'
import { trimmedTexts } from '../../core/model'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { sendAgain, sendOnce } from '../../net/sent'
import { asFailure, type Failure } from '../../platform/failure'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { VarnelCreatorWorkDetailPageText } from '../../text/groups/create-center/creator-work-detail-text'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { commandFromFlow } from './command-from-flow'
import type { PendingParts } from './pending-parts'
import { say } from './publish-core'
import type { PublishFlowController } from './publish-flow-controller'

/** On its way, or nobody knows whether it has arrived. */
interface SentCommand {
  readonly key: string
  /** Word for word: sent again with its key, it publishes nothing twice. */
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

/** The server has read the command and won't have it: the next one is another. */
const isForGood = (failure: Failure, isFirstTry: boolean): boolean =>
  isPictureGone(failure) ||
  (failure instanceof BackendApiError &&
    ((isFirstTry && failure.httpStatus === 400) || failure.code === 'rights_proof_not_ready'))

function sentCommandIn(json: unknown): SentCommand | null {
  if (!isJsonObject(json)) return null
  const [key, command, words] = ['key', 'command', 'words'].map((field) => jsonTrimmedOrNull(json, field))
  if (!key || !command || !words) return null
  // Earlier versions kept more of them.
  return { key, command, words: wordsOfCommand(words), workIds: trimmedTexts('workIds')(json) }
}

/**
 * Asks the server to make a work of the draft, once. The request is on the device before it leaves, and goes out again as it
 * was until the server has said yes or no; another one takes its place only when it is sure that no work has come of the first.
 */
export class PublishRequest {
  /** This tab remembers it even when another one, which had the draft before, has finished and removed it. */
  private readonly sent = signal<SentCommand | null>(null)

  constructor(
    private readonly flow: PublishFlowController,
    private readonly parts: PendingParts,
  ) {
    flow.core.keep({
      write: () => ({ pending: this.sent.value }),
      read: ({ pending }) => {
        this.sent.value = sentCommandIn(pending)
      },
    })
  }

  /** It has left, and nobody knows its answer. */
  readonly isOut = computed(() => this.sent.value !== null)

  /** The request that is out still says what the draft says: it only has to be sent again. */
  isUnchanged(): boolean {
    const sent = this.sent.peek()
    return sent?.words === this.words && !this.hasOtherFirst()
  }

  /** The chapter of an imported book with which the work appears. */
  get importedFirst(): string | null {
    const sent = this.sent.peek()
    return sent && jsonTrimmedOrNull(JSON.parse(sent.command).first_chapter, 'import_draft_id')
  }

  /** Null when there is no yes: what the author should know of it is in the core's `trouble`. */
  async send(): Promise<AuthorPublishResult | null> {
    const former = this.sent.peek()
    if (former && this.isUnchanged()) return this.deliver(former, { isNew: false })
    const command = await this.prepare(former)
    return command && this.deliver(command, { isNew: true })
  }

  private get words(): string {
    return wordsOfCommand(this.flow.core.words)
  }

  /** The chapter that was sent isn't the first any more. One that is no longer in the book has become a work. */
  private hasOtherFirst(): boolean {
    const { chapters, selected } = this.flow.book
    const first = this.importedFirst
    const isThere = chapters.peek().some(({ chapterDraftId }) => chapterDraftId === first)
    return isThere && selected.peek()[0]?.chapterDraftId !== first
  }

  private keep(command: SentCommand | null): void {
    this.sent.value = command
    this.flow.core.save()
  }

  /** Null when the author would rather not, or nobody can say what has become of the former one. */
  private async prepare(former: SentCommand | null): Promise<SentCommand | null> {
    const { core } = this.flow
    const workIds = await core.api.workIds()
    if (!core.isCurrent() || (former && !(await this.mayReplace(former, workIds)))) return null
    return this.renew(workIds)
  }

  private async renew(workIds: readonly string[]): Promise<SentCommand | null> {
    const firstChapter = await this.firstChapter()
    if (!firstChapter || !this.flow.core.isCurrent()) return null
    const command = commandFromFlow(this.flow, firstChapter)
    const sent = { key: newIdempotencyKey(), command, words: this.words, workIds }
    this.keep(sent)
    return sent
  }

  private async mayReplace({ workIds: before }: SentCommand, workIds: readonly string[]): Promise<boolean> {
    const { core, book } = this.flow
    const session = core.form.peek() === 'book' ? book.session.peek() : null
    const isBound = session && (await find(authorImportApi).session(session.sessionId).ask()).targetWorkId !== null
    if (isBound || workIds.some((id) => !before.includes(id))) {
      core.trouble.value = say((text) => (isBound ? text.pendingPublishUnverified : text.pendingPublishNewWork))
      return false
    }
    const text = textNow(VarnelPublishFlowPageText)
    const agreed = await VarnelSheet.confirm({
      title: text.republishEditedTitle,
      message: text.republishEditedMessage,
      confirmLabel: text.republishEditedConfirm,
      cancelLabel: textNow(VarnelCreatorWorkDetailPageText).cancel,
    })
    return agreed === true && core.isCurrent()
  }

  /** Null when one of its pictures can't be had. */
  private async firstChapter() {
    const { core, chapter, facts } = this.flow
    await Promise.all([chapter.restored, facts.restored])
    const cover = facts.coverAssetId.peek()
    if (cover && !(await core.api.isReviewableAsset(cover)) && !(await facts.sendCoverAgain())) {
      core.trouble.value = facts.coverError.peek()
      return null
    }
    if (core.form.peek() === 'book') return { importDraftId: await this.parts.confirmBook() }
    if (chapter.forgetLostHeader()) {
      core.trouble.value = say((text) => text.missingDraftImage('chapter_header'))
      return null
    }
    try {
      const headerAssetId = await chapter.images.uploadHeader()
      return { title: chapter.title.peek(), body: chapter.body.peek(), headerAssetId }
    } catch (thrown) {
      const fallback = say((text) => text.draftImageUploadFailed('chapter_header'))
      core.trouble.value = chapterImageUploadError(asFailure(thrown), { isHeader: true, fallback })
      return null
    }
  }

  private async deliver(
    command: SentCommand,
    { isNew, hasNewPictures = false }: { readonly isNew: boolean; readonly hasNewPictures?: boolean },
  ): Promise<AuthorPublishResult | null> {
    const { core } = this.flow
    const saved = await sendOnce(() => find(draftStore).saved(core.draft.id, core.draft.userId))
    if (saved.end !== 'done') {
      core.trouble.value = () => textNow(VarnelCreateCenterPageText).draftUnkept
      return null
    }
    // Another tab may have taken the draft, and knows nothing of a request that it hasn't read.
    if (!core.isCurrent() || !core.draft.isHere.peek()) return null
    let tries = 0
    const publish = () => {
      tries++
      return core.api.publish(command.command, command.key)
    }
    const sent = await sendAgain(publish, true)
    if (!core.isCurrent()) return null
    if (sent.end === 'unknown') {
      core.trouble.value = () => textNow(VarnelSendingText).unsure
      return null
    }
    if (sent.end === 'done') {
      const { isPublished, isHeld } = sent.answer
      if (isPublished || isHeld) return sent.answer
      throw new BackendApiError({ code: 'publish_result_unknown', message: '' })
    }
    const { failure } = sent
    const isTaken = failure instanceof BackendApiError && failure.code === 'asset_unavailable'
    if (!hasNewPictures && (isPictureGone(failure) || (isTaken && (await this.isNothingNew(command))))) {
      const renewed = await this.withNewPictures(command, failure)
      return renewed && this.deliver(renewed, { isNew: true, hasNewPictures: true })
    }
    if (isForGood(failure, isNew && tries === 1)) this.keep(null)
    throw failure
  }

  private async isNothingNew({ workIds: before }: SentCommand): Promise<boolean> {
    return (await this.flow.core.api.workIds()).every((id) => before.includes(id))
  }

  /** The same work once more, with those pictures sent anew that the server names or doesn't have any more. */
  private async withNewPictures({ workIds }: SentCommand, failure: Failure): Promise<SentCommand | null> {
    const { chapter, core } = this.flow
    const named = failure instanceof BackendApiError && failure.params.asset_id
    const isLost = async (id: string) => (named ? id === named : !(await core.api.isReviewableAsset(id)))
    this.keep(null)
    const body = await chapter.images.sendAgain(chapter.body.peek(), isLost, chapter.keepIllustration)
    if (body === null) {
      core.trouble.value = say((text) => text.missingDraftImage('chapter_body'))
      return null
    }
    chapter.body.value = body
    return this.renew(workIds)
  }
}
