import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { CollectionDiscussionOpening } from '../../api/collections/discussion'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { CollectionManageArgs } from '../../common/route-arguments/booklist-routes'
import { Sending } from '../../common/sending/sending'
import { Switches } from '../../common/sending/switches'
import { shareCollection } from '../../common/share'
import { developerLog } from '../../core/developer-log'
import { Latest } from '../../core/latest'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { backendMessageOr } from '../../net/backend-api-error'
import { sendAgain, untilGone } from '../../net/sent'
import { asFailure } from '../../platform/failure'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { BooklistCore } from './booklist-core'

/** What becomes of the booklist: who sees it, who hears of it, whether its discussion opens, and its end. */
export class BooklistManagement {
  private readonly openingSignal = signal<CollectionDiscussionOpening | null>(null)
  private readonly openingLoads: Latest
  private readonly visibility: Switches<string | null>
  readonly visibilityError = signal<VarnelInlineError | null>(null)
  /** Asks for the discussion to be opened. */
  readonly applying: Sending<null, CollectionDiscussionOpening>
  readonly isDeleting = signal(false)
  /** Whether the page shows all of it. */
  readonly isUnfolded = signal(false)

  constructor(private readonly core: BooklistCore) {
    this.openingLoads = new Latest(core.life)
    core.onLoaded(() => void this.loadOpening())
    this.visibility = new Switches({
      source: 'BooklistManagement',
      name: '文集详情接口失败：visibility',
      isOn: (visibility) => visibility === 'public',
      show: (_, visibility) => core.change({ visibility }),
    })
    this.applying = new Sending<null, CollectionDiscussionOpening>('BooklistManagement', {
      send: () => core.api.applyDiscussionOpening(core.collectionId),
      find: async () => {
        const opening = await core.api.discussionOpening(core.collectionId).ask()
        return opening.canApply ? null : opening
      },
      failed: () => textNow(VarnelBooklistDetailPageText).discussionOpening.applyFailed,
    })
  }

  readonly isSavingVisibility = computed(() => this.visibility.isPending(this.core.collectionId))

  /** How the discussion's opening stands; told to its owner only. */
  get opening(): ReadonlySignal<CollectionDiscussionOpening | null> {
    return this.openingSignal
  }

  get openingFailure() {
    return this.openingLoads.failure
  }

  loadOpening = async (): Promise<void> => {
    if (!this.core.canManageDiscussion.peek()) {
      this.openingLoads.drop()
      this.openingSignal.value = null
      return
    }
    await this.openingLoads.show(this.core.api.discussionOpening(this.core.collectionId), (opening) => {
      this.openingSignal.value = opening
    })
  }

  apply = async (): Promise<void> => {
    if (!this.openingSignal.peek()?.canApply) return
    const sent = await this.applying.run(null)
    if (sent?.end === 'done') this.openingSignal.value = sent.answer
    else if (sent) await this.loadOpening()
  }

  /** Shows at once, and in the end as the server has it. */
  setPublic = async (isPublic: boolean): Promise<void> => {
    const { api, collectionId, detail, isOwn } = this.core
    const before = detail.peek()?.visibility
    if (!isOwn.peek() || before === undefined || this.isSavingVisibility.peek()) return
    this.visibilityError.value = null
    const visibility = isPublic ? 'public' : 'private'
    const failure = await this.visibility.turn(collectionId, before, {
      state: visibility,
      save: async () => {
        await api.updateVisibility(collectionId, visibility)
        return visibility
      },
      read: async () => (await api.detail(collectionId).ask()).visibility,
    })
    if (failure) {
      this.visibilityError.value =
        backendMessageOr(failure, '') || (() => textNow(VarnelBooklistDetailPageText).visibilityFailed)
    }
    // The discussion opens and pauses with it.
    else await this.core.load()
  }

  /** Makes sure first that it may still be shared. */
  share = async (): Promise<void> => {
    const text = textNow(VarnelBooklistDetailPageText)
    await this.core.load()
    const detail = this.core.detail.peek()
    if (this.core.life.isClosed || !detail) return
    if (this.core.trouble.peek() === 'gone' || !this.core.canShare.peek())
      return VarnelToast.show(text.shareUnavailable)
    const result = this.core.failure.peek() ? null : await shareCollection(detail)
    if (result === null) VarnelToast.show(text.shareFailed)
    else if (result !== 'dismissed') await this.recordShare()
  }

  /** False when nobody can say that it is gone. */
  delete = async (): Promise<boolean> => {
    const { api, collectionId } = this.core
    if (this.isDeleting.peek()) return false
    this.isDeleting.value = true
    const sent = await sendAgain(untilGone(() => api.delete(collectionId)))
    this.isDeleting.value = false
    if (sent.end === 'done') find(myCollectionsSession).markDeleted(collectionId)
    else developerLog('BooklistManagement', '文集详情接口失败：delete', sent.failure)
    return sent.end === 'done'
  }

  edit = async (pickFirstBook = false): Promise<void> => {
    const args = new CollectionManageArgs(this.core.collectionId, pickFirstBook)
    const isChanged = await navigator.push('/shelf/collection-manage', args)
    if (isChanged === true && !this.core.life.isClosed) await this.core.load()
  }

  private async recordShare(): Promise<void> {
    try {
      await this.core.api.recordShare(this.core.collectionId)
      await this.loadOpening()
    } catch (thrown) {
      developerLog('BooklistManagement', '文集详情接口失败：recordShare', asFailure(thrown))
    }
  }
}
