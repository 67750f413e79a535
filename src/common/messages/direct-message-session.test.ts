import { beforeEach, expect, it, vi } from 'vitest'
import { declaredAge } from '../../../server/accounts'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { readerDirectMessageApi } from '../../api/messages/reader-direct-message-api'
import { testReader } from '../../api/test-account'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { find } from '../../core/registry'
import { signInTestReader, startTestDevice } from '../test-device'
import { type DirectMessageSession, directMessageSession, MessagesUnavailable } from './direct-message-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', async (original) => ({
  ...(await original<object>()),
  askBeforeUnload: () => () => {},
}))

const base = '/api/v1/reader/direct-messages'
let server: LocalServer
let session: DirectMessageSession

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  session = find(directMessageSession)
})

const mainIds = () => session.folders.main.items.value.map(({ conversationId }) => conversationId)

it('takes a failed question for no answer', async () => {
  await session.refreshInbox()
  expect([session.isAvailable.value, session.unread.value]).toEqual([true, 3])
  server.next(`${base}/availability`, { status: 500, times: 9 })
  await session.refreshSummary()
  expect([session.isAvailable.value, session.unread.value]).toEqual([true, 3])
})

it('forgets everything once the server says no', async () => {
  await session.refreshInbox()
  expect(mainIds().length).toBeGreaterThan(2)
  server.state.accounts.change(testReader.userId, { ageBand: declaredAge('teen_16_17') })
  await session.refreshInbox()
  expect([session.isAvailable.value, session.unread.value, mainIds()]).toEqual([false, 0, []])
  await session.folders.requests.load()
  expect(session.folders.requests.failure.value).toBeInstanceOf(MessagesUnavailable)
})

it('shows a conversation as read once its newest message was seen', async () => {
  await session.refreshInbox()
  const { conversationId, lastMessage, unreadCount } = session.folders.main.items.value[0]!
  const unread = () => session.folders.main.items.value[0]!.unreadCount
  void session.markConversationRead(conversationId, lastMessage!.seq - 1)
  expect([unreadCount, unread()]).toEqual([2, 2])
  void session.markConversationRead(conversationId, lastMessage!.seq)
  expect(unread()).toBe(0)
})

it('counts anew once something was read, whatever an earlier count still says', async () => {
  await session.refreshInbox()
  const unread = session.unread.value
  const { conversationId, lastMessage, unreadCount } = session.folders.main.items.value[0]!
  server.next(`${base}/summary`, { reorder: 2 })
  const earlier = session.refreshSummary()
  const isAsked = () => expect(server.log.filter(({ path }) => path === `${base}/summary`)).toHaveLength(2)
  await vi.waitFor(isAsked)
  await find(readerDirectMessageApi).markRead(conversationId, lastMessage!.seq)
  await Promise.all([earlier, session.markConversationRead(conversationId, lastMessage!.seq)])
  expect(session.unread.value).toBe(unread - unreadCount)
})

it('gives back what was being written when the session ran out, to its reader alone', () => {
  const draft = () => session.with('a-friend').outbox.draft
  for (const [signedInUserId, words] of [
    ['somebody-else', ''],
    [testReader.userId, 'Still thinking'],
  ]) {
    draft().value = 'Still thinking'
    resetAccountScopedSessions({ expiredUserId: testReader.userId })
    expect(draft().value).toBe('')
    resetAccountScopedSessions({ signedInUserId })
    expect(draft().value).toBe(words)
  }
})
