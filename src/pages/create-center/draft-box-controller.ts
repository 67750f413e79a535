import { computed, signal } from '@preact/signals'
import type { CreateCenterDraft } from '../../common/authoring/draft'
import { draftStore } from '../../common/authoring/draft-store'
import { CreatorWorkArgs } from '../../common/route-arguments/create-center-routes'
import { presentAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'

/** So many show before the author asks for all. */
const shownAtFirst = 3

/** What the author has begun on this device. */
export class DraftBoxController extends PageController {
  private readonly showsAll = signal(false)
  readonly drafts = find(draftStore).all
  readonly listed = computed(() => (this.showsAll.value ? this.drafts.value : this.drafts.value.slice(0, shownAtFirst)))
  readonly isFoldable = computed(() => this.drafts.value.length > shownAtFirst)
  readonly isUnfolded = computed(() => this.showsAll.value)

  constructor() {
    super()
    this.watch(presentAccount, () => {
      this.showsAll.value = false
    })
  }

  toggle = (): void => {
    this.showsAll.value = !this.showsAll.peek()
  }

  begin = () => void navigator.push('/create-center/publish-flow')

  open = ({ id, workId }: CreateCenterDraft): void => {
    if (workId === null) void navigator.push('/create-center/publish-flow', id)
    else void navigator.push('/create-center/creator-work-detail', new CreatorWorkArgs(workId, true))
  }

  remove = async ({ id }: CreateCenterDraft): Promise<void> => {
    const text = textNow(VarnelCreateCenterPageText)
    const account = presentAccount()
    const isSure = await VarnelSheet.confirm({
      title: text.draftDeleteTitle,
      message: text.draftDeleteMessage,
      confirmLabel: text.draftDelete,
      cancelLabel: text.draftDeleteCancel,
      danger: true,
    })
    if (!isSure || account !== presentAccount()) return
    find(draftStore).remove(id)
    VarnelToast.show(text.draftDeleted)
  }
}
