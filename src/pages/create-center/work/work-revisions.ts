import { batch, computed, signal } from '@preact/signals'
import { type AuthorRevision, authorRevisionApi } from '../../../api/publishing/author-revision-api'
import type { AuthorChapter } from '../../../api/publishing/author-work'
import { chapterImageUploadError } from '../../../common/authoring/chapter-image-upload-error'
import { ChapterImages } from '../../../common/authoring/chapter-images'
import { accountValue } from '../../../common/sending/account-value'
import { confirmLoss } from '../../../common/sending/confirm-loss'
import { onChange } from '../../../core/on-change'
import { find } from '../../../core/registry'
import { BackendApiError } from '../../../net/backend-api-error'
import { type Sent, sendAgain, sendOnce } from '../../../net/sent'
import { Failure } from '../../../platform/failure'
import { ContentTextLimits } from '../../../text/content-text-limits'
import { VarnelErrorText } from '../../../text/groups/app/error-text'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { VarnelPublishFlowPageText } from '../../../text/groups/publish-flow/publish-flow-text'
import type { VarnelInlineError } from '../../../text/inline-error'
import { textNow } from '../../../text/use-text'
import { type WorkCore, wordsOf } from './work-core'
import { longestTitle } from './work-facts'

const activeReviews: readonly unknown[] = ['pending', 'approved', 'approved_mock']
/** After these the wording itself is as it was. */
const pictureTroubles = ['asset_not_found', 'asset_unavailable']

interface Words {
  readonly title: string
  readonly body: string
}

/** Null where the words are those of the wording. */
function changesOf({ title, body }: Words, saved: Words): Partial<Words> | null {
  const changes = { ...(title.trim() !== saved.title.trim() && { title }), ...(body !== saved.body && { body }) }
  return Object.keys(changes).length > 0 ? changes : null
}

/** Only what was typed: the rest may change on another device. */
interface Unsaved extends Partial<Words> {
  readonly revisionNo: number | null
}

const unsavedWords = ({ revisionId }: AuthorRevision) => accountValue<Unsaved>(`revision.${revisionId}`)

interface Command {
  readonly write: () => Promise<AuthorRevision>
  /** Looked for where no answer came. */
  readonly hasHappened: (revision: AuthorRevision) => boolean
}

/** Changes to one chapter that is out already, wording by wording. */
export class WorkRevisions {
  private readonly api = find(authorRevisionApi)
  private readonly chapterId = signal<string | null>(null)
  readonly revisions = signal<readonly AuthorRevision[]>([])
  readonly selected = signal<AuthorRevision | null>(null)
  readonly title = signal('')
  readonly body = signal('')
  readonly images: ChapterImages
  readonly isBusy = signal(false)
  readonly error = signal<VarnelInlineError | null>(null)
  /** What shows may be outdated: nothing is written before it could be read again. */
  private readonly isStale = signal(false)

  constructor(private readonly core: WorkCore) {
    this.images = new ChapterImages(core.api)
    core.life.onClose(onChange(() => this.typed.value, this.keep))
  }

  /** Null where none is open, or it is gone. */
  readonly chapter = computed(
    () => this.core.chapters.value.find(({ chapterId }) => chapterId === this.chapterId.value) ?? null,
  )

  private allows = (action: string) => this.chapter.value?.allowedActions.includes(action) ?? false
  private readonly isInReview = computed(() => activeReviews.includes(this.chapter.value?.reviewStatus))
  private readonly isNewest = computed(
    () => !this.isStale.value && this.selected.value?.revisionId === this.chapter.value?.revisionId,
  )

  readonly canCreate = computed(() => !this.isInReview.value && !this.isStale.value && this.allows('create_revision'))
  readonly canEdit = computed(() => {
    const isDraft = this.selected.value?.status === 'draft'
    return isDraft && this.isNewest.value && !this.isInReview.value && this.allows('update_revision')
  })
  readonly canSubmit = computed(() => this.canEdit.value && this.allows('submit_revision'))
  readonly canWithdraw = computed(
    () => this.selected.value !== null && this.isNewest.value && this.allows('withdraw_revision'),
  )

  private readonly typed = computed((): Words => ({ title: this.title.value, body: this.body.value }))
  /** Unlike the words, it lives only here until it is saved. */
  readonly hasNewPicture = computed(() => this.images.hasNewHeader.value || this.images.removesHeader.value)
  readonly isChanged = computed(() => {
    const selected = this.selected.value
    if (!selected || !this.canEdit.value) return false
    return this.hasNewPicture.value || changesOf(this.typed.value, selected) !== null
  })

  open = async ({ chapterId }: AuthorChapter): Promise<void> => {
    if (this.isBusy.peek() || !(await this.mayLeave())) return
    batch(() => {
      this.chapterId.value = chapterId
      this.revisions.value = []
      this.selected.value = null
    })
    this.images.begin()
    await this.reload()
  }

  reload = async (): Promise<void> => {
    if (this.isBusy.peek()) return
    this.isBusy.value = true
    this.error.value = null
    const isRead = await this.read()
    if (!isRead) this.error.value = () => textNow(VarnelErrorText).connectionFailed
    this.isBusy.value = false
  }

  select = async ({ revisionId }: AuthorRevision): Promise<void> => {
    if (!(await this.mayLeave())) return
    const { place } = this
    const write = () => this.api.get(place, revisionId).ask()
    await this.run({ write, hasHappened: () => false }, sendOnce)
  }

  /** Begins with the words of the newest, and what was typed into one that another device has ended since. */
  create = async (): Promise<void> => {
    const base = this.revisions
      .peek()
      .reduce<AuthorRevision | null>(
        (newest, it) => ((it.revisionNo ?? -1) >= (newest?.revisionNo ?? -1) ? it : newest),
        null,
      )
    if (!base || !this.canCreate.peek() || !(await this.mayLeave())) return
    const { place, unsaved } = this
    await this.run({
      write: async () => {
        const { title, body, revisionNo } = await this.api.get(place, base.revisionId).ask()
        return this.api.create(place, { title, body }, revisionNo ?? 0)
      },
      hasHappened: ({ revisionId }) => revisionId !== base.revisionId,
    })
    const now = this.selected.peek()
    if (unsaved && now) this.showWords(now, unsaved)
  }

  save = async (): Promise<void> => {
    const selected = this.selected.peek()
    const [title, body] = [this.title.peek().trim(), this.body.peek()]
    const isReady = this.canEdit.peek() && !this.isBusy.peek() && !this.images.isUploading.peek()
    if (!selected || !isReady) return
    if (body.trim() === '') {
      this.error.value = () => textNow(VarnelPublishFlowPageText).bodyRequired
      return
    }
    const maxHan = selected.maxHanLength ?? undefined
    const isFit =
      ContentTextLimits.fits(title, longestTitle) && ContentTextLimits.fits(body, selected.maxBodyLength, { maxHan })
    if (!isFit) {
      this.error.value = () => textNow(VarnelErrorText).contentTooLong
      return
    }
    const header = await this.uploadHeader()
    if (!header) return
    const removesHeader = this.images.removesHeader.peek()
    const changes = { title, body, headerAssetId: header.assetId, removesHeader }
    await this.run({
      write: () => this.api.updateRevision(this.place, selected.revisionId, selected.revisionNo ?? 0, changes),
      hasHappened: (now) => now.title === title && now.body === body && now.revisionNo !== selected.revisionNo,
    })
  }

  submit = async (): Promise<void> => {
    const selected = this.selected.peek()
    if (!selected || !this.canSubmit.peek()) return
    if (this.isChanged.peek()) {
      this.error.value = () => textNow(VarnelCreatorWorkDetailPageText).revisionSaveFirst
      return
    }
    await this.run({
      write: () => this.api.submit(this.place, selected.revisionId),
      hasHappened: ({ status }) => status !== 'draft',
    })
  }

  withdraw = async (): Promise<void> => {
    const selected = this.selected.peek()
    if (!selected || !this.canWithdraw.peek() || (this.isChanged.peek() && !(await confirmLoss()))) return
    await this.run({
      write: () => this.api.withdraw(this.place, selected.revisionId),
      hasHappened: ({ status }) => status === 'withdrawn',
    })
  }

  private get place() {
    return { workId: this.core.workId, chapterId: this.chapterId.peek() ?? '' }
  }

  private get unsaved(): Unsaved | null {
    const selected = this.selected.peek()
    const changes = selected && changesOf(this.typed.peek(), selected)
    return changes && { ...changes, revisionNo: selected.revisionNo }
  }

  private mayLeave = async (): Promise<boolean> => !this.hasNewPicture.peek() || confirmLoss()

  /** What is typed reaches the device at once, and waits there for as long as the wording can be changed. */
  private keep = (): void => {
    const selected = this.selected.peek()
    if (selected?.status === 'draft') unsavedWords(selected).write(this.unsaved)
  }

  private async run({ write, hasHappened }: Command, send = sendAgain): Promise<void> {
    if (this.isBusy.peek()) return
    const { unsaved } = this
    const wasChanged = this.isChanged.peek()
    this.isBusy.value = true
    this.error.value = null
    const sent = await send(write)
    if (sent.end === 'done') this.take(sent.answer)
    const isRead = await this.read()
    if (sent.end !== 'done') {
      const now = isRead ? await this.present() : null
      if (now && hasHappened(now)) this.take(now)
      else {
        this.explain(sent)
        // What was typed stays, also where another device has begun another wording.
        if (now && wasChanged) this.showWords(now, unsaved)
        else if (now) this.take(now)
      }
    }
    this.isBusy.value = false
  }

  /** The list, and what may be done with the chapter now. */
  private async read(): Promise<boolean> {
    const listed = await sendOnce(this.api.list(this.place).ask)
    const isRead = (await this.core.reload()) && listed.end === 'done'
    if (listed.end === 'done') this.revisions.value = listed.answer
    this.isStale.value = !isRead
    return isRead
  }

  /** The wording that the chapter has come to, when that is ours or a new one. */
  private async present(): Promise<AuthorRevision | null> {
    const revisionId = this.chapter.peek()?.revisionId
    if (!revisionId) return null
    const read = await sendOnce(this.api.get(this.place, revisionId).ask)
    return read.end === 'done' ? read.answer : null
  }

  private take(revision: AuthorRevision): void {
    const isSame = revision.revisionId === this.selected.peek()?.revisionId
    if (isSame) this.images.savedAs(revision.headerAssetId)
    else this.images.begin({ headerAssetId: revision.headerAssetId })
    this.showWords(revision)
    void this.showHeader()
  }

  /** With what the author has typed and not saved. */
  private showWords(
    revision: AuthorRevision,
    unsaved = revision.status === 'draft' ? unsavedWords(revision).read() : null,
  ): void {
    const words = { ...revision, ...unsaved }
    batch(() => {
      this.selected.value = revision
      this.title.value = words.title
      this.body.value = words.body
    })
    this.keep()
    if (unsaved && unsaved.revisionNo !== revision.revisionNo && changesOf(words, revision)) {
      this.error.value = () => textNow(VarnelCreatorWorkDetailPageText).versionConflict
    }
  }

  private async showHeader(): Promise<void> {
    const { savedHeaderId, headerPicture } = this.images
    if (savedHeaderId === null || headerPicture.peek() !== null) return
    const asset = await sendOnce(this.core.api.workAsset(savedHeaderId).ask)
    if (asset.end !== 'done' || !asset.answer.publicUrl) return
    if (this.images.savedHeaderId === savedHeaderId) this.images.showSavedAt(asset.answer.publicUrl)
  }

  /** Null when it couldn't be sent, which the author is told. */
  private async uploadHeader(): Promise<{ readonly assetId: string | null } | null> {
    this.isBusy.value = true
    this.error.value = null
    try {
      return { assetId: await this.images.uploadHeader() }
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      const fallback = () => textNow(VarnelPublishFlowPageText).headerUploadFailed
      this.error.value = chapterImageUploadError(thrown, { isHeader: true, fallback })
      return null
    } finally {
      this.isBusy.value = false
    }
  }

  private explain(sent: Exclude<Sent<unknown>, { readonly end: 'done' }>): void {
    const code = sent.failure instanceof BackendApiError ? sent.failure.code : ''
    if (pictureTroubles.includes(code)) this.images.forgetUploadedHeader()
    this.error.value = () =>
      code === 'chapter_revision_conflict'
        ? textNow(VarnelCreatorWorkDetailPageText).versionConflict
        : wordsOf(sent, textNow(VarnelCreatorWorkDetailPageText).saveFailed)
  }
}
