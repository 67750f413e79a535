import { computed } from '@preact/signals'
import { applicationTab } from '../../common/application-tab'
import { draftStore } from '../../common/authoring/draft-store'
import { sendPendingSummaries } from '../../common/authoring/send-pending-summaries'
import { CreatorWorkArgs } from '../../common/route-arguments/create-center-routes'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { ownWorks } from './own-works'

/** Where an author begins: what can be written, and what there is already. */
export class CreateCenterController extends PageController {
  readonly works = ownWorks(this.latest())
  readonly draftCount = computed(() => find(draftStore).all.value.length)
  readonly serialCount = computed(
    () => this.works.items.value.filter(({ canContinueSerial }) => canContinueSerial).length,
  )

  constructor() {
    super()
    const isShown = () => applicationTab.value === 'createCenter'
    this.watch(isShown, (isBack) => void (isBack && this.lookAgain()))
    this.onClose(listenToLifecycle({ resumed: () => void (isShown() && this.lookAgain()) }))
  }

  openWork = (workId: string) =>
    this.returning(navigator.push('/create-center/creator-work-detail', new CreatorWorkArgs(workId)))
  openPublishFlow = () => this.returning(navigator.push('/create-center/publish-flow'))
  openUpdateSerial = () => this.returning(navigator.push('/create-center/update-serial'))
  openDraftBox = () => this.returning(navigator.push('/create-center/drafts'))
  openEssay = () => void navigator.push('/create-center/essay-compose')
  openSelection = () => void navigator.push('/create-center/selection')

  private async returning(visit: Promise<unknown>): Promise<void> {
    await visit
    if (!this.isClosed) await this.lookAgain()
  }

  /** The author may have changed their works on the page they come back from, in another tab or on another device. */
  private async lookAgain(): Promise<void> {
    await Promise.all([this.works.refresh(), sendPendingSummaries()])
  }
}
