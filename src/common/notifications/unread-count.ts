import { signal } from '@preact/signals'
import { find } from '../../core/registry'

/** What every bell shows: unread notifications and messages together. */
export const unreadCount = signal(0)

/** Counts them anew. What does the counting is fetched then: the first screen can do without. */
export async function refreshUnreadCount(): Promise<void> {
  const { notificationInbox } = await import('./notification-inbox')
  await find(notificationInbox).refreshCounts()
}
