import { type ReadonlySignal, signal } from '@preact/signals'
import type { CollectionNotice, CollectionNoticeList } from '../../api/collections/notices-and-tags'
import { Sending } from '../../common/sending/sending'
import { Latest } from '../../core/latest'
import { type Sent, sendAgain, untilGone } from '../../net/sent'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { textNow } from '../../text/use-text'
import type { BooklistCore } from './booklist-core'

export interface NoticeText {
  readonly title: string
  readonly body: string
}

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
  writing(notice: CollectionNotice | null): Sending<NoticeText, CollectionNotice, readonly string[]> {
    const { api, collectionId } = this.core
    const send = async ({ title, body }: NoticeText) => {
      const saved = await (notice
        ? api.updateNotice(collectionId, notice.noticeId, title, body)
        : api.publishNotice(collectionId, title, body))
      void this.load()
      return saved
    }
    const find = async ({ title, body }: NoticeText, before: readonly string[]) => {
      const { items } = await api.notices(collectionId).ask()
      const isIt = (it: CollectionNotice) => !before.includes(it.noticeId) && it.title === title && it.body === body
      void this.load()
      return items.find(isIt) ?? null
    }
    return new Sending<NoticeText, CollectionNotice, readonly string[]>('BooklistNotices', {
      send,
      find: notice ? undefined : find,
      before: () => this.list.peek().items.map(({ noticeId }) => noticeId),
      failed: () => textNow(VarnelBooklistDetailPageText).noticeFailed,
    })
  }

  withdraw = async ({ noticeId }: CollectionNotice): Promise<Sent<void>> => {
    const sent = await sendAgain(untilGone(() => this.core.api.withdrawNotice(this.core.collectionId, noticeId)))
    // What is on its way was asked for before.
    this.loads.drop()
    if (sent.end === 'done') {
      const list = this.list.peek()
      this.listSignal.value = { ...list, items: list.items.filter((notice) => notice.noticeId !== noticeId) }
    }
    void this.load()
    return sent
  }

  private load = () =>
    this.loads.show(this.core.api.notices(this.core.collectionId), (list) => {
      this.listSignal.value = list
    })
}
