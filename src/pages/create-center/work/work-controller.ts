import { computed } from '@preact/signals'
import { chapterAppends, serialDraftId } from '../../../common/authoring/chapter-appends'
import { draftStore } from '../../../common/authoring/draft-store'
import { CreatorWorkStatsArgs } from '../../../common/route-arguments/create-center-routes'
import { BookDetailPresenter } from '../../../common/works/book-detail-presenter'
import { find } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { PageController } from '../../../navigation/page-controller'
import { localeRevision } from '../../../text/i18n-service'
import { closeForOthers } from './close-for-others'
import { WorkBookAppend } from './work-book-append'
import { WorkChapters } from './work-chapters'
import { WorkClassification } from './work-classification'
import { WorkCore } from './work-core'
import { WorkFacts } from './work-facts'
import { WorkPrice } from './work-price'
import { WorkRevisions } from './work-revisions'
import { WorkStanding } from './work-standing'

/** An author looks after one of their works. */
export class CreatorWorkController extends PageController {
  readonly core: WorkCore
  readonly facts: WorkFacts
  readonly chapters: WorkChapters
  readonly revisions: WorkRevisions
  readonly books: WorkBookAppend
  readonly standing: WorkStanding
  readonly price: WorkPrice
  readonly classification: WorkClassification

  constructor(workId: string) {
    super()
    this.core = new WorkCore(this, workId)
    this.facts = new WorkFacts(this.core)
    this.chapters = new WorkChapters(this.core)
    this.revisions = new WorkRevisions(this.core)
    this.books = new WorkBookAppend(this.core)
    this.standing = new WorkStanding(this.core)
    this.price = new WorkPrice(this.core)
    this.classification = new WorkClassification(this.core, () => this.facts.isChanged.value)
    this.watch(localeRevision, () => void this.classification.load())
    closeForOthers(this)
    // Chapters that were on their way may have arrived after their sheet was closed.
    this.watch(
      () => find(chapterAppends).openFor(workId),
      (open) => void (open || this.core.isBusy.peek() || this.core.reload()),
    )
    void this.load()
  }

  load = async (): Promise<void> => {
    await this.core.load()
    if (this.isClosed || !this.core.detail.peek()) return
    await Promise.all([this.classification.load(), this.books.begin()])
  }

  /** Chapters can be added, or wait to be on this device. */
  readonly canWrite = computed(() => {
    const { work, allows, workId } = this.core
    const isOpen = work.value !== null && (!work.value.isPublished || work.value.canContinueSerial)
    return (
      (isOpen && allows('append_chapter')) || find(draftStore).all.value.some(({ id }) => id === serialDraftId(workId))
    )
  })

  override hasChanges(): boolean {
    return this.facts.isChanged.peek() || this.revisions.hasNewPicture.peek()
  }

  openStats = (): void => {
    const work = this.core.work.peek()
    if (!work) return
    void navigator.push(
      '/create-center/creator-work-stats',
      new CreatorWorkStatsArgs(work.workId, work.title, work.isDraft),
    )
  }

  openForReaders = () => void BookDetailPresenter.openPage(this.core.workId)
}
