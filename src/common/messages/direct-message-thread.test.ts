import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { chancesOf, idOf } from '../../../server/library/ids'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { ReaderDirectMessageApi } from '../../api/messages/reader-direct-message-api'
import { testHttp } from '../../net/test-http'
import { provideTexts } from '../../text/provide-texts'
import { DirectMessageHistory } from './direct-message-history'
import { DirectMessageOutbox } from './direct-message-outbox'
import { DirectMessagePictures } from './direct-message-pictures'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', () => ({ askBeforeUnload: () => () => {} }))

const [linWan, zhou] = ['lin-wan', 'zhou-buyi'].map((name) => idOf('person', name)) as [string, string]
const base = '/api/v1/reader/direct-messages'

/** As much of a JPEG as tells its size. */
const jpeg = Uint8Array.of(0xff, 0xd8, 0xff, 0xc0, 0, 17, 8, 1, 224, 2, 128, ...new Array<number>(30).fill(0))

class LineBroke extends TypeError {}

let server: LocalServer
let chance: () => number
/** Of all requests and of all answers, how many get lost; the others take up to some seconds. */
let losses: number

async function badLine(request: Request): Promise<Response> {
  const slowly = () => new Promise((resolve) => setTimeout(resolve, chance() * losses * 20_000))
  const lose = () => {
    if (chance() < losses) throw new LineBroke('connection lost')
  }
  await slowly()
  lose()
  const answer = await server.fetch(request)
  await slowly()
  lose()
  return answer
}

function threadOf(userId: string, peerId: string) {
  const tokenProvider = () => server.state.sessions.open(userId).access_token
  const api = new ReaderDirectMessageApi(testHttp(badLine, { tokenProvider }))
  const history = new DirectMessageHistory(api, peerId, () => {})
  const outbox = new DirectMessageOutbox(api, peerId, history, new DirectMessagePictures(api))
  const refresh = () => history.refresh().catch(() => {})
  return { history, outbox, refresh, texts: () => history.messages.value.map(({ text }) => text) }
}

type Thread = ReturnType<typeof threadOf>
let [mine, theirs]: Thread[] = []

beforeEach(async () => {
  vi.useFakeTimers({ now: new Date('2026-03-01T10:00:00Z') })
  await provideTexts('en')
  server = createLocalServer()
  chance = chancesOf('a train in the mountains')
  losses = 0
  mine = threadOf(linWan, zhou)
  theirs = threadOf(zhou, linWan)
  await say(mine, 'Hello?')
  await say(theirs, 'Yes!')
  await refreshed(mine)
})
afterEach(() => void vi.useRealTimers())

const settle = async (ms = 100) => void (await vi.advanceTimersByTimeAsync(ms))

async function refreshed({ refresh }: Thread) {
  void refresh()
  await settle()
}

async function say(thread: Thread, text: string) {
  await refreshed(thread)
  void thread.outbox.sendText(text)
  await settle()
}

it('holds the same on both sides after an hour on a bad line, each message once', async () => {
  losses = 0.25
  const said: string[][] = [[], []]
  for (let second = 0; second < 3600; second += 5) {
    for (const [index, thread] of [mine!, theirs!].entries()) {
      void thread.refresh()
      for (const message of thread.outbox.messages.value) void thread.outbox.retry(message)
      if (chance() > 0.1) continue
      said[index]!.push(`${index} said ${said[index]!.length}`)
      void thread.outbox.sendText(said[index]!.at(-1)!)
    }
    await settle(5000)
  }
  losses = 0
  for (let round = 0; round < 20; round++) {
    for (const { outbox, refresh } of [mine!, theirs!]) {
      void refresh()
      for (const message of outbox.messages.value) void outbox.retry(message)
    }
    await settle(5000)
  }
  expect([mine!.outbox.messages.value, theirs!.outbox.messages.value]).toEqual([[], []])
  expect(mine!.texts()).toEqual(theirs!.texts())
  expect(said.flat().length).toBeGreaterThan(100)
  expect([...mine!.texts()].sort()).toEqual(['Hello?', 'Yes!', ...said.flat()].sort())
  const onAnotherDevice = threadOf(linWan, zhou)
  await refreshed(onAnotherDevice)
  const { history, texts } = onAnotherDevice
  while (history.older.value === 'more') {
    void history.loadOlder()
    await settle()
  }
  expect(texts()).toEqual(mine!.texts())
})

it('sends in the order in which was written, also when the first try gets lost', async () => {
  server.next(`${base}/messages`, { drop: 'answer' })
  for (const text of ['One', 'two', 'three']) void mine!.outbox.sendText(text)
  await settle(5000)
  expect(mine!.texts().slice(2)).toEqual(['One', 'two', 'three'])
})

it('sends nothing that was still in line when its reader left', async () => {
  server.next(`${base}/messages`, { drop: 'answer' })
  void mine!.outbox.sendText('One')
  void mine!.outbox.sendText('two')
  await settle()
  mine!.outbox.clear()
  await settle(60_000)
  await refreshed(theirs!)
  expect(theirs!.texts()).toEqual(['Hello?', 'Yes!', 'One'])
})

it('shows no longer what the other has taken back', async () => {
  await say(theirs!, 'Forget it #recalled')
  await refreshed(mine!)
  expect(mine!.texts().at(-1)).toBe('Forget it #recalled')
  await settle(60_000)
  await refreshed(mine!)
  expect(mine!.texts()).toEqual(['Hello?', 'Yes!', null])
})

it('keeps what did not go out until it is sent again or given up', async () => {
  const { outbox } = mine!
  losses = 1
  void outbox.sendText('One')
  void outbox.sendText('two')
  await settle(600_000)
  expect(outbox.messages.value.map(({ text, hasFailed }) => [text, hasFailed])).toEqual([
    ['One', true],
    ['two', true],
  ])
  losses = 0
  const [one, two] = outbox.messages.value
  outbox.discard(two!)
  void outbox.retry(one!)
  await settle()
  expect([outbox.messages.value, mine!.texts().at(-1)]).toEqual([[], 'One'])
})

it('gives a refused text back to the field, unless something else stands there', async () => {
  const { outbox } = mine!
  server.next(`${base}/messages`, { status: 400, code: 'dm_text_invalid', times: 2 })
  void outbox.sendText('Bad')
  await settle()
  expect([outbox.draft.value, outbox.messages.value, outbox.trouble.value?.isKept]).toEqual(['Bad', [], false])
  void outbox.sendText('Bad')
  outbox.draft.value = 'Something else'
  await settle()
  expect([outbox.draft.value, outbox.messages.value[0]?.hasFailed]).toEqual(['Something else', true])
})

it('leaves a text where it was written while the other has to answer first, and sends it once', async () => {
  const stranger = threadOf(idOf('person', 'newcomer'), zhou)
  await say(stranger, 'Hello')
  await refreshed(stranger)
  const { outbox } = stranger
  outbox.draft.value = 'Hello?'
  void outbox.sendText('Hello?')
  expect([outbox.draft.value, outbox.messages.value.map(({ isStillTyped }) => isStillTyped)]).toEqual([
    'Hello?',
    [true],
  ])
  await settle()
  expect([outbox.draft.value, outbox.messages.value, stranger.texts()]).toEqual(['Hello?', [], ['Hello']])
  losses = 1
  for (const text of ['Hello?', 'Hello there']) {
    void outbox.sendText(text)
    await vi.advanceTimersByTimeAsync(300_000)
  }
  expect(outbox.messages.value.map(({ text }) => text)).toEqual(['Hello there'])
  losses = 0
  await say(threadOf(zhou, idOf('person', 'newcomer')), 'Hi')
  void outbox.sendText('Hello?')
  await settle()
  expect([outbox.draft.value, stranger.texts()]).toEqual(['', ['Hello', 'Hello?']])
})

it('uploads a picture again that the server no longer has', async () => {
  const picture = { bytes: jpeg, type: 'image/jpeg', width: 640, height: 480 } as const
  server.next(`${base}/messages`, { status: 400, code: 'dm_image_invalid' })
  void mine!.outbox.sendPicture(picture)
  await settle()
  const uploads = server.log.filter(({ path }) => path.endsWith('/images'))
  expect([uploads.length, mine!.history.messages.value.at(-1)?.image?.width]).toEqual([2, 640])
})

it('brings what came before the reader’s own message, and calls it read only then', async () => {
  await say(theirs!, 'Are you there?')
  void mine!.outbox.sendText('Hm')
  await settle()
  expect(mine!.texts()).toEqual(['Hello?', 'Yes!', 'Hm'])
  void mine!.history.markRead()
  await settle()
  expect(mine!.history.state.value!.lastReadSeq).toBe(2)
  await refreshed(mine!)
  expect(mine!.texts()).toEqual(['Hello?', 'Yes!', 'Are you there?', 'Hm'])
})
