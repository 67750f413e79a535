import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { CollectionLocalTag, CollectionLocalTagList } from '../../api/collections/notices-and-tags'
import { unlessSame, withOwnList, withOwnText } from '../../common/booklists/own-changes'
import { Sending } from '../../common/sending/sending'
import { Latest } from '../../core/latest'
import { untilGone } from '../../net/sent'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { textNow } from '../../text/use-text'
import type { BooklistCore } from './booklist-core'

export const mostTags = 30

export interface TagWish {
  readonly name?: string
  /** Left out, they stay. */
  readonly workIds?: readonly string[]
  readonly isGone?: true
}

type TagWords = Pick<CollectionLocalTag, 'name' | 'workIds'>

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

  /** Changes a tag or takes it away; without one it makes another. */
  writing(tag: CollectionLocalTag | null): Sending<TagWish, true, readonly string[]> {
    const { api, collectionId } = this.core
    const sent: TagWords[] = []
    const write = ({ name = tag?.name ?? '', workIds = tag?.workIds ?? [], isGone }: TagWish): Promise<unknown> => {
      if (!tag) return api.createLocalTag(collectionId, name, workIds)
      if (isGone) return untilGone(() => api.deleteLocalTag(collectionId, tag.tagId))()
      sent.push({ name, workIds })
      return this.change(tag, sent)
    }
    const send = async (wish: TagWish): Promise<true> => {
      this.loads.drop()
      try {
        await write(wish)
      } finally {
        // Nobody knows what the server has made of one that failed.
        await this.load()
      }
      return true
    }
    const find = async ({ name }: TagWish, before: readonly string[]) => {
      const { items } = await api.localTags(collectionId).ask()
      void this.load()
      return items.some((other) => !before.includes(other.tagId) && other.name === name) || null
    }
    return new Sending<TagWish, true, readonly string[]>('BooklistTags', {
      send,
      find: tag ? undefined : find,
      before: () => this.list.peek().items.map(({ tagId }) => tagId),
      failed: () => textNow(VarnelBooklistDetailPageText).localTagFailed,
    })
  }

  /** Others may keep the booklist as well: only what this reader has changed goes into what they have made of the tag. */
  private async change(tag: CollectionLocalTag, sent: readonly TagWords[]): Promise<void> {
    const { api, collectionId } = this.core
    const { items } = await api.localTags(collectionId).askServer()
    const theirs = items.find(({ tagId }) => tagId === tag.tagId) ?? tag
    const own = [tag, ...sent]
    const workIds = unlessSame(withOwnList(own, theirs, 'workIds'), theirs.workIds)
    await api.updateLocalTag(collectionId, tag.tagId, withOwnText(own, theirs, 'name'), workIds)
  }

  private load = () =>
    this.loads.show(this.core.api.localTags(this.core.collectionId), (list) => {
      this.list.value = list
    })
}
