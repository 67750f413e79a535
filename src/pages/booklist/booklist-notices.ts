import { type ReadonlySignal, signal } from '@preact/signals'
import type { CollectionNotice, CollectionNoticeList } from '../../api/collections/notices-and-tags'
import { Latest } from '../../core/latest'
import type { BooklistCore } from './booklist-core'

/** What the booklist's keepers have to say to its readers. */
export class BooklistNotices {
  private readonly listSignal = signal<CollectionNoticeList>({ enabled: false, canManage: false, items: [] })
  private readonly loads: Latest

  constructor(private readonly core: BooklistCore) {
    this.loads = new Latest(core.life)
    if (core.isTestServer) core.onLoad(() => void this.load())
  }

  get list(): ReadonlySignal<CollectionNoticeList> {
    return this.listSignal
  }

  /** Publishes a notice, or changes the one that is given. */
  save = async (title: string, body: string, notice: CollectionNotice | null): Promise<void> => {
    const { api, collectionId } = this.core
    await (notice
      ? api.updateNotice(collectionId, notice.noticeId, title, body)
      : api.publishNotice(collectionId, title, body))
    await this.load()
  }

  withdraw = async ({ noticeId }: CollectionNotice): Promise<void> => {
    await this.core.api.withdrawNotice(this.core.collectionId, noticeId)
    // What is on its way was asked for before.
    this.loads.drop()
    const list = this.list.peek()
    this.listSignal.value = { ...list, items: list.items.filter((notice) => notice.noticeId !== noticeId) }
  }

  private load = () =>
    this.loads.show(this.core.api.notices(this.core.collectionId), (list) => {
      this.listSignal.value = list
    })
}
