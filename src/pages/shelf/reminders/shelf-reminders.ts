import { computed } from '@preact/signals'
import { notificationInbox } from '../../../common/notifications/notification-inbox'
import { find } from '../../../core/registry'

/** What the reader is told of works and booklists, as a part of all their notifications. */
export class ShelfReminders {
  private readonly inbox = find(notificationInbox)

  readonly ofWorks = computed(() => this.inbox.unread.value.filter(({ type }) => type === 'update'))
  readonly ofBooklists = computed(() => this.inbox.unread.value.filter(({ type }) => type === 'booklist'))

  /** When works were last added to, also those whose news has been read. */
  readonly updateTimes = computed(() => {
    const times = new Map<string, number>()
    for (const { type, targetId, createdAt } of this.inbox.items.value) {
      if (type !== 'update' || !createdAt || !targetId) continue
      times.set(targetId, Math.max(createdAt.getTime(), times.get(targetId) ?? 0))
    }
    return times
  })

  readonly isLoading = this.inbox.isLoading
  load = this.inbox.refresh
  /** Takes them away at once. One that the server doesn't take as read comes back. */
  clear = this.inbox.markRead
}
