import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import '../../common/age-band/age-band-flow'
import { homeQuestion } from '../../api/home/first-words'
import { testReader } from '../../api/test-account'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { provide } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { pageModule } from '../../navigation/route'
import { type ClientRuntimeApi, clientRuntimeApi } from '../../net/client-runtime-api'
import { ClientEnvironmentException } from '../../net/http-failures'
import { httpUtil } from '../../net/http-util'
import { memoryResponseCache, testHttp } from '../../net/test-http'
import { SplashController } from './splash-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const refreshPath = '/api/v1/auth/refresh'
let server: LocalServer
let storage: LocalStorageService

beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, {
    '/splash': async () => ({ default: pageModule({ page: () => null, controller: () => new SplashController() }) }),
  })
  provide(clientRuntimeApi, { verify } as unknown as ClientRuntimeApi)
  await signInTestReader(storage)
  void navigator.replaceAll('/splash')
})

const verify = vi.fn(async () => {})
const start = () => new SplashController().checkSession()

it('asks for the age that the server does not know, over the main page', async () => {
  const ageBand = { status: 'unknown', source: null, question_pending: true, self_change_allowed_to: [] }
  server.state.accounts.change(testReader.userId, { ageBand })
  await start()
  await vi.waitFor(() => expect(navigator.top.peek()?.kind).toBe('sheet'))
  expect(navigator.currentRoute).toBe('/')
})

it('leaves tokens alone that still serve, so that a reload at this moment signs nobody out', async () => {
  await start()
  expect([navigator.currentRoute, server.log.some(({ path }) => path === refreshPath)]).toEqual(['/', false])
})

it('opens the app on what the device has kept when there is no network, with an old token as well', async () => {
  verify.mockRejectedValueOnce(new ClientEnvironmentException('unavailable'))
  storage.clearAccessToken()
  await start()
  expect([navigator.currentRoute, storage.hasStoredSession]).toEqual(['/', true])
})

it('lets guests read on who have been here before, also when the server can’t be reached', async () => {
  storage.clearAuthToken()
  void navigator.replaceAll('/splash')
  const http = provide(httpUtil, testHttp(server.fetch, { responseCache: memoryResponseCache() }))
  await http.get(homeQuestion.path, homeQuestion.options)
  verify.mockRejectedValueOnce(new ClientEnvironmentException('unavailable'))
  await start()
  expect(navigator.currentRoute).toBe('/')
})

it('offers another try whatever went wrong, a mistake of the program included', async () => {
  verify.mockRejectedValueOnce(new TypeError('no such header'))
  const controller = new SplashController()
  await expect(controller.checkSession()).rejects.toThrow('no such header')
  expect(controller.errorMessage.value).toBe('That didn’t work. Try again later.')
  await controller.checkSession()
  expect(navigator.currentRoute).toBe('/')
})

it.each([
  ['refuses the session', 401, false],
  ['is in trouble', 503, true],
])('opens the app also when the server %s', async (_, status, keepsSession) => {
  storage.clearAccessToken()
  server.next(refreshPath, { status: status as 401 })
  await start()
  expect([navigator.currentRoute, storage.hasStoredSession]).toEqual(['/', keepsSession])
})

it('opens the app for somebody who signed in meanwhile', async () => {
  storage.clearAccessToken()
  server.next(refreshPath, { delayMs: 20 })
  const started = start()
  await vi.waitFor(() => expect(server.log.at(-1)?.path).toBe(refreshPath), { interval: 1 })
  const tokens = { accessToken: 'a', expiresAt: '', refreshToken: 'r', refreshExpiresAt: '' }
  storage.saveAuthToken({ userId: 'user-9', ...tokens })
  await started
  expect([navigator.currentRoute, storage.accessToken]).toEqual(['/', 'a'])
})

it('opens the app on what the device has kept when the server takes its time', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  storage.clearAccessToken()
  server.next(refreshPath, { delayMs: 10_000 })
  void navigator.replaceAll('/')
  const controller = await openTestPage<SplashController>('/splash')
  await vi.advanceTimersByTimeAsync(1000)
  expect(navigator.currentRoute).toBe('/')
  await vi.advanceTimersByTimeAsync(10_000)
  vi.useRealTimers()
  expect([controller.isClosed, navigator.pages.length, storage.hasStoredSession]).toEqual([true, 1, true])
})
