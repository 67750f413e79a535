import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../server/local-server'
import { ReaderHighlightApi } from '../api/reader/reader-highlight-api'
import { testReader } from '../api/test-account'
import { fetchTransport } from '../platform/http-fetch'
import { provideTexts } from '../text/provide-texts'
import { BackendApiError } from './backend-api-error'
import { ClientRuntimeApi } from './client-runtime-api'
import { HttpAuthMode } from './http-auth-mode'
import { HttpError, HttpRequestSuperseded } from './http-failures'
import type { HttpOptions } from './http-options'
import { HttpUtil } from './http-util'
import { memoryResponseCache, testHttp } from './test-http'

beforeAll(async () => void (await provideTexts()))

const work = '/api/v1/reader/works/lamp-river'
const me = '/api/v1/auth/me'

let server: LocalServer
/** What local storage would hold. */
let session: { user: string; token: string | null; expiresAt: Date | null; refreshToken: string }
let signedOut: number

function signIn(userId: string = testReader.userId) {
  const tokens = server.state.sessions.open(userId)
  session = { user: userId, token: tokens.access_token, expiresAt: null, refreshToken: tokens.refresh_token }
}

function createClient(options: Partial<HttpOptions> = {}): HttpUtil {
  const environment = { channel: 'beta', storageNamespace: 'beta.1' }
  const client = testHttp(server.fetch, {
    runtimeApi: new ClientRuntimeApi(testHttp(server.fetch), environment),
    responseCache: memoryResponseCache(),
    tokenProvider: () => session.token,
    tokenExpiresAtProvider: () => session.expiresAt,
    sessionIdentityProvider: () => session.user,
    onUnauthorized: () => signedOut++,
    refreshAccessToken: async () => {
      const answer = await client.post('/api/v1/auth/refresh', {
        authMode: HttpAuthMode.none,
        data: { refresh_token: session.refreshToken },
      })
      const tokens = answer as { access_token: string; refresh_token: string }
      Object.assign(session, { token: tokens.access_token, expiresAt: null, refreshToken: tokens.refresh_token })
      return true
    },
    ...options,
  })
  return client
}

const sent = (path: string) => server.log.filter((request) => request.path === path)
const failureOf = (request: Promise<unknown>) =>
  request.then(
    () => expect.unreachable(),
    (thrown: unknown) => thrown,
  )

beforeEach(() => {
  vi.useFakeTimers()
  server = createLocalServer()
  session = { user: 'anonymous', token: null, expiresAt: null, refreshToken: '' }
  signedOut = 0
})
afterEach(() => vi.useRealTimers())

describe('tokens', () => {
  it('lets all requests that find the token expired share one refresh', async () => {
    signIn()
    session.expiresAt = new Date(Date.now() - 1)
    const http = createClient()
    const answers = await Promise.all([http.get(me), http.get(me), http.post('/api/v1/auth/none').catch(() => null)])
    expect(answers[0]).toMatchObject({ user_id: testReader.userId })
    expect(sent('/api/v1/auth/refresh')).toHaveLength(1)
  })

  it('refreshes a rejected token and sends the request once more', async () => {
    signIn()
    server.state.sessions.revokeAccess()
    expect(await createClient().get(me)).toMatchObject({ user_id: testReader.userId })
    expect(sent(me).map(({ status }) => status)).toEqual([401, 200])
  })

  it('sends a wrong confirmation once', async () => {
    signIn()
    const data = { confirmation: 'delete_account', current_password: 'wrong' }
    const account = '/api/v1/auth/account'
    expect(await failureOf(createClient().delete(account, { data }))).toMatchObject({ status: 401 })
    expect([sent(account).length, sent('/api/v1/auth/refresh').length]).toEqual([1, 0])
  })

  it('takes the token that another request has fetched meanwhile', async () => {
    signIn()
    server.state.sessions.revokeAccess()
    server.next(me, { delayMs: 100 })
    const http = createClient()
    const answer = http.get(me)
    await vi.advanceTimersByTimeAsync(50)
    const fresh = server.state.sessions.open(testReader.userId)
    session.token = fresh.access_token
    await vi.advanceTimersByTimeAsync(100)
    await answer
    expect(sent('/api/v1/auth/refresh')).toHaveLength(0)
  })

  it('reports a session that even a new token does not save', async () => {
    signIn()
    server.next(me, { status: 401, times: 'always' })
    expect(await failureOf(createClient().get(me))).toMatchObject({ status: 401 })
    expect([sent(me).length, signedOut]).toEqual([2, 1])
  })

  it('sends nothing that needs a token without one', async () => {
    const http = createClient({ refreshAccessToken: undefined })
    expect(await failureOf(http.get(me))).toMatchObject({ status: 401, data: { error: { code: 'unauthorized' } } })
    expect([sent(me).length, signedOut]).toEqual([0, 1])
  })

  it('drops a post of a page whose token has expired, unless it may refresh', async () => {
    signIn()
    session.expiresAt = new Date(0)
    const http = createClient()
    const isCurrent = () => true
    expect(await failureOf(http.post('/api/v1/auth/none', { isCurrent }))).toBeInstanceOf(HttpRequestSuperseded)
    expect(sent('/api/v1/auth/refresh')).toHaveLength(0)
    expect(await failureOf(http.post('/api/v1/auth/none', { isCurrent, refreshGuardedAuth: true }))).toMatchObject({
      status: 404,
    })
    expect(sent('/api/v1/auth/refresh')).toHaveLength(1)
  })

  it('lets a request without credentials pass the guard of its page', async () => {
    const data = { refresh_token: 'unknown' }
    const request = createClient().post('/api/v1/auth/refresh', {
      authMode: HttpAuthMode.none,
      data,
      isCurrent: () => true,
    })
    expect(await failureOf(request)).toMatchObject({ status: 401 })
    expect(signedOut).toBe(0)
  })
})

describe('late answers', () => {
  it.each([
    ['the account changed', () => signIn('user-2')],
    ['the page closed', () => Object.assign(session, { refreshToken: 'closed' })],
  ])('are dropped, and not cached, when %s', async (_case, change) => {
    signIn()
    server.next(me, { delayMs: 100 })
    const http = createClient()
    const answer = failureOf(http.get(me, { isCurrent: () => session.refreshToken !== 'closed' }))
    await vi.advanceTimersByTimeAsync(50)
    change()
    await vi.advanceTimersByTimeAsync(100)
    expect(await answer).toBeInstanceOf(HttpRequestSuperseded)
    session.user = testReader.userId
    expect(http.peek(me)).toBeNull()
  })
})

it('hands an answer that was asked for ahead to the first who asks, in the language it was asked in', async () => {
  let locale = 'en'
  const http = createClient({ localeProvider: () => locale, anonymousContentLocaleProvider: () => locale })
  const ask = () => http.publicGet(work)
  await http.askAhead(work, { authMode: HttpAuthMode.none })
  await ask()
  expect(sent(work)).toHaveLength(1)
  await http.askAhead(work, { authMode: HttpAuthMode.none })
  locale = 'de'
  await ask()
  expect(sent(work).map(({ query }) => query.locale)).toEqual(['en', 'en', 'de'])
})

describe('a server that is being updated', () => {
  it.each([
    ['0', 1],
    ['120', 10],
    ['soon', 2],
    [undefined, 2],
  ])('with retry-after %s is asked again after %d s', async (retryAfter, seconds) => {
    server.next(work, { status: 503, body: 'html', retryAfter })
    const answer = createClient().publicGet(work)
    await vi.advanceTimersByTimeAsync(seconds * 1000 - 1)
    expect(sent(work)).toHaveLength(1)
    await vi.advanceTimersByTimeAsync(1)
    expect(await answer).toMatchObject({ title: '灯河夜话' })
  })

  it('is given up after thirty seconds of waiting', async () => {
    server.next(work, { status: 502, body: 'html', times: 'always' })
    const failure = failureOf(createClient().publicGet(work))
    await vi.advanceTimersByTimeAsync(60_000)
    expect(await failure).toMatchObject({ status: 502, data: { error: { code: 'service_unavailable' } } })
    expect(sent(work)).toHaveLength(16)
  })

  it('is not asked again when it refused in its own words, nor for what is no read', async () => {
    server.next('/api/v1/', { status: 503, times: 'always' })
    const http = createClient({ runtimeApi: undefined })
    expect(await failureOf(http.publicGet(work))).toMatchObject({ data: { error: { message: '服务暂时不可用' } } })
    server.recover()
    server.next('/api/v1/', { status: 503, body: 'html', times: 'always' })
    expect(await failureOf(http.post('/api/v1/auth/login', { authMode: HttpAuthMode.none }))).toMatchObject({
      status: 503,
    })
    expect(server.log).toHaveLength(2)
  })
})

describe('a lost connection', () => {
  it('is tried once more for a read', async () => {
    server.next(work, { drop: 'request' })
    const answer = createClient().publicGet(work)
    await vi.advanceTimersByTimeAsync(1000)
    expect(await answer).toMatchObject({ title: '灯河夜话' })
  })

  it('never repeats what may have had its effect', async () => {
    server.next('/api/v1/auth/login', { drop: 'answer' })
    expect(await failureOf(createClient().post('/api/v1/auth/login', { authMode: HttpAuthMode.none }))).toMatchObject({
      status: 0,
    })
    expect(sent('/api/v1/auth/login')).toHaveLength(1)
  })

  it('lets the cache answer until the server is back', async () => {
    const http = createClient()
    await http.publicGet(work)
    server.next('/', { drop: 'request', times: 'always' })
    for (const _request of ['whose connection breaks', 'that finds no server to ask which one it is']) {
      const reply = http.getReply(work, { authMode: HttpAuthMode.none })
      await vi.advanceTimersByTimeAsync(2000)
      expect(await reply).toMatchObject({ data: { title: '灯河夜话' }, cacheable: false })
      expect(http.offlineSince.value).not.toBeNull()
    }
    server.recover()
    await http.publicGet(work)
    expect(http.offlineSince.value).toBeNull()
  })

  it('shows what a failed write may have changed, but takes it for no answer, also at the next start', async () => {
    signIn()
    const shelf = '/api/v1/reader/bookshelf'
    const values = new Map<string, string>()
    const start = () => createClient({ responseCache: memoryResponseCache(values) })
    const http = start()
    await http.get(shelf)
    server.next('/', { drop: 'request', times: 'always' })
    await failureOf(http.delete(`${shelf}/items/1`))
    const next = start()
    for (const client of [http, next]) {
      expect(client.peek(shelf)).toMatchObject({ data: { items: expect.anything() }, isFresh: false })
      const failure = failureOf(client.get(shelf))
      await vi.advanceTimersByTimeAsync(2000)
      expect(await failure).toBeInstanceOf(HttpError)
    }
    server.recover()
    await next.get(shelf)
    expect(next.peek(shelf)).toMatchObject({ isFresh: true })
  })

  it('lets the cache answer a reader whose token has run out meanwhile', async () => {
    signIn()
    const offline = new BackendApiError({ httpStatus: 0, code: 'unknown_error', message: '' })
    const http = createClient({ hasSessionProvider: () => true, refreshAccessToken: () => Promise.reject(offline) })
    await http.get(me)
    session.expiresAt = new Date(0)
    expect(await http.get(me)).toMatchObject({ user_id: testReader.userId })
    expect(sent(me)).toHaveLength(1)
  })

  it('ends a request that the server keeps waiting', async () => {
    server.next(work, { delayMs: 60_000, times: 'always' })
    const failure = failureOf(createClient().publicGet(work))
    await vi.advanceTimersByTimeAsync(41_000)
    expect(await failure).toBeInstanceOf(HttpError)
    expect(sent(work)).toHaveLength(2)
  })
})

describe('headers and query', () => {
  it('lets the build speak for itself, and the caller for the language', async () => {
    const options = {
      baseUrl: 'https://api.example/',
      transport: fetchTransport(server.fetch),
      localeProvider: () => 'ja',
    }
    const http = new HttpUtil({ 'X-App-Channel': 'beta' }, options)
    const headers = { 'x-app-channel': 'mine', 'x-varnel-locale': 'en' }
    await http.post('/api/v1/client/runtime', { authMode: HttpAuthMode.none, headers }).catch(() => null)
    await http.publicGet('/api/v1/client/runtime')
    const received = server.log.map(({ headers }) => [headers['x-app-channel'], headers['x-varnel-locale']])
    expect(received).toEqual([
      ['beta', 'en'],
      ['beta', 'ja'],
    ])
  })

  it.each([
    [work, {}, { locale: 'fr' }],
    [work, { locale: 'de' }, { locale: 'de' }],
    ['/api/v1/reader/essays', {}, {}],
    ['/api/v1/auth/oauth/providers', {}, {}],
  ])('tells the server a guest’s language where readers read: %s %o', async (path, queryParameters, expected) => {
    const http = createClient({ anonymousContentLocaleProvider: () => 'fr' })
    await http.publicGet(path, { queryParameters }).catch(() => null)
    expect(sent(path)[0]?.query).toEqual(expected)
  })
})

describe('endpoints that are not published', () => {
  const positions = '/api/v1/reader/bookmarks/:param/positions'

  it.each([
    [true, true, null],
    [true, false, positions],
    [false, true, '/api/v1/reader/essays'],
  ])('on a test origin: %s, with bookmark positions: %s, refuse %s', async (isTestOrigin, hasPositions, refused) => {
    server.state.runtime.features.bookmark_positions = hasPositions
    const http = createClient({ unpublishedContractsEnabled: isTestOrigin })
    await http.publicGet(work)
    const call = () => http.requireContractProposal('POST', refused ?? positions)
    if (refused) expect(call).toThrow(`POST ${refused}`)
    else expect(call).not.toThrow()
  })

  it('are used also by whoever is the first to ask the server anything', async () => {
    signIn()
    await new ReaderHighlightApi(createClient({ unpublishedContractsEnabled: true })).bookmarks()
    const asked = sent('/api/v1/reader/bookmarks').map(({ query }) => query.include_positions)
    expect(asked).toEqual([undefined, 'true'])
  })

  it('are known also after a lost connection', async () => {
    const http = createClient({ unpublishedContractsEnabled: true })
    await http.publicGet(work)
    server.next(work, { drop: 'request', times: 2 })
    const lost = http.publicGet(work)
    await vi.advanceTimersByTimeAsync(1000)
    await lost
    expect(http.bookmarkPositionsEnabled).toBe(true)
  })
})
