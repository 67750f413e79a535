import { batch, computed, type ReadonlySignal, signal } from '@preact/signals'
import { authorRevisionApi } from '../../../api/publishing/author-revision-api'
import {
  chapterAppends,
  digestOfChapter,
  dropAppended,
  serialDraftId,
  withoutSent,
} from '../../../common/authoring/chapter-appends'
import { mostHanInChapter } from '../../../common/authoring/chapter-body-field'
import { chapterImageUploadError } from '../../../common/authoring/chapter-image-upload-error'
import { ChapterImages } from '../../../common/authoring/chapter-images'
import { type DraftChapter, emptyChapter, hasContent, newDraft } from '../../../common/authoring/draft'
import { OpenDraft } from '../../../common/authoring/open-draft'
import { bytesOf, type ChosenPicture, pickPicture } from '../../../common/authoring/pick-picture'
import { ChapterIllustrations } from '../../../core/chapter-illustrations'
import { onChange } from '../../../core/on-change'
import { sameAccount } from '../../../core/present-account'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { BackendApiError } from '../../../net/backend-api-error'
import type { Sent } from '../../../net/sent'
import { asFailure, Failure } from '../../../platform/failure'
import { ContentTextLimits } from '../../../text/content-text-limits'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { VarnelPublishFlowPageText } from '../../../text/groups/publish-flow/publish-flow-text'
import { VarnelReaderChapterHeadingText } from '../../../text/groups/reader/chapter-heading-text'
import type { VarnelInlineError } from '../../../text/inline-error'
import { textNow } from '../../../text/use-text'
import { closeForOthers } from './close-for-others'
import type { WorkCore } from './work-core'
import { longestTitle } from './work-facts'
import { changeSerialization } from './work-standing'

const none: readonly string[] = []

/** The names by which the device keeps them. */
const picturesOf = ({ headerImage, body }: DraftChapter): readonly string[] => [
  ...(headerImage === null ? [] : [headerImage]),
  ...ChapterIllustrations.digestsIn(body).map((digest) => `body-${digest}`),
]

/** The next chapters of a work, in the author's hands until the server has them. */
export class ChapterComposer extends PageController {
  readonly draft: OpenDraft
  readonly chapters = signal<readonly DraftChapter[]>([emptyChapter])
  private readonly activeIndex = signal(0)
  /** The place of the chapter that is written now. */
  readonly active: ReadonlySignal<number> = this.activeIndex
  readonly title = signal('')
  readonly body = signal('')
  readonly images: ChapterImages
  readonly isSending = signal(false)
  readonly error = signal<VarnelInlineError | null>(null)
  private readonly appends = find(chapterAppends)
  private readonly isSameAccount = sameAccount()

  constructor(private readonly core: WorkCore) {
    super()
    this.draft = new OpenDraft(serialDraftId(core.workId))
    this.onClose(() => {
      this.draft.close()
      if (this.draft.isHere.peek()) void this.draft.pictures.keepOnly(this.chapters.peek().flatMap(picturesOf))
    })
    this.images = new ChapterImages(core.api)
    void this.read()
    this.watch(() => this.title.value, this.keep)
    this.watch(() => this.body.value, this.keep)
    closeForOthers(this)
    this.onClose(
      onChange(
        () => this.underWay.value,
        (_, sent) => this.letGo(sent),
      ),
    )
  }

  private readonly underWay = computed(() => this.appends.openFor(this.core.workId)?.digests ?? none)
  /** Chapters were sent earlier, and nobody knows yet whether they have arrived. Others can be written meanwhile. */
  readonly isChecking = computed(() => !this.isSending.value && this.underWay.value.length > 0)
  readonly canWrite = computed(() => {
    if (!this.draft.isHere.value || this.isSending.value) return false
    const chapter = this.chapters.value[this.activeIndex.value]
    return !this.isChecking.value || !chapter || !this.underWay.value.includes(digestOfChapter(chapter))
  })
  readonly longestBody = computed(() => ContentTextLimits.chapter(this.core.work.value?.sourceLocale ?? null))

  readonly hasWords = computed(() => this.chapters.value.some(hasContent))

  /** As readers will count it. */
  numberOf = (index: number): number => {
    const last = this.core.chapters.value.at(-1)?.chapterNo ?? 0
    return Math.max(this.core.work.value?.chapterCount ?? 0, last) + index + 1
  }

  readonly canAppend = computed(() => {
    const work = this.core.work.value
    const isOpen = work !== null && (!work.isPublished || work.canContinueSerial)
    return isOpen && this.core.allows('append_chapter')
  })

  /** What goes out with the next press, in the order in which it is read. */
  readonly outgoing = computed((): readonly DraftChapter[] => this.chapters.value.filter(hasContent))

  readonly canSend = computed(() => {
    const isFit = ({ title, body }: DraftChapter) =>
      ContentTextLimits.fits(title, longestTitle) &&
      ContentTextLimits.fits(body, this.longestBody.value, { maxHan: mostHanInChapter })
    const chapters = this.outgoing.value
    const isFree = !this.images.isUploading.value && !this.core.isBusy.value && !this.isChecking.value
    const isReady = this.canAppend.value && this.canWrite.value && isFree
    return isReady && chapters.some(({ body }) => body.trim() !== '') && chapters.every(isFit)
  })

  /** From the device. */
  read = (): Promise<void> => {
    const draft = this.draft.read()
    const chapters = draft?.chapters.filter(hasContent) ?? []
    this.chapters.value = chapters.length > 0 ? chapters : [emptyChapter]
    return this.show(Math.min(draft?.activeChapterIndex ?? 0, this.chapters.peek().length - 1))
  }

  /** From another tab, which may be sending some of it at this moment. */
  takeOver = (): void => {
    this.appends.resume()
    void this.read()
    void this.core.reload()
  }

  choose = (index: number): void => {
    if (index === this.activeIndex.peek() || !this.chapters.peek()[index]) return
    void this.show(index)
    this.save()
  }

  add = (): void => {
    const empty = this.chapters.peek().findIndex((chapter) => !hasContent(chapter))
    if (empty < 0) this.chapters.value = [...this.chapters.peek(), emptyChapter]
    void this.show(empty < 0 ? this.chapters.peek().length - 1 : empty)
  }

  pickHeader = async (): Promise<void> => {
    const index = this.activeIndex.peek()
    const picture = this.canWrite.peek() ? await pickPicture() : null
    if (!picture) return
    const headerImage = await this.draft.pictures.keepHeader(await bytesOf(picture))
    if (index !== this.activeIndex.peek() || !this.canWrite.peek()) return
    this.images.chooseHeader(picture)
    this.change({ headerImage })
  }

  removeHeader = (): void => {
    this.images.removeHeader()
    this.change({ headerImage: null })
  }

  keepIllustration = async (digest: string, picture: ChosenPicture): Promise<void> => {
    await this.draft.pictures.keepIllustration(digest, await bytesOf(picture))
  }

  /** True when the chapters have arrived; else `error` says what is wrong, or they are on their way. */
  send = async (): Promise<boolean> => {
    const chapters = this.outgoing.peek()
    if (!this.canSend.peek()) return false
    this.error.value = null
    const wordless = chapters.find(({ body }) => body.trim() === '')
    if (wordless) {
      this.choose(this.chapters.peek().indexOf(wordless))
      this.error.value = () => textNow(VarnelPublishFlowPageText).bodyRequired
      return false
    }
    this.isSending.value = this.core.isBusy.value = true
    try {
      this.save()
      this.draft.save()
      while (this.outgoing.peek().length > 0) {
        if (!(await this.append(await this.next()))) return false
      }
      return true
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      this.explain(thrown)
      return false
    } finally {
      this.isSending.value = this.core.isBusy.value = false
    }
  }

  /** Takes up a story that had ended; null where nothing was sent. */
  resume = async (): Promise<Sent<unknown> | null> => {
    if (this.isSending.peek()) return null
    this.isSending.value = true
    const sent = await changeSerialization(this.core, 'serializing')
    this.isSending.value = false
    return sent
  }

  /** Nobody leaves a chapter that is being sent. */
  override handleBack(): boolean {
    return this.isSending.peek()
  }

  /** Chapters with pictures go one by one, others together. */
  private async next(): Promise<readonly DraftChapter[]> {
    const written = this.outgoing.peek()
    if (!this.images.hasNewHeader.peek() && written.every((chapter) => picturesOf(chapter).length === 0)) return written
    const first = this.chapters.peek().indexOf(written[0]!)
    if (first !== this.activeIndex.peek()) await this.show(first)
    return [this.chapters.peek()[first]!]
  }

  private async append(chapters: readonly DraftChapter[]): Promise<boolean> {
    const { workId } = this.core
    const request = { workId, digests: chapters.map(digestOfChapter), sent: await this.prepare(chapters) }
    const sent = await this.appends.run(workId, request)
    if (sent?.end === 'refused') throw sent.failure
    // The page says that we are checking.
    if (sent?.end !== 'done') return false
    dropAppended(request, this.draft.userId)
    await this.read()
    await this.core.reload()
    return true
  }

  private async prepare(chapters: readonly DraftChapter[]) {
    const [first] = chapters
    if (chapters.length === 1) {
      const headerAssetId = await this.images.uploadHeader()
      return { title: first!.title.trim(), body: first!.body, headerAssetId }
    }
    const { ordinal } = textNow(VarnelReaderChapterHeadingText)
    const titled = chapters.map(({ title, body }, index) => ({
      title: title.trim() || ordinal({ chapter: this.numberOf(index) }),
      body,
    }))
    const isWanted = () => !this.isClosed && this.isSameAccount()
    return find(authorRevisionApi).prepareChapters(this.core.workId, titled, isWanted)
  }

  private explain(failure: Failure): void {
    const code = failure instanceof BackendApiError ? failure.code : ''
    if (code === 'asset_not_found' || code === 'asset_unavailable') this.images.forgetUploadedHeader()
    const fallback = () => textNow(VarnelCreatorWorkDetailPageText).addChapterFailed
    this.error.value = chapterImageUploadError(asFailure(failure), { isHeader: true, fallback })
  }

  /** Chapters that have arrived have left the device's draft by now. The author may have written on beside them. */
  private letGo(sent: readonly string[]): void {
    const kept = this.draft.read()?.chapters.map(digestOfChapter) ?? []
    const arrived = sent.filter((digest) => !kept.includes(digest))
    if (arrived.length === 0) return
    const active = this.chapters.peek()[this.activeIndex.peek()]!
    const others = withoutSent(this.chapters.peek(), arrived)
    const chapters = others.length > 0 ? others : [emptyChapter]
    const place = chapters.indexOf(active)
    batch(() => {
      this.chapters.value = chapters
      this.activeIndex.value = Math.max(0, place)
    })
    if (place < 0) void this.show(0)
    this.save()
  }

  /** Ends when its pictures are there. */
  private show(index: number): Promise<void> {
    const chapter = this.chapters.peek()[index]!
    this.images.begin()
    batch(() => {
      this.activeIndex.value = index
      this.title.value = chapter.title
      this.body.value = chapter.body
    })
    return this.showPictures(chapter)
  }

  /** Those that the device has kept; a header that is gone leaves its chapter. */
  private async showPictures({ headerImage, body }: DraftChapter): Promise<void> {
    const [index, { pictures }] = [this.activeIndex.peek(), this.draft]
    const isShown = () => !this.isClosed && index === this.activeIndex.peek()
    if (headerImage !== null) {
      const picture = await pictures.read(headerImage)
      if (!isShown() || this.chapters.peek()[index]?.headerImage !== headerImage) return
      if (picture) this.images.chooseHeader(picture)
      else this.change({ headerImage: null })
    }
    for (const digest of ChapterIllustrations.digestsIn(body)) {
      const picture = await pictures.read(`body-${digest}`)
      if (!isShown()) return
      if (picture) this.images.know(digest, picture)
    }
  }

  private keep = (): void => {
    const [title, body] = [this.title.peek(), this.body.peek()]
    const chapter = this.chapters.peek()[this.activeIndex.peek()]!
    if (chapter.title !== title || chapter.body !== body) this.change({ title, body })
  }

  private change(changes: Partial<DraftChapter>): void {
    const index = this.activeIndex.peek()
    this.chapters.value = this.chapters.peek().with(index, { ...this.chapters.peek()[index]!, ...changes })
    this.error.value = null
    this.save()
  }

  private save(): void {
    this.draft.changed(() => {
      const chapters = this.chapters.peek()
      const written = chapters.filter(hasContent)
      if (written.length === 0) return null
      const before = chapters.slice(0, this.activeIndex.peek()).filter(hasContent).length
      const draft = newDraft({
        id: this.draft.id,
        workId: this.core.workId,
        title: this.core.work.peek()?.title ?? '',
        chapters: written,
        activeChapterIndex: Math.min(before, written.length - 1),
      })
      return { draft, release: {} }
    })
  }
}
