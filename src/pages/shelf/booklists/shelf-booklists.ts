import { computed, signal } from '@preact/signals'
import { readerBooklistApi } from '../../../api/collections/reader-booklist-api'
import { ReaderCollectionApi, readerCollectionApi } from '../../../api/collections/reader-collection-api'
import type { VarnelBooklistCover } from '../../../common/booklists/collection-row'
import { collectionSubscriptionSession } from '../../../common/booklists/collection-subscription-session'
import { myCollectionsSession } from '../../../common/booklists/my-collections-session'
import { onePage, PagedList } from '../../../common/lists/paged-list'
import { type Latest, readAs } from '../../../core/latest'
import { onChange } from '../../../core/on-change'
import { find } from '../../../core/registry'

/** Those of others that the reader follows, and the reader's own. */
export const shelfBooklistFilters = ['followed', 'own'] as const
export type ShelfBooklistFilter = (typeof shelfBooklistFilters)[number]

export interface ShelfBooklist {
  readonly collectionId: string
  readonly title: string
  readonly bookCount: number
  readonly curator: string
  readonly books: readonly VarnelBooklistCover[]
}

interface Owner {
  onClose(end: () => void): void
}

const keyOf = ({ collectionId }: ShelfBooklist) => collectionId

export class ShelfBooklists {
  private readonly mine = find(myCollectionsSession)
  private readonly subscriptions = find(collectionSubscriptionSession)
  readonly filter = signal<ShelfBooklistFilter>('followed')
  readonly followed: PagedList<ShelfBooklist>
  readonly own: PagedList<ShelfBooklist>

  constructor(owner: Owner, followedLoads: Latest, ownLoads: Latest) {
    const isLeft = (booklist: ShelfBooklist) => this.mine.withoutDeleted([booklist]).length > 0
    const followed = readAs(find(readerCollectionApi).subscribedCollections(), (collections) =>
      collections.map(({ ownerLabel, ...collection }): ShelfBooklist => ({ ...collection, curator: ownerLabel })),
    )
    this.followed = new PagedList(followedLoads, () => onePage(followed, isLeft), keyOf)
    this.own = new PagedList(
      ownLoads,
      () => onePage<ShelfBooklist>(find(readerBooklistApi).myBooklists(), isLeft),
      keyOf,
    )
    const refreshAfterWrites = (isPending: boolean) => {
      if (!isPending) void this.followed.refresh()
    }
    owner.onClose(onChange(() => this.subscriptions.hasPendingWrites, refreshAfterWrites))
    owner.onClose(onChange(() => this.mine.revision.value + ReaderCollectionApi.visibilityRevision.value, this.reload))
  }

  readonly shown = computed(() => this[this.filter.value])

  /** None while nobody knows. */
  readonly count = computed(() => {
    const lists = [this.followed, this.own]
    const isKnown = lists.every(({ isLoading, failure }) => !isLoading.value && !failure.value)
    return isKnown ? lists.reduce((sum, { items }) => sum + items.value.length, 0) : null
  })

  refresh = async (): Promise<boolean> => {
    const answers = await Promise.all([this.followed.refresh(), this.own.refresh()])
    return answers.every(Boolean)
  }

  /** The reader has made, changed or deleted a booklist. */
  private reload = (): void => {
    for (const list of [this.followed, this.own]) list.edit((items) => this.mine.withoutDeleted(items))
    void this.refresh()
  }
}
