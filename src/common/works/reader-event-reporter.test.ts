/*
 * Checks the reporter against a local server by counting the requests logged for the events path.
 * Every test starts with a new server and a signed-in reader, so the counts begin at zero and add
 * up within a test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { find } from '../../core/registry'
import { signInTestReader, startTestDevice } from '../test-device'
import { type ReaderEventReporter, readerEventReporter } from './reader-event-reporter'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const path = '/api/v1/reader/events'
const batch = { requestId: 'r1', locale: 'en', workIds: ['a', 'b'], offset: 20 }
let server: LocalServer
let reporter: ReaderEventReporter

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  reporter = find(readerEventReporter)
})

const told = () => server.log.filter((request) => request.path === path).length

it('tells once that a work was seen, and every time that it was taken up', async () => {
  // Position counts from 1 over all pages: offset 20 + index 1 + 1 = 22.
  const work = reporter.attributionOf('b', batch)
  expect(work?.position).toBe(22)
  // The key is remembered before anything is awaited, so the second of two simultaneous calls
  // already finds it.
  await Promise.all([reporter.reportSeen(work), reporter.reportSeen(work)])
  expect(told()).toBe(1)
  await reporter.reportClick(work)
  await reporter.reportClick(work)
  expect(told()).toBe(3)
  resetAccountScopedSessions()
  await reporter.reportSeen(work)
  expect(told()).toBe(4)
  // Another reader's id makes a new key, but the event is dropped because that reader isn't signed
  // in.
  await reporter.reportSeen(work && { ...work, userId: 'another' })
  expect([told(), reporter.attributionOf('c', batch)]).toEqual([4, null])
})

it('tries once more when the server is to blame, and not when the event is', async () => {
  const work = reporter.attributionOf('a', batch)
  // A 503 is followed by a second request, a 422 by none: 2, then 3 in all.
  server.next(path, { status: 503 })
  await reporter.reportClick(work)
  expect(told()).toBe(2)
  server.next(path, { status: 422 })
  await reporter.reportClick(work)
  expect(told()).toBe(3)
})
