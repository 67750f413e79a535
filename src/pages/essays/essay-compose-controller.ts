import { computed, type Signal, signal } from '@preact/signals'
import type { ReaderEssay } from '../../api/essays/essay'
import { type ReaderEssayInput, readerEssayApi } from '../../api/essays/reader-essay-api'
import { bytesOf, pictureEndings, preparedPicture } from '../../common/authoring/pick-picture'
import { essayTopicKey, essayTopicNames, essayTopicTokens, mostEssayTopics } from '../../common/essays/essay-topic-text'
import { EssayDetailArgs } from '../../common/route-arguments/essay-routes'
import { Sending } from '../../common/sending/sending'
import { developerLog } from '../../core/developer-log'
import { imageTypeOf } from '../../core/image-type'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { asFailure, Failure } from '../../platform/failure'
import { pickFiles } from '../../platform/pick-file'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { type EssayPart, EssayPicture, essayBlocks, movedParts, openEssayText } from './essay-text'
import { EssayTopics } from './essay-topics'
import { LeftEssay } from './left-essay'

export const longestTitle = 40
export const longestText = 5000
export const mostPictures = 9

const lengthOf = (text: string) => ContentTextLimits.length(text.trim())

/** An essay in its author's hands: a new one, or one of their own that they change. */
export class EssayComposeController extends PageController {
  private readonly api = find(readerEssayApi)
  private readonly loads = this.latest()
  readonly title = signal('')
  readonly text = signal('')
  readonly pictures = signal<readonly EssayPicture[]>([])
  readonly topics: EssayTopics
  /** As it was opened; the words and topics of a new one are none. */
  private readonly opened = signal({ title: '', text: '', topics: [] as readonly string[] })
  private openedParts: readonly EssayPart[] = []
  private readonly parts = signal<readonly EssayPart[]>([])
  private readonly isLoaded: Signal<boolean>
  private readonly left: LeftEssay
  /** While the pictures are being sent: how many have arrived, of how many. */
  readonly uploads = signal<{ readonly done: number; readonly total: number } | null>(null)
  private readonly pictureTrouble = signal<VarnelInlineError | null>(null)
  private readonly hasNewPictures = signal(false)
  private readonly sending: Sending<ReaderEssayInput, ReaderEssay>

  constructor(readonly essayId?: string) {
    super()
    this.left = new LeftEssay(essayId)
    this.isLoaded = signal(essayId === undefined && !this.left.isThere())
    this.topics = new EssayTopics(this, this.text)
    this.sending = new Sending('EssayComposeController', {
      ...(essayId === undefined
        ? { send: this.api.create, find: this.findPublished }
        : { send: (essay: ReaderEssayInput) => this.api.update(essayId, essay) }),
      failed: () => textNow(VarnelEssaysPageText).publishFailed,
      explain: (failure) => {
        const { topicInvalid, notEditable } = textNow(VarnelEssaysPageText)
        const words = { essay_topic_invalid: topicInvalid, essay_not_editable: notEditable }
        return failure instanceof BackendApiError ? (words[failure.code as keyof typeof words] ?? null) : null
      },
      place: `essay.${essayId ?? 'new'}`,
    })
    this.watch(
      () => this.text.value,
      (text) => this.follow(text),
    )
    this.onClose(this.keepUnsent)
    // A phone may end the app while another one is in front, such as the one for choosing pictures.
    this.onClose(listenToLifecycle({ paused: this.keepUnsent }))
    if (!this.isLoaded.peek()) void this.load()
  }

  readonly isNew = computed(() => this.essayId === undefined)
  readonly isLoading = computed(() => !this.isLoaded.value && this.loads.failure.value === null)
  readonly hasFailed = computed(() => !this.isLoaded.value && this.loads.failure.value !== null)
  readonly isPublishing = computed(() => this.uploads.value !== null || this.sending.isBusy.value)
  readonly error = computed(() => this.pictureTrouble.value ?? this.sending.error.value)

  /** Of the words that go out: what stands around and between their parts is none of them. */
  readonly length = computed(() => {
    const [text, parts] = [this.text.value, this.parts.value]
    const isUnchanged = !this.isNew.value && text === this.opened.value.text
    const blocks = essayBlocks({ text, parts, pictures: [], isUnchanged })
    return blocks.reduce((sum, block) => sum + ('text' in block ? lengthOf(block.text) : 0), 0)
  })
  readonly isTitleTooLong = computed(() => lengthOf(this.title.value) > longestTitle)
  /** Why it can't go out yet, where that isn't plain to see. */
  readonly obstacle = computed((): 'textRequired' | 'textTooLong' | 'titleTooLong' | null => {
    if (this.length.value === 0) return this.pictures.value.length > 0 ? 'textRequired' : null
    if (this.length.value > longestText) return 'textTooLong'
    return this.isTitleTooLong.value ? 'titleTooLong' : null
  })
  readonly canPublish = computed(
    () => this.isLoaded.value && !this.isPublishing.value && this.length.value > 0 && this.obstacle.value === null,
  )

  load = (): Promise<void> =>
    this.loads.run(
      async () => ({
        essay: this.essayId === undefined ? null : await this.api.detail(this.essayId).ask(),
        left: await this.left.read(),
      }),
      ({ essay, left }) => {
        if (essay) this.open(essay)
        if (left) this.takeUp(left)
        this.isLoaded.value = true
      },
    )

  private open(essay: ReaderEssay): void {
    const { title, blocks, topics } = essay.pendingEdit ?? essay
    const { text, parts } = openEssayText(blocks)
    this.openedParts = this.parts.value = parts
    this.opened.value = { title: title ?? '', text, topics: topics.map(({ displayName }) => displayName) }
    this.title.value = title ?? ''
    this.text.value = text
    this.pictures.value = parts.flatMap((part) => ('picture' in part ? part.picture : []))
  }

  /** As its author had it when the page closed on them. */
  private takeUp({ title, text, ends, pictures }: NonNullable<Awaited<ReturnType<LeftEssay['read']>>>): void {
    const opened = this.pictures.peek()
    this.title.value = title
    this.text.value = text
    const parts = this.parts.peek()
    if (ends.length === parts.length) {
      this.parts.value = parts.map((part, index) => ('end' in part ? { ...part, end: ends[index]! } : part))
    }
    this.pictures.value = pictures.map(
      (picture) => opened.find(({ imageId }) => imageId !== null && imageId === picture.imageId) ?? picture,
    )
    this.hasNewPictures.value = true
  }

  private keepUnsent = (): void => {
    if (this.isDone || !this.isLoaded.peek()) return
    const ends = this.parts.peek().map((part) => ('end' in part ? part.end : 0))
    const written = { title: this.title.peek(), text: this.text.peek(), ends }
    if (this.hasChanges()) void this.left.keep(written, this.pictures.peek())
    else this.left.forget()
  }

  /** Published, or given up on purpose. */
  private end(): void {
    this.isDone = true
    this.left.forget()
  }
  private isDone = false

  addPictures = async (): Promise<void> => {
    const text = textNow(VarnelEssaysPageText)
    if (this.isPublishing.peek()) return
    try {
      const files = await pickFiles(pictureEndings)
      const pictures: (Blob | null)[] = []
      // One after the other: a phone may not hold several large ones at a time.
      for (const file of files) pictures.push(await preparedPicture(file))
      const usable = pictures.filter((picture) => picture !== null)
      if (this.isClosed || this.isPublishing.peek()) return
      const room = mostPictures - this.pictures.peek().length
      if (usable.length < pictures.length) VarnelToast.show(text.imageFormatUnsupported)
      else if (usable.length > room) VarnelToast.show(text.imageLimit)
      const added = usable.slice(0, room).map((picture) => new EssayPicture(picture, null))
      if (added.length === 0) return
      this.pictures.value = [...this.pictures.peek(), ...added]
      this.hasNewPictures.value = true
    } catch (thrown) {
      developerLog('EssayComposeController', 'Pictures could not be taken', asFailure(thrown))
      VarnelToast.show(text.imagePickFailed)
    }
  }

  removePicture = (picture: EssayPicture): void => {
    this.pictures.value = this.pictures.peek().filter((other) => other !== picture)
    this.hasNewPictures.value = true
  }

  publish = async (): Promise<void> => {
    if (!this.canPublish.peek() || !(await this.uploadPictures())) return
    const sent = await this.sending.run(this.written())
    if (sent?.end !== 'done') return
    this.end()
    if (!this.isClosed) this.finish(sent.answer)
  }

  override hasChanges(): boolean {
    const { title, text } = this.opened.peek()
    return this.title.peek() !== title || this.text.peek() !== text || this.hasNewPictures.peek()
  }

  /** What is being sent stays; what would be lost is asked about in words of its own. */
  override handleBack(): boolean {
    if (this.isPublishing.peek()) return true
    if (!this.hasChanges()) return false
    void this.confirmLeave()
    return true
  }

  private async confirmLeave(): Promise<void> {
    const text = textNow(VarnelEssaysPageText)
    const isSure = await VarnelSheet.confirm({
      title: text.discardTitle,
      message: text.discardMessage,
      confirmLabel: text.discardConfirm,
      cancelLabel: text.keepEditing,
      danger: true,
    })
    if (!isSure) return
    this.end()
    navigator.closePageOf(this)
  }

  /** The pictures stay between the words where they were. */
  private follow(text: string): void {
    const isAsOpened = text === this.opened.peek().text
    this.parts.value = isAsOpened ? this.openedParts : movedParts(this.parts.peek(), this.before, text)
    this.before = text
    this.sending.error.value = null
  }
  private before = ''

  /** False when one didn't arrive; those that did aren't sent again. */
  private async uploadPictures(): Promise<boolean> {
    const waiting = this.pictures.peek().filter(({ imageId }) => imageId === null)
    this.pictureTrouble.value = null
    try {
      for (const [done, picture] of waiting.entries()) {
        this.uploads.value = { done, total: waiting.length }
        const bytes = await bytesOf(picture.chosen!)
        picture.imageId = (await this.api.uploadImage(bytes, imageTypeOf(bytes) ?? '')).imageId
      }
      return true
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      developerLog('EssayComposeController', 'A picture was not sent', thrown)
      this.pictureTrouble.value = backendMessageOr(thrown, '') || (() => textNow(VarnelEssaysPageText).uploadFailed)
      return false
    } finally {
      this.uploads.value = null
    }
  }

  private written(): ReaderEssayInput {
    const [text, opened] = [this.text.peek(), this.opened.peek()]
    const isUnchanged = !this.isNew.peek() && text === opened.text
    return {
      title: this.title.peek().trim() || null,
      blocks: essayBlocks({ text, parts: this.parts.peek(), pictures: this.pictures.peek(), isUnchanged }),
      topics: isUnchanged ? opened.topics : this.topicNames(text),
    }
  }

  /** Those in the text, then those that the essay had without naming them. */
  private topicNames(text: string): readonly string[] {
    const opened = this.opened.peek()
    const wereWritten = new Set(essayTopicTokens(opened.text).map(({ name }) => essayTopicKey(name)))
    const kept = opened.topics.filter((name) => !wereWritten.has(essayTopicKey(name)))
    const names = new Map([...essayTopicNames(text), ...kept].map((name) => [essayTopicKey(name), name]))
    return [...names.values()].slice(0, mostEssayTopics)
  }

  /** Among the author's newest: one with the very same words. */
  private findPublished = async ({ title, blocks }: ReaderEssayInput): Promise<ReaderEssay | null> => {
    const words = blocks.flatMap((block) => ('text' in block ? [block.text] : [])).join('\n\n')
    const { items } = await this.api.userEssays(find(localStorageService).userId ?? '').ask()
    for (const { essayId } of items.filter((card) => card.title === title).slice(0, 3)) {
      const essay = await this.api.detail(essayId).ask()
      if (essay.plainText === words) return essay
    }
    return null
  }

  private finish({ essayId, status }: ReaderEssay): void {
    const text = textNow(VarnelEssaysPageText)
    const isPending = status === 'pending'
    if (isPending || !this.isNew.peek()) VarnelToast.show(isPending ? text.pendingToast : text.saved)
    if (this.isNew.peek() && !isPending && essayId !== '') {
      void navigator.replace('/essay-detail', new EssayDetailArgs(essayId))
    } else navigator.closePageOf(this, true)
  }
}
