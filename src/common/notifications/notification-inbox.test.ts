import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { directMessageSession } from '../messages/direct-message-session'
import { signInTestReader, startTestDevice } from '../test-device'
import { type NotificationInbox, notificationInbox } from './notification-inbox'
import { refreshUnreadCount } from './refresh-unread-count'
import { unreadCount } from './unread-count'

vi.spyOn(console, 'warn').mockImplementation(() => {})

let server: LocalServer
let storage: LocalStorageService
let inbox: NotificationInbox

beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch)
  await signInTestReader(storage)
  await refreshUnreadCount()
  inbox = find(notificationInbox)
})

const requestsTo = (end: string) => server.log.filter(({ path }) => path.endsWith(end)).length

it('counts notifications and messages on every bell, and asks once for all', async () => {
  expect(inbox.unread.value.length).toBeGreaterThan(2)
  expect(unreadCount.value).toBe(inbox.unread.value.length + find(directMessageSession).unread.value)
  const before = requestsTo('/notifications')
  await Promise.all([inbox.refresh(), inbox.refresh()])
  expect(requestsTo('/notifications') - before).toBe(1)
})

it('shows what is unread first; what is read now keeps its place until the next visit', async () => {
  const isRead = () => inbox.items.value.map(({ read }) => read)
  expect(isRead()).toEqual([...isRead()].sort((one, other) => Number(one) - Number(other)))
  const [first] = inbox.items.value
  const count = unreadCount.value
  const reading = inbox.markRead([first!])
  expect([isRead()[0], unreadCount.value]).toEqual([true, count - 1])
  await reading
  await inbox.refresh()
  expect([isRead()[0], unreadCount.value]).toEqual([false, count - 1])
})

it('takes back only what the server did not take', async () => {
  const [first, second] = inbox.unread.value
  const left = inbox.unread.value.slice(1)
  server.next('/api/v1/reader/notifications/read-all', { status: 403 })
  const [readingOne, readingAll] = [inbox.markRead([first!]), inbox.markAllRead()]
  expect(inbox.unread.value).toEqual([])
  await Promise.all([readingOne, readingAll, inbox.markAllRead(), inbox.markRead([second!])])
  expect([inbox.unread.value, requestsTo('/read-all')]).toEqual([left, 1])
})

it('shows as unread again what the server refused, also when the list came anew meanwhile', async () => {
  const count = unreadCount.value
  server.next('/api/v1/reader/notifications/read-all', { status: 403, delayMs: 300 })
  const reading = inbox.markAllRead()
  await inbox.refresh()
  await reading
  expect(unreadCount.value).toBe(count)
})

it('leaves nothing of an account to the next', async () => {
  storage.clearAuthToken()
  resetAccountScopedSessions()
  expect([unreadCount.value, inbox.items.value]).toEqual([0, []])
  await refreshUnreadCount()
  expect(unreadCount.value).toBe(0)
})
