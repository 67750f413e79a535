import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { find } from '../../core/registry'
import { signInTestReader, startTestDevice } from '../test-device'
import { collectionSubscriptionSession } from './collection-subscription-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})
let server: LocalServer
beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
})
const booklist = () => {
  const { id: collectionId, subscribers } = server.state.booklists().find(({ visibility }) => visibility === 'public')!
  return { collectionId, subscribed: false, subscriberCount: subscribers }
}
it('subscribes although all answers are lost', async () => {
  const s = find(collectionSubscriptionSession)
  const list = booklist()
  server.next('/api/v1/reader/subscriptions/collections', { drop: 'answer', times: 'always' })
  expect(await s.toggle(list)).toBe(true)
  expect(s.isSubscribed(list)).toBe(true)
}, 20000)
it('once lost', async () => {
  const s = find(collectionSubscriptionSession)
  const list = booklist()
  server.next('/api/v1/reader/subscriptions/collections', { drop: 'answer' })
  expect(await s.toggle(list)).toBe(true)
}, 20000)
