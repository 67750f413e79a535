import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { works } from '../../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import type { ReaderExplainRequest } from '../../../api/reader/explain-request'
import { inNoTime, signInTestReader, startTestDevice } from '../../../common/test-device'
import { ReaderExplainSession } from './explain-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const path = '/api/v1/reader/explanations'
const work = works().find(({ access }) => access === 'free')!
const scope = { chapterId: work.chapters()[0]!.id, locale: 'en', mode: 'source' } as const
const request: ReaderExplainRequest = {
  ...scope,
  workId: work.id,
  paragraphs: [{ paragraphIndex: 0, contentHash: '' }],
  startOffset: 0,
  endOffset: 2,
  selectedText: 'ab',
}

let server: LocalServer
let session: ReaderExplainSession
const page = Object.assign(new EventTarget(), { hidden: false })

beforeEach(async () => {
  vi.stubGlobal('document', page)
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  session = new ReaderExplainSession()
})
afterEach(() => {
  session.dispose()
  vi.useRealTimers()
})

const phase = () => session.shown.value?.phase
const asked = () => server.log.filter((entry) => entry.method === 'POST' && entry.path.startsWith(path)).length
/** Lets the server's work end, and the reader's patience with it. */
const letTimePass = (ms: number) => vi.setSystemTime(Date.now() + ms)

it('finds the answer that came while the phone lay aside, without asking for another one', async () => {
  server.next(path, { drop: 'answer' })
  session.open(request)
  await vi.waitFor(() => expect(asked()).toBeGreaterThan(0))
  // Nothing was heard in all the time: not even whether the server has begun.
  server.next(path, { times: 'always', drop: 'request' })
  await inNoTime(() => vi.waitFor(() => expect(phase()).toBe('unavailable')))
  letTimePass(600_000)
  server.recover()
  page.dispatchEvent(new Event('visibilitychange'))
  await vi.waitFor(() => expect(phase()).toBe('ready'), { timeout: 5000 })
  expect(server.state.explanations.size).toBe(1)
  expect(session.records.of(scope)).toMatchObject([{ selectedText: 'ab', mine: true }])
})

it('opens an answer again at once, and forgets it everywhere when it is deleted', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  session.open(request)
  await vi.waitFor(() => expect(asked()).toBe(1))
  letTimePass(3000)
  await vi.waitFor(() => expect(phase()).toBe('ready'), { timeout: 5000 })
  session.close()
  // Its sheet is still sliding away.
  expect(phase()).toBe('ready')
  session.open(request)
  expect([phase(), asked()]).toEqual(['ready', 1])
  await session.records.load(scope, 'v1')
  const [record] = session.records.of(scope)
  session.reopen(record!)
  expect([phase(), session.shown.value?.words]).toEqual(['ready', 'ab'])

  expect(await session.sendFeedback(false, 'wrong', 'no')).toBe(true)
  expect(session.verdict.value).toBe(false)
  expect(server.log.find((entry) => entry.path.endsWith('/feedback'))?.body).toMatchObject({ verdict: 'problem' })
  await Promise.all([session.delete(), session.delete()])
  expect(session.records.of(scope)).toEqual([])
  await session.records.load(scope, 'v2')
  expect(session.records.of(scope)).toEqual([])
})

it('forgets a deleted answer also where earlier ones could not be read', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  server.next('/api/v1/reader/chapters', { status: 400 })
  await session.records.load(scope, 'v1')
  session.open(request)
  await vi.waitFor(() => expect(asked()).toBe(1))
  letTimePass(3000)
  await vi.waitFor(() => expect(session.records.of(scope)).toHaveLength(1), { timeout: 5000 })
  await session.delete()
  expect(session.records.of(scope)).toEqual([])
})

it('asks again which answers went with a deleted one, also while their list is on its way', async () => {
  const asked = () => server.log.filter(({ path }) => path.startsWith('/api/v1/reader/chapters')).length
  await Promise.all([session.records.load(scope, 'v1'), session.records.remove('gone')])
  expect(asked()).toBe(2)
})

it.each([
  [429, 'explain_quota_exceeded', { reason: 'user_daily_free_uses' }, 'dailyLimit', undefined],
  [429, 'explain_quota_exceeded', {}, 'unavailable', true],
  [409, 'explain_content_changed', {}, 'contentChanged', undefined],
  [403, 'rights_not_available', {}, 'unavailable', false],
] as const)('says why there is no answer: %s %s %o', async (status, code, params, expected, canRetry) => {
  server.next(path, { times: 'always', status, code, params })
  session.open(request)
  await vi.waitFor(() => expect(phase()).toBe(expected), { timeout: 10_000 })
  expect(session.shown.value?.canRetry).toBe(canRetry)
})
