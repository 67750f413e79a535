import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { works } from '../../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import { inNoTime, signInTestReader, startTestDevice } from '../../../common/test-device'
import { ReaderRetranslationSession } from './retranslation-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const work = works().find(({ access, language }) => access === 'free' && language === 'en')!
const chapterId = work.chapters()[0]!.id
const rangeFrom = (paragraphStart: number) => ({
  chapterId,
  locale: 'en',
  sourceVersion: 1,
  paragraphStart,
  paragraphEnd: paragraphStart,
  isCut: false,
})

let server: LocalServer
let session: ReaderRetranslationSession

beforeEach(async () => {
  vi.stubGlobal('document', new EventTarget())
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  vi.useFakeTimers({ toFake: ['Date'] })
  session = new ReaderRetranslationSession()
})
afterEach(() => {
  session.dispose()
  vi.useRealTimers()
})

const phase = () => session.flow.value?.phase
const until = (wanted: string) => vi.waitFor(() => expect(phase()).toBe(wanted), { timeout: 10_000 })

async function translate(paragraph: number) {
  session.open(rangeFrom(paragraph), null)
  void session.submit('')
  await vi.waitFor(() => expect(session.flow.value?.shown).not.toBeNull(), { timeout: 5000 })
  vi.setSystemTime(Date.now() + 5000)
  await until('ready')
}

it('spends one round on a request whose answers get lost', async () => {
  const path = `/api/v1/reader/chapters/${chapterId}/retranslations`
  server.next(path, { times: 'always', drop: 'answer' })
  session.open(rangeFrom(0), null)
  await inNoTime(() => Promise.all([session.submit('kindly'), session.submit('kindly')]))
  expect(phase()).toBe('error')
  server.recover()
  void session.retry()
  await vi.waitFor(() => expect(session.flow.value?.shown).not.toBeNull(), { timeout: 5000 })
  expect(server.state.variants.size).toBe(1)
})

it('says that a wish has arrived only once the server has it, also when the sheet has closed', async () => {
  const path = `/api/v1/reader/chapters/${chapterId}/retranslations`
  const onArrived = vi.fn()
  server.next(path, { times: 'always', drop: 'request' })
  session.open(rangeFrom(0), null)
  const sending = session.submit('kindly', onArrived)
  session.close()
  await inNoTime(() => sending)
  expect(onArrived).not.toHaveBeenCalled()
  server.recover()
  session.open(rangeFrom(0), null)
  void session.submit('kindly', onArrived)
  session.close()
  await vi.waitFor(() => expect(onArrived).toHaveBeenCalledOnce())
})

it('loads the rounds of a passage again when that has failed, and asks for no other translation', async () => {
  await translate(0)
  session.close()
  await translate(1)
  session.close()
  server.next('/api/v1/reader/retranslations', { times: 'always', status: 500 })
  session.open(rangeFrom(0), null)
  await until('error')
  server.recover()
  await session.retry()
  expect([phase(), session.flow.value?.shown?.paragraphStart, server.state.variants.size]).toEqual(['ready', 0, 2])
})

it('keeps a choice that is answered after the sheet has closed, but not after the account has gone', async () => {
  await translate(0)
  const { variantId } = session.flow.value!.shown!
  const adoption = session.adopt()
  expect(await session.adopt()).toBe(false)
  session.close()
  await adoption
  expect(session.choices.of(chapterId, 'en')?.selections).toMatchObject([{ variantId }])
  session.open(rangeFrom(0), null)
  await until('ready')
  const late = session.restore()
  session.reset()
  await late
  expect(session.choices.of(chapterId, 'en')).toBeNull()
})
