import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { ReaderCollectionDetail } from '../../api/collections/collection-detail'
import { readerCollectionApi } from '../../api/collections/reader-collection-api'
import { Behavior } from '../../core/behavior'
import { Latest } from '../../core/latest'
import { isGuest } from '../../core/present-account'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { rememberViewed } from '../../core/storage/recently-viewed'
import type { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import type { Failure } from '../../platform/failure'

type Detail = ReaderCollectionDetail

/**
 * One open booklist, and what the reader may do with it. Every matter around it (its books, discussion, notices ...) is a
 * class of its own that is given the core, owns its signals, and says by `onLoad` what it loads with the booklist.
 */
export class BooklistCore {
  readonly api = find(readerCollectionApi)
  /**
   * Only servers under test have notices, groups, managers and the latest change of a booklist, and the order, pins and
   * rules of its discussion. Any other would refuse them.
   */
  readonly isTestServer = this.api.contractProposalsEnabled
  private readonly detailSignal = signal<Detail | null>(null)
  private readonly managing = signal(false)
  private readonly loads: Latest
  private readonly accessLoads: Latest
  private readonly companions: (() => void)[] = []
  private readonly followers: (() => void)[] = []

  constructor(
    /** Of the page that shows it. */
    readonly life: PageController,
    readonly collectionId: string,
  ) {
    this.loads = new Latest(life)
    this.accessLoads = new Latest(life)
    this.loads.onAccountChange(() => void this.load())
  }

  /** Stays when a later load fails. */
  get detail(): ReadonlySignal<Detail | null> {
    return this.detailSignal
  }

  /** Why the newest load failed. */
  get failure(): ReadonlySignal<Failure | null> {
    return this.loads.failure
  }

  /** Why there is nothing to show; "gone" when no retry would help. */
  readonly trouble = computed(() => {
    const failure = this.loads.failure.value
    if (failure instanceof BackendApiError && failure.isGone) return 'gone'
    return failure && !this.detail.value ? 'failed' : null
  })

  /** Whether the reader has made the booklist. */
  readonly isOwn = computed(() => isReaderList(this.detail.value) && this.detail.value?.owned === true)
  readonly canEdit = computed(() => this.isOwn.value || this.managing.value)
  readonly canShare = computed(() => ['public', 'unlisted'].includes(this.detail.value?.visibility ?? ''))
  readonly canManageDiscussion = computed(() => {
    const detail = this.detail.value
    return detail?.owned === true && (isReaderList(detail) || detail.collectionType === 'author_collection')
  })

  readonly discussionStatus = computed(() => this.detail.value?.discussionStatus ?? 'not_open')
  /** Whether readers may write and like in its discussion. */
  readonly isOpen = computed(() => this.discussionStatus.value === 'open')

  /** Runs `load` with every load of the booklist, at the same time: what comes later would move what is there. */
  onLoad(load: () => void): void {
    this.companions.push(load)
  }

  /** Runs `follow` when the server has told what the booklist is, for what depends on that. */
  onLoaded(follow: () => void): void {
    this.followers.push(follow)
  }

  /** The first load, for a reader who comes to see the booklist or a post of its discussion. */
  open = async (): Promise<void> => {
    await this.load()
    const detail = this.detailSignal.peek()
    if (this.life.isClosed || !detail || this.trouble.peek()) return
    const { collectionId } = this
    Behavior.track('collection_view', { collectionId })
    rememberViewed(find(localStorageService), {
      kind: 'collection',
      id: collectionId,
      collectionId,
      title: detail.title,
      subtitle: detail.ownerLabel,
      viewedAt: new Date(),
      avatarUrl: detail.avatarUrl,
      covers: detail.books.slice(0, 4),
      bookCount: detail.bookCount,
    })
  }

  /** Always asks the server: others may have changed the booklist, or closed its discussion. */
  load = async (): Promise<void> => {
    const read = this.api.detail(this.collectionId)
    const kept = this.detailSignal.peek() ? null : read.kept()
    if (kept) this.take(kept.value)
    for (const load of this.companions) load()
    await this.loads.run(read.ask, this.take)
    if (this.life.isClosed || this.loads.busy.peek() || this.loads.failure.peek()) return
    this.askForAccess()
    for (const follow of this.followers) follow()
  }

  /** For what the reader has just changed, until the server tells it as well. */
  change(changes: Partial<Detail>): void {
    const detail = this.detail.peek()
    if (detail) this.take(ReaderCollectionDetail.with(detail, changes))
  }

  private take = (detail: Detail) => {
    this.detailSignal.value = detail
  }

  /** Others may keep a booklist together with its owner. */
  private askForAccess(): void {
    const detail = this.detail.peek()
    if (!this.isTestServer || !isReaderList(detail) || detail?.owned || isGuest()) {
      this.accessLoads.drop()
      this.managing.value = false
      return
    }
    void this.accessLoads.show(this.api.acceptedManager(this.collectionId), (isManager) => {
      this.managing.value = isManager
    })
  }
}

const isReaderList = (detail: Detail | null) => detail?.collectionType === 'reader_list'
