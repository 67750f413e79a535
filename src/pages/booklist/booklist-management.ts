import { type ReadonlySignal, signal } from '@preact/signals'
import type { CollectionDiscussionOpening } from '../../api/collections/discussion'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { CollectionManageArgs } from '../../common/route-arguments/booklist-routes'
import { shareCollection } from '../../common/share'
import { developerLog } from '../../core/developer-log'
import { Latest } from '../../core/latest'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { backendMessageOr } from '../../net/backend-api-error'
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
  readonly isSavingVisibility = signal(false)
  readonly visibilityError = signal<VarnelInlineError | null>(null)
  readonly isApplying = signal(false)
  readonly applyError = signal<VarnelInlineError | null>(null)
  readonly isDeleting = signal(false)
  /** Whether the page shows all of it. */
  readonly isUnfolded = signal(false)

  constructor(private readonly core: BooklistCore) {
    this.openingLoads = new Latest(core.life)
    core.onLoaded(() => void this.loadOpening())
  }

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

  /** Asks for the discussion to be opened. */
  apply = async (): Promise<void> => {
    if (this.isApplying.peek() || !this.openingSignal.peek()?.canApply) return
    this.isApplying.value = true
    this.applyError.value = null
    try {
      this.openingSignal.value = await this.core.api.applyDiscussionOpening(this.core.collectionId)
    } catch (thrown) {
      this.log('applyDiscussion', thrown)
      this.applyError.value = said(thrown, (text) => text.discussionOpening.applyFailed)
      await this.loadOpening()
    } finally {
      this.isApplying.value = false
    }
  }

  setPublic = async (isPublic: boolean): Promise<void> => {
    if (!this.core.isOwn.peek() || this.isSavingVisibility.peek()) return
    const visibility = isPublic ? 'public' : 'private'
    this.isSavingVisibility.value = true
    this.visibilityError.value = null
    try {
      await this.core.api.updateVisibility(this.core.collectionId, visibility)
      this.core.change({ visibility })
      // The discussion opens and pauses with it.
      await this.core.load()
    } catch (thrown) {
      this.log('visibility', thrown)
      this.visibilityError.value = said(thrown, (text) => text.visibilityFailed)
    } finally {
      this.isSavingVisibility.value = false
    }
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

  /** False when the server refused. */
  delete = async (): Promise<boolean> => {
    const { api, collectionId } = this.core
    if (this.isDeleting.peek()) return false
    this.isDeleting.value = true
    try {
      await api.delete(collectionId)
      find(myCollectionsSession).markDeleted(collectionId)
      return true
    } catch (thrown) {
      this.log('delete', thrown)
      return false
    } finally {
      this.isDeleting.value = false
    }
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
      this.log('recordShare', thrown)
    }
  }

  private log = (stage: string, thrown: unknown) =>
    developerLog('BooklistManagement', `文集详情接口失败：${stage}`, asFailure(thrown))
}

/** The server's own words, or ours, which follow the language of the interface. */
function said(thrown: unknown, otherwise: (text: VarnelBooklistDetailPageText) => string): VarnelInlineError {
  return backendMessageOr(thrown, '') || (() => otherwise(textNow(VarnelBooklistDetailPageText)))
}
