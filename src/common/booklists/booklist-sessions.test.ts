import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { readerCollectionApi } from '../../api/collections/reader-collection-api'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { inNoTime, signInTestReader, startTestDevice } from '../test-device'
import { type CollectionSubscriptionSession, collectionSubscriptionSession } from './collection-subscription-session'
import { myCollectionsSession } from './my-collections-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const path = '/api/v1/reader/subscriptions/collections'
let server: LocalServer
let storage: LocalStorageService
let subscriptions: CollectionSubscriptionSession

beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch)
  await signInTestReader(storage)
  subscriptions = find(collectionSubscriptionSession)
})

const booklist = () => {
  const { id: collectionId, subscribers } = server.state.booklists().find(({ visibility }) => visibility === 'public')!
  return { collectionId, subscribed: false, subscriberCount: subscribers }
}

it('shows a subscription at once on every page, counts it, and knows it when the answer was lost', async () => {
  const list = booklist()
  server.next(path, { drop: 'answer' })
  const write = inNoTime(() => subscriptions.toggle(list))
  expect([subscriptions.isSubscribed(list), subscriptions.hasPendingWrites]).toEqual([true, true])
  expect(subscriptions.displayCount(list)).toBe(list.subscriberCount + 1)
  expect(await write).toBe(true)
  expect(subscriptions.hasPendingWrites).toBe(false)
  await subscriptions.toggle(list)
  expect(subscriptions.displayCount({ ...list, subscribed: true, subscriberCount: 0 })).toBe(0)
})

it('goes back to the reader’s choice before, not to the server’s older answer, and only for the same reader', async () => {
  const list = booklist()
  await subscriptions.toggle(list)
  server.next(path, { status: 403 })
  expect(await subscriptions.toggle(list)).toBe(false)
  expect(subscriptions.isSubscribed(list)).toBe(true)

  server.next(path, { status: 403, delayMs: 20 })
  const refused = subscriptions.toggle(list)
  await new Promise((resolve) => setTimeout(resolve, 5))
  storage.clearAuthToken()
  resetAccountScopedSessions()
  await refused
  expect([subscriptions.isSubscribed(list), subscriptions.hasPendingWrites]).toEqual([false, false])
})

it('ends a subscription once the server can be reached, whatever the device has kept of the booklist', async () => {
  const list = booklist()
  const { detail, unsubscribe } = find(readerCollectionApi)
  const isSubscribed = async () => (await detail(list.collectionId).ask()).subscribed
  await unsubscribe(list.collectionId)
  expect(await isSubscribed()).toBe(false)
  await subscriptions.toggle(list)
  server.next('/api', { drop: 'request', times: 12 })
  await inNoTime(() => subscriptions.toggle(list))
  server.recover()
  expect(await isSubscribed()).toBe(false)
})

it('leaves deleted booklists out of lists that were loaded before', () => {
  const session = find(myCollectionsSession)
  const lists = [{ collectionId: 'a' }, { collectionId: 'b' }]
  expect(session.withoutDeleted(lists)).toBe(lists)
  session.markDeleted('a')
  session.markDeleted('a')
  expect([session.withoutDeleted(lists), session.revision.value]).toEqual([[{ collectionId: 'b' }], 1])
  resetAccountScopedSessions()
  expect(session.withoutDeleted(lists)).toBe(lists)
})
