import { draftStore } from '../../common/authoring/draft-store'
import { CreatorWorkArgs } from '../../common/route-arguments/create-center-routes'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { ownWorks } from './own-works'

/** Which of the author's stories gets its next chapter. */
export class UpdateSerialController extends PageController {
  readonly works = ownWorks(this.latest(), ({ canContinueSerial }) => canContinueSerial)

  /** Chapters that wait on this device. */
  draftCountOf = (workId: string): number =>
    find(draftStore)
      .all.value.filter((draft) => draft.workId === workId)
      .reduce((count, { chapterCount }) => count + chapterCount, 0)

  openWork = async (workId: string): Promise<void> => {
    await navigator.push('/create-center/creator-work-detail', new CreatorWorkArgs(workId, true))
    if (!this.isClosed) await this.works.refresh()
  }

  openPublishFlow = async (): Promise<void> => {
    await navigator.push('/create-center/publish-flow')
    if (!this.isClosed) await this.works.refresh()
  }
}
