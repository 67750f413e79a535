import { find } from '../../core/registry'

/** For every bell. What does the counting is fetched then: the first screen can do without. */
export async function refreshUnreadCount(): Promise<void> {
  const { notificationInbox } = await import('./notification-inbox')
  await find(notificationInbox).refreshCounts()
}
