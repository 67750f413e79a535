import { beforeEach, expect, it, vi } from 'vitest'
import { declaredAge } from '../../../server/accounts'
import { idOf } from '../../../server/library/ids'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { testReader } from '../../api/test-account'
import { directMessageSession } from '../../common/messages/direct-message-session'
import { DirectMessageChatArgs } from '../../common/route-arguments/message-routes'
import { inNoTime, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import { VarnelInlineError } from '../../text/inline-error'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { DirectMessageChatController } from './chat-controller'
import { chatRows } from './chat-rows'
import { messageTime } from './message-time'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', () => ({ askBeforeUnload: () => () => {} }))
vi.mock('../../core/poller', () => ({ startPoller: () => () => {} }))
const toast = vi.spyOn(VarnelToast, 'show')
const page = { hidden: false }
vi.stubGlobal('document', page)

const route = '/direct-message'
const base = '/api/v1/reader/direct-messages'
let server: LocalServer

beforeEach(async () => {
  toast.mockClear()
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch, { [route]: () => import('./chat-page') }))
})

const open = (person: string) =>
  openTestPage<DirectMessageChatController>(route, new DirectMessageChatArgs(idOf('person', person)))

async function openLoaded(person: string) {
  const chat = await open(person)
  await vi.waitFor(() => expect(chat.state.value).not.toBeNull())
  return chat
}

it('counts as read only what the reader has seen', async () => {
  const chat = await open('shen-du')
  chat.isAtEnd.value = false
  await vi.waitFor(() => expect(chat.rows.value.length).toBeGreaterThan(3))
  await chat.askForNews()
  const newest = chat.history.messages.value.at(-1)!.seq
  expect(chat.state.value!.lastReadSeq).toBeLessThan(newest)
  const { unread, refreshSummary } = find(directMessageSession)
  await refreshSummary()
  const before = unread.value
  page.hidden = true
  chat.isAtEnd.value = true
  await chat.askForNews()
  expect(chat.state.value!.lastReadSeq).toBeLessThan(newest)
  page.hidden = false
  await chat.askForNews()
  await vi.waitFor(() => expect(chat.state.value!.lastReadSeq).toBe(newest))
  await vi.waitFor(() => expect(unread.value).toBeLessThan(before))
})

it('says why a text was not taken', async () => {
  const chat = await openLoaded('shen-du')
  const { outbox, sending } = chat
  const note = () => sending.note.value && VarnelInlineError.value(sending.note.value)
  const send = async (text: string) => {
    outbox.draft.value = text
    sending.sendText()
    await vi.waitFor(() => expect(outbox.messages.value.every(({ hasFailed }) => hasFailed)).toBe(true))
  }
  await send('👩‍👩‍👧'.repeat(2001))
  expect([note(), outbox.draft.value === '']).toEqual([expect.stringContaining('2000'), false])
  await send('👩‍👩‍👧'.repeat(2000))
  expect([note(), outbox.draft.value]).toEqual([null, ''])
  server.next(`${base}/messages`, { status: 403, code: 'dm_cannot_send' })
  await send('Hello')
  expect([note(), outbox.draft.value]).toEqual([expect.any(String), 'Hello'])
  server.next(`${base}/messages`, { status: 400, code: 'dm_text_invalid' })
  await send('Hello')
  expect([note(), toast.mock.calls.length]).toEqual([null, 1])
})

it('talks to nobody for an account that may not write, and not to oneself', async () => {
  const [own] = [await open('lin-wan')]
  expect([own.isWithSelf, server.log.some(({ path }) => path.startsWith(base))]).toEqual([true, false])
  server.state.accounts.change(testReader.userId, { ageBand: declaredAge('teen_16_17') })
  const chat = await open('shen-du')
  await vi.waitFor(() => expect(chat.hasFailed.value).toBe(true))
  expect(chat.state.value).toBeNull()
})

it('says so when the server takes the right to write away while a conversation is open', async () => {
  const chat = await openLoaded('shen-du')
  server.state.accounts.change(testReader.userId, { ageBand: declaredAge('teen_16_17') })
  await chat.session.refreshSummary()
  expect([chat.state.value, chat.hasFailed.value]).toEqual([null, true])
})

it('names the time after a pause, and the day where it is another one', () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 30, 0, 30) })
  const at = (minute: number, second = 0) => ({ createdAt: new Date(2026, 2, 29, 10, minute, second) })
  const unsent = [at(0), at(5), at(10, 1), at(11)].map((it, index) => ({ ...it, clientMessageId: `${index}` }))
  const rows = chatRows([], unsent as never)
  expect(rows.map((row) => ('time' in row ? 'time' : row.startsRun))).toEqual([
    'time',
    true,
    false,
    'time',
    true,
    false,
  ])
  // The night before, the clocks may have gone forward.
  expect([new Date(2026, 2, 30, 0, 1), new Date(2026, 2, 29, 0, 1)].map(messageTime)).toEqual([
    '00:01',
    'yesterday, 00:01',
  ])
  vi.useRealTimers()
})

it('says how the two stand when a block gets no answer', async () => {
  const chat = await openLoaded('shen-du')
  vi.spyOn(VarnelSheet, 'options').mockImplementation(async ({ options }) => options.at(-1)!.value)
  vi.spyOn(VarnelSheet, 'confirm').mockResolvedValue(true)
  const saidAfter = async () => {
    await inNoTime(chat.actions.openMenu)
    return toast.mock.lastCall?.[0]
  }
  server.next(`${base}/blocks`, { drop: 'answer', times: 4 })
  expect([await saidAfter(), chat.state.value?.isBlocked]).toEqual(['Blocked', true])
  server.next(`${base}/blocks`, { drop: 'request', times: 4 })
  expect([await saidAfter(), chat.state.value?.isBlocked]).toEqual([expect.stringContaining('not sure'), true])
  expect([await saidAfter(), chat.state.value?.isBlocked]).toEqual(['Unblocked', false])
})

it('reports what the other has written, and blocks them if the reader wishes', async () => {
  const chat = await openLoaded('shen-du')
  const chooseAll = async () => chat.actions.reportable.map(({ messageId }) => messageId)
  vi.spyOn(VarnelSheet, 'show').mockImplementation(chooseAll as never)
  vi.spyOn(VarnelSheet, 'options').mockImplementation(
    async ({ options }) => (options.find(({ label }) => /^report/i.test(label)) ?? options[0]!).value,
  )
  vi.spyOn(VarnelSheet, 'confirm').mockResolvedValue(true)
  await chat.actions.openMenu()
  const reports = server.state.reports.of(server.state.accounts.byId(testReader.userId)!)
  expect([reports.length, chat.state.value?.isBlocked]).toEqual([1, true])
})
