import { computed, signal } from '@preact/signals'
import { type ReaderNotification, readerNotificationApi } from '../../../api/notifications/reader-notification-api'
import { developerLog } from '../../../core/developer-log'
import type { Latest } from '../../../core/latest'
import { find } from '../../../core/registry'
import { asFailure } from '../../../platform/failure'

type Notifications = readonly ReaderNotification[]

/** What the reader hasn't yet seen of the news about works and booklists. */
export class ShelfReminders {
  private readonly api = find(readerNotificationApi)
  private readonly inbox = signal<Notifications>([])
  /** Read on this device; an answer that was asked for earlier may not know it yet. */
  private readonly readIds = signal<ReadonlySet<string>>(new Set())

  constructor(private readonly loads: Latest) {
    loads.onAccountChange(() => {
      this.inbox.value = []
    })
  }

  private readonly unread = computed(() =>
    this.inbox.value.filter(({ id, read }) => !read && !this.readIds.value.has(id)),
  )
  readonly ofWorks = computed(() => this.unread.value.filter(({ type }) => type === 'update'))
  readonly ofBooklists = computed(() => this.unread.value.filter(({ type }) => type === 'booklist'))

  /** When works were last added to, also those whose news has been read. */
  readonly updateTimes = computed(() => {
    const times = new Map<string, number>()
    for (const { type, targetId, createdAt } of this.inbox.value) {
      if (type !== 'update' || !createdAt || !targetId) continue
      times.set(targetId, Math.max(createdAt.getTime(), times.get(targetId) ?? 0))
    }
    return times
  })

  /** What stands stays when this fails. */
  load = (): Promise<void> =>
    this.loads.show(this.api.list(), (notifications) => {
      this.inbox.value = notifications
    })

  /** Takes them away at once. One that the server doesn't take as read comes back. */
  clear = async (notifications: Notifications): Promise<void> => {
    this.readIds.value = new Set([...this.readIds.peek(), ...notifications.map(({ id }) => id)])
    for (const { id } of notifications) {
      try {
        await this.api.markRead(id)
      } catch (thrown) {
        developerLog('ShelfController', `书架页接口失败：markReminderRead:${id}`, asFailure(thrown))
        this.readIds.value = new Set([...this.readIds.peek()].filter((read) => read !== id))
      }
    }
  }
}
