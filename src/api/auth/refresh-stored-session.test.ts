/*
 * Checks how a stored session gets new tokens, with real storage and HTTP clients over an
 * in-memory device and a local server. Each simulated tab has its own storage object and client,
 * but all tabs of a test share one device and one server. A test signs in by saving tokens, shifts
 * the clock or changes server or storage, and then counts the refresh requests in the server's
 * log. The last group checks that incomplete token answers are refused.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { LocalStorageService } from '../../core/storage/local-storage-service'
import { memoryDevice } from '../../core/storage/memory-device'
import { ApiClient } from '../../net/api-client'
import { HttpRequestSuperseded } from '../../net/http-failures'
import type { HttpUtil } from '../../net/http-util'
import { testHttp } from '../../net/test-http'
import { provideTexts } from '../../text/provide-texts'
import { testReader } from '../test-account'
import { AuthApi } from './auth-api'
import { AuthToken, saveAuthTokenFrom } from './auth-token'
import { refreshStoredSession } from './refresh-stored-session'

const refreshPath = '/api/v1/auth/refresh'
const me = '/api/v1/auth/me'
const expired = vi.fn()
let server: LocalServer
let device: ReturnType<typeof memoryDevice>

/** One tab of the app: its own memory and client over the browser's one store. */
async function openTab(): Promise<{ storage: LocalStorageService; http: HttpUtil; refresh: () => Promise<boolean> }> {
  const storage = await LocalStorageService.open(device, 'beta.test')
  // Uses http before the line that creates it, which works because the function runs only later.
  // The two need each other: the client calls refresh for new tokens, and refresh sends its
  // request through that client.
  const refresh = () => refreshStoredSession(storage, storage, new AuthApi(http))
  const http: HttpUtil = testHttp(server.fetch, {
    tokenProvider: () => storage.accessToken,
    tokenExpiresAtProvider: () => storage.authExpiresAt,
    sessionIdentityProvider: () => storage.sessionIdentity,
    onTokenExpired: () => storage.clearAccessToken(),
    refreshAccessToken: refresh,
  })
  return { storage, http, refresh }
}

function signIn(storage: LocalStorageService): Promise<void> {
  // The user is added by hand because AuthToken reads the user ID from a nested user object.
  const tokens = { ...server.state.sessions.open(testReader.userId), user: { user_id: testReader.userId } }
  saveAuthTokenFrom(storage, AuthToken(tokens))
  // Waits for the tokens to be written, so that a tab opened afterwards finds them on the device.
  return storage.flushSecrets()
}

const refreshes = () => server.log.filter(({ path }) => path === refreshPath).length

beforeAll(async () => void (await provideTexts()))
beforeEach(() => {
  server = createLocalServer()
  device = memoryDevice()
  ApiClient.sessionExpiredHandler = expired
})
afterEach(() => {
  ApiClient.sessionExpiredHandler = null
  vi.useRealTimers()
  vi.clearAllMocks()
})

describe('the stored session', () => {
  it('gets new tokens once for two requests in each of two tabs', async () => {
    const first = await openTab()
    await signIn(first.storage)
    // Opened only after the sign-in, so that it starts with the stored tokens.
    const second = await openTab()
    // Moves the clock on by one hour, past the life of the access token. Only Date is faked;
    // timers keep running, so requests that wait on them still finish.
    vi.useFakeTimers({ now: Date.now() + 3600_000, toFake: ['Date'] })
    const answers = await Promise.all([first, first, second, second].map(({ http }) => http.get(me)))
    expect(answers.map((answer) => (answer as { user_id: string }).user_id)).toEqual(Array(4).fill(testReader.userId))
    // Four requests led to one refresh, and both tabs ended up with the same new access token.
    expect([refreshes(), first.storage.accessToken]).toEqual([1, second.storage.accessToken])
  })

  it('serves as the server says when the device has its clock ahead', async () => {
    const { storage, http } = await openTab()
    const tokens = { ...server.state.sessions.open(testReader.userId), user: { user_id: testReader.userId } }
    // Five minutes ago, as a new token looks to a device whose clock runs ahead. Such an expiry is
    // stored as empty, so the token is used and not refreshed beforehand.
    const past = new Date(Date.now() - 300_000).toISOString()
    saveAuthTokenFrom(storage, AuthToken({ ...tokens, expires_at: past }))
    expect(await http.get(me)).toMatchObject({ user_id: testReader.userId })
    expect(refreshes()).toBe(0)
    // The server now refuses the access token, so the next request can succeed only with new ones.
    server.state.sessions.revokeAccess()
    expect(await http.get(me)).toMatchObject({ user_id: testReader.userId })
  })

  it('is left alone when the reader signs out meanwhile', async () => {
    const { storage, refresh } = await openTab()
    await signIn(storage)
    // The delay leaves time to sign out while the answer is still on its way.
    server.next(refreshPath, { delayMs: 50 })
    const refreshed = refresh()
    // Signing out before the request has reached the server would test a different case.
    await vi.waitFor(() => expect(refreshes()).toBe(1), { interval: 1 })
    storage.clearAuthToken()
    await expect(refreshed).rejects.toBeInstanceOf(HttpRequestSuperseded)
    expect(storage.hasStoredSession).toBe(false)
  })

  it('ends when its refresh token has run out', async () => {
    const { storage, refresh } = await openTab()
    // With nothing stored there is no session to end, so the result is false and no expiry is
    // reported.
    expect(await refresh()).toBe(false)
    expect(expired).not.toHaveBeenCalled()
    await signIn(storage)
    // Forty days on, the refresh token is over too. The device decides this by itself: no refresh
    // request is logged, the session is cleared and its end is reported once.
    vi.useFakeTimers({ now: Date.now() + 40 * 24 * 3600_000, toFake: ['Date'] })
    expect(await refresh()).toBe(false)
    expect([expired.mock.calls.length, storage.hasStoredSession, refreshes()]).toEqual([1, false, 0])
  })

  it('never takes the tokens of another account', async () => {
    const { storage, refresh } = await openTab()
    await signIn(storage)
    // Only the stored user ID changes, while the tokens still belong to the test reader. The
    // answer then names a different account and is refused, and the stored ID stays.
    storage.setString('auth.user_id', 'user-9')
    await expect(refresh()).rejects.toMatchObject({ code: 'unknown_error' })
    expect(storage.userId).toBe('user-9')
  })
})

describe('a token answer', () => {
  // Complete but for its last time, which is no date. The case with an empty refresh token builds
  // on it and is still reported for that token, the earlier of the two faults.
  const answer = {
    access_token: 'a',
    expires_at: '2099-01-01T00:00:00Z',
    refresh_token: 'r',
    refresh_expires_at: 'soon',
  }

  it.each([
    [{}, '响应缺少 access_token'],
    [{ ...answer, refresh_token: '' }, '响应缺少 refresh_token'],
    [answer, '响应字段 refresh_expires_at 格式无效'],
  ])('%j is refused', (json, message) => expect(() => AuthToken(json)).toThrow(message))
})
