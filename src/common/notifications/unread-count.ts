import { signal } from '@preact/signals'

/** What every bell shows: unread notifications and messages together. */
export const unreadCount = signal(0)
