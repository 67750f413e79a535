import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { longestWorkSummary, longestWorkTitle } from '../../api/publishing/author-publish'
import { publishSteps } from '../../common/authoring/draft'
import { CreatorWorkArgs } from '../../common/route-arguments/create-center-routes'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { splitChapterTitle } from '../../text/chapter-title'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { FirstChapter } from './first-chapter'
import { ImportedBook } from './imported-book'
import { PublishCore, say, type WorkForm } from './publish-core'
import { Publishing } from './publishing'
import { WorkFacts } from './work-facts'
import { WorkPrice } from './work-price'
import { WorkRights } from './work-rights'
import { WorkSorting } from './work-sorting'

/** From the first line, or a whole book file, to a published work, in four steps. */
export class PublishFlowController extends PageController {
  readonly core: PublishCore
  readonly sorting: WorkSorting
  readonly chapter: FirstChapter
  readonly book: ImportedBook
  readonly facts: WorkFacts
  readonly rights: WorkRights
  readonly price: WorkPrice
  readonly publishing: Publishing
  private readonly stepSignal = signal(0)

  constructor(draftId: string | undefined) {
    super()
    this.core = new PublishCore(this, draftId)
    this.core.keep({
      write: () => ({}),
      draft: () => ({ stepIndex: this.stepSignal.value, title: this.draftTitle.value }),
      read: (_, draft) => {
        const isBegun = this.core.form.peek() === 'book' || !!draft?.body.trim()
        this.stepSignal.value = isBegun ? (draft?.stepIndex ?? 0) : 0
      },
    })
    this.sorting = new WorkSorting(this.core)
    this.chapter = new FirstChapter(this.core)
    this.facts = new WorkFacts(this.core)
    this.rights = new WorkRights(this.core, this.sorting, this.facts)
    this.price = new WorkPrice(this.core, this.sorting, this.rights)
    this.book = new ImportedBook(this.core, this.takeFromBook, () => this.canImportBook.peek())
    this.publishing = new Publishing(this)
    this.core.begin()
    this.onClose(this.tidyPictures)
  }

  get step(): ReadonlySignal<number> {
    return this.stepSignal
  }

  readonly canImportBook = computed(
    () => this.core.api.contractProposalsEnabled || this.sorting.catalog.value?.wholeBookImportEnabled === true,
  )

  /** By which its author finds the draft. */
  private readonly draftTitle = computed(() => {
    const { session, fileName } = this.book
    const isBook = this.core.form.value === 'book'
    const others = isBook ? [session.value?.suggestedTitle, fileName.value] : [this.chapter.title.value]
    return [this.facts.title.value, ...others].map((title) => title?.trim()).find(Boolean) ?? ''
  })

  readonly longestBody = computed(() =>
    ContentTextLimits.chapter(VarnelSupportedLanguage.code(this.facts.language.value)),
  )

  readonly isUploading = computed(
    () =>
      this.chapter.images.isUploading.value ||
      this.facts.isUploadingCover.value ||
      this.rights.isUploadingProof.value ||
      this.book.isLoading.value,
  )

  /** What the chapter, or the book, still lacks. */
  private readonly contentProblem = computed((): VarnelInlineError | null => {
    if (this.core.form.value === 'book') return this.book.problem.value
    if (this.chapter.title.value.trim() === '') return say((text) => text.titleRequired)
    return this.chapter.body.value.trim() === '' ? say((text) => text.bodyRequired) : null
  })

  /** What keeps the work from being published, the first thing first. */
  readonly problem = computed((): VarnelInlineError | null => {
    const { title, summary } = this.facts
    const fits =
      ContentTextLimits.fits(title.value, longestWorkTitle) &&
      ContentTextLimits.fits(summary.value, longestWorkSummary) &&
      (this.core.form.value === 'book' || this.chapter.fits(this.longestBody.value))
    if (!fits) return () => textNow(VarnelErrorText).contentTooLong
    if (title.value.trim() === '') return say((text) => text.workTitleRequired)
    return (
      this.contentProblem.value ?? this.sorting.problem.value ?? this.rights.problem.value ?? this.price.problem.value
    )
  })

  protected override onReady(): void {
    void this.loadCatalog()
  }

  loadCatalog = async (): Promise<void> => {
    await this.sorting.load()
    // A request under way stays as it was.
    if (!this.publishing.request.isOut.peek()) this.sorting.dropUnknown()
    await this.resumeBook()
    if (this.stepSignal.peek() > 1) void this.rights.lookForDuplicates()
  }

  /** From the device, since another tab has written it, or has published it. */
  read = (): void => {
    if (this.isClosed) return
    const workId = this.core.workOfOtherTab
    if (workId) return void navigator.replace('/create-center/creator-work-detail', new CreatorWorkArgs(workId))
    this.core.read()
    void this.resumeBook()
  }

  private async resumeBook(): Promise<void> {
    await this.book.resume()
    if (this.core.form.peek() !== 'book') return
    if (this.book.isLost.peek() && !this.publishing.request.isOut.peek()) this.stepSignal.value = 0
    if (publishSteps[this.stepSignal.peek()] === 'preview') void this.book.preview.select(0)
  }

  selectForm = (form: WorkForm): void => {
    if (this.core.isClosed.peek() || this.book.isLoading.peek()) return
    if (form !== 'book' || this.canImportBook.peek()) this.core.form.value = form
  }

  next = async (): Promise<void> => {
    if (this.publishing.result.peek()) return this.leaveOrRetry()
    if (!this.sorting.catalog.peek() && !this.sorting.isLoading.peek()) void this.loadCatalog()
    const isLast = publishSteps[this.stepSignal.peek()] === 'publish'
    if (isLast && this.publishing.request.isUnchanged()) return this.publishing.publish()
    const problem = this.contentProblem.peek() ?? this.problemOfStep()
    if (problem) return VarnelToast.show(VarnelInlineError.value(problem))
    const step = publishSteps[this.stepSignal.peek()]
    if (step === 'publish') return this.publishing.publish()
    if (step === 'write' && this.core.form.peek() === 'book') void this.book.preview.select(0)
    if (step === 'preview') this.proposeTitle()
    this.goTo(this.stepSignal.peek() + 1)
  }

  /** Back to a step that was there before. */
  goBackTo = (step: number): void => {
    if (step < this.stepSignal.peek() && !this.core.isPublishing.peek() && !this.core.isPublished.peek())
      this.goTo(step)
  }

  saveNow = async (): Promise<void> => {
    const text = textNow(VarnelPublishFlowPageText)
    const isBook = this.core.form.peek() === 'book'
    const hasWords = `${this.chapter.title.peek()}${this.chapter.body.peek()}`.trim() !== ''
    const isEmpty = isBook ? !this.book.session.peek() : !hasWords
    if (isEmpty) return VarnelToast.show(isBook ? text.bookFileRequired : text.bodyRequired)
    await this.core.save()
    const isKept = this.core.draft.isKept.peek()
    VarnelToast.show(isKept ? text.draftSaved : textNow(VarnelCreateCenterPageText).draftUnkept)
  }

  override handleBack(): boolean {
    if (this.core.isPublishing.peek()) return true
    if (this.core.isPublished.peek() || this.stepSignal.peek() === 0) return false
    this.goTo(this.stepSignal.peek() - 1)
    return true
  }

  leave = (): void => navigator.closePageOf(this, this.core.isPublished.peek())

  private problemOfStep(): VarnelInlineError | null {
    if (publishSteps[this.stepSignal.peek()] !== 'info') return null
    if (this.facts.title.peek().trim() === '') return say((text) => text.workTitleRequired)
    return this.sorting.problem.peek() ?? this.rights.problem.peek() ?? this.price.problem.peek()
  }

  private async leaveOrRetry(): Promise<void> {
    const { parts, result } = this.publishing
    if (parts.state.peek() === 'appending') return
    if (parts.state.peek() === 'failed') await parts.append(result.peek()!)
    else this.leave()
  }

  private goTo(step: number): void {
    this.stepSignal.value = step
    this.core.save()
  }

  private proposeTitle(): void {
    const { title } = this.facts
    const suggested =
      this.core.form.peek() === 'book'
        ? this.book.session.peek()?.suggestedTitle
        : splitChapterTitle(this.chapter.title.peek()).rest
    title.value ||= suggested?.trim() ?? ''
    void this.rights.lookForDuplicates()
  }

  private readonly takeFromBook = ({
    suggestedLanguage,
    suggestedAuthor,
  }: {
    suggestedLanguage: string
    suggestedAuthor: string
  }) => {
    this.facts.language.value = VarnelSupportedLanguage.fromLocale(suggestedLanguage) ?? this.facts.language.peek()
    this.rights.originalAuthor.value ||= suggestedAuthor.trim()
  }

  /** Pictures that the draft doesn't show any more. */
  private readonly tidyPictures = () => {
    const { draft, isPublished } = this.core
    if (!draft.isHere.peek() || isPublished.peek()) return
    const cover = this.facts.coverFile.peek()
    void draft.pictures.keepOnly([...this.chapter.pictureNames.peek(), ...(cover ? [cover] : [])])
  }
}
