import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { CollectionLocalTag, CollectionLocalTagList } from '../../api/collections/notices-and-tags'
import { Latest } from '../../core/latest'
import type { BooklistCore } from './booklist-core'

export const mostTags = 30

/** Groups of works within the booklist, one of which may be all that the reader wants to see. */
export class BooklistTags {
  private readonly list = signal<CollectionLocalTagList>({ enabled: false, canManage: false, items: [] })
  private readonly selectedId = signal<string | null>(null)
  private readonly loads: Latest

  constructor(private readonly core: BooklistCore) {
    this.loads = new Latest(core.life)
    if (core.isTestServer) core.onLoad(() => void this.load())
  }

  get all(): ReadonlySignal<CollectionLocalTagList> {
    return this.list
  }

  /** None when the reader wants to see all works, or when the tag has gone. */
  readonly selected = computed(() => this.list.value.items.find(({ tagId }) => tagId === this.selectedId.value) ?? null)

  /** Also without a tag, for whoever may make the first one. */
  readonly isShown = computed(() => {
    const { items, enabled, canManage } = this.list.value
    return items.length > 0 || (enabled && canManage)
  })

  readonly isFull = computed(() => this.list.value.items.length >= mostTags)

  select = (tagId: string | null): void => {
    this.selectedId.value = tagId
  }

  /** Without a tag it makes one; without works those of the tag stay. */
  save = (name: string, tag: CollectionLocalTag | null, workIds?: readonly string[]): Promise<void> =>
    this.write(() =>
      tag
        ? this.core.api.updateLocalTag(this.core.collectionId, tag.tagId, name, workIds)
        : this.core.api.createLocalTag(this.core.collectionId, name, workIds ?? []),
    )

  delete = ({ tagId }: CollectionLocalTag): Promise<void> =>
    this.write(async () => {
      await this.core.api.deleteLocalTag(this.core.collectionId, tagId)
      const list = this.list.peek()
      this.list.value = { ...list, items: list.items.filter((tag) => tag.tagId !== tagId) }
    })

  private load = () =>
    this.loads.show(this.core.api.localTags(this.core.collectionId), (list) => {
      this.list.value = list
    })

  /** Ends when the list has followed. After a failure, when nobody knows what the server has made of it, it follows later. */
  private async write(change: () => Promise<unknown>): Promise<void> {
    this.loads.drop()
    try {
      await change()
    } catch (thrown) {
      void this.load()
      throw thrown
    }
    await this.load()
  }
}
