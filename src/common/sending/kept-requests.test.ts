import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { BackendApiError } from '../../net/backend-api-error'
import { Failure } from '../../platform/failure'
import { inNoTime, signInTestReader, startTestDevice } from '../test-device'
import { KeptRequests } from './kept-requests'

let storage: LocalStorageService
const paid = new Map<string, number>()
let status = 200
const settled = vi.fn()

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  storage = await startTestDevice(createLocalServer().fetch)
  await signInTestReader(storage)
  paid.clear()
  settled.mockReset()
  status = 200
})

/** The server does it whatever it answers, unless it refuses. */
const start = () =>
  new KeptRequests<number, number>('test', {
    isKnown: (request) => typeof request === 'number',
    send: async (amount, key) => {
      if (status < 400 || status >= 500) paid.set(key, amount)
      if (status !== 200) throw new BackendApiError({ code: 'x', message: '', httpStatus: status })
      return amount
    },
    onSettled: (sent, amount) => settled(sent.end, amount),
  })

it('goes on after a restart with what has no answer, and takes no other one for the same thing', async () => {
  status = 0
  const first = start()
  expect((await inNoTime(() => first.run('work', 60)))?.end).toBe('unknown')
  expect([first.openFor('work'), first.openFor('other')]).toEqual([60, null])
  expect(await first.run('work', 200)).toBeNull()
  status = 200
  const next = start()
  await vi.waitFor(() => expect(settled).toHaveBeenCalledWith('done', 60))
  expect([[...paid.values()], next.openFor('work')]).toEqual([[60], null])
  expect((await next.run('work', 200))?.end).toBe('done')
  expect([...paid.values()]).toEqual([60, 200])
})

it('keeps it open while the server only turns a try away, and for who has signed out', async () => {
  status = 0
  await inNoTime(() => start().run('work', 60))
  status = 429
  storage.clearAuthToken()
  const next = start()
  expect([next.openFor('work'), settled.mock.calls]).toEqual([null, []])
  await signInTestReader(storage)
  await vi.waitFor(() => expect(next.openFor('work')).toBe(60))
  expect(settled).not.toHaveBeenCalled()
})

it('goes on for who signs out and in again while it waits for a better line', async () => {
  status = 0
  const requests = start()
  await inNoTime(() => requests.run('work', 60))
  status = 200
  storage.clearAuthToken()
  await signInTestReader(storage)
  await vi.waitFor(() => expect(requests.openFor('work')).toBeNull())
})

it('waits for its own reader when they leave before it does', async () => {
  const running = start().run('work', 60)
  storage.clearAuthToken()
  expect([(await running)?.end, paid.size]).toEqual(['unknown', 0])
  await signInTestReader(storage)
  await vi.waitFor(() => expect([...paid.values()]).toEqual([60]))
})

it('lets go after a day, and says so', async () => {
  status = 0
  await inNoTime(() => start().run('work', 60))
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 25 * 60 * 60 * 1000)
  const next = start()
  await inNoTime(() => vi.waitFor(() => expect(settled).toHaveBeenCalledWith('unknown', 60), { timeout: 60_000 }))
  expect(next.openFor('work')).toBeNull()
})

it('sends nothing that is damaged or of another version, and says so once', async () => {
  const kept = {
    work: null,
    other: { request: 60 },
    later: { key: 'a', request: { amount: 60 } },
    sound: { key: 'b', request: 60 },
  }
  storage.setString(storage.accountKey('kept.test'), JSON.stringify(kept))
  const requests = start()
  await vi.waitFor(() => expect(settled).toHaveBeenCalledWith('done', 60))
  start()
  expect((await requests.run('later', 5))?.end).toBe('done')
  expect([[...paid.values()], vi.mocked(console.warn).mock.calls.length]).toEqual([[60, 5], 1])
  expect(storage.getString(storage.accountKey('kept.test'))).toBeNull()
  expect(storage.getString(storage.accountKey('kept.test.aside'))).toContain('{"amount":60}')
})

it('sends nothing that the device cannot keep', async () => {
  vi.spyOn(storage, 'recordSaved').mockRejectedValue(new Failure('full'))
  const requests = start()
  expect((await requests.run('work', 60))?.end).toBe('refused')
  expect([paid.size, requests.openFor('work')]).toEqual([0, null])
})
