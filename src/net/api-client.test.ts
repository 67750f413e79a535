import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../server/local-server'
import { testReader } from '../api/test-account'
import { provideTexts } from '../text/provide-texts'
import { ApiClient, asMap, requireList } from './api-client'
import { HttpRequestSuperseded } from './http-failures'
import { sendAgain, sendOnce, untilGone } from './sent'
import { testHttp } from './test-http'

beforeAll(async () => void (await provideTexts()))

class WorkApi extends ApiClient {
  protected override readonly knownErrorCodes = new Set(['unauthorized', 'session_inactive', 'service_unavailable'])

  work = (isCurrent?: () => boolean, parse: (data: unknown) => unknown = asMap) =>
    this.request((http) => http.get('/api/v1/reader/works/lamp-river', { isCurrent }), parse, { isCurrent })

  forgetSearches = () => this.write('DELETE', '/api/v1/reader/search/recent-queries')

  confirm = () =>
    this.requestSecondaryAuth((http) => http.post('/api/v1/auth/logout', { treat401AsSessionExpired: false }), asMap)
}

let server: LocalServer
let api: WorkApi
const expired = vi.fn()
const onUnauthorized = vi.fn()

beforeEach(() => {
  server = createLocalServer()
  const token = server.state.sessions.open(testReader.userId).access_token
  api = new WorkApi(testHttp(server.fetch, { tokenProvider: () => token, onUnauthorized }))
  ApiClient.sessionExpiredHandler = expired
})
afterEach(() => {
  ApiClient.sessionExpiredHandler = null
  vi.clearAllMocks()
})

describe('an API class', () => {
  it('turns a refusal into an error with the server’s code and reports the end of the session', async () => {
    server.next('/', { status: 401 })
    await expect(api.work()).rejects.toMatchObject({ code: 'unauthorized', httpStatus: 401 })
    expect([expired.mock.calls.length, onUnauthorized.mock.calls.length]).toEqual([1, 1])
  })

  it('takes a 401 to a confirmation for a wrong confirmation', async () => {
    server.next('/', { status: 401 })
    await expect(api.confirm()).rejects.toMatchObject({ httpStatus: 401 })
    expect([expired.mock.calls.length, onUnauthorized.mock.calls.length]).toEqual([0, 0])
  })

  it.each([200, 401] as const)(
    'neither reads nor reports an answer %d that its caller has given up',
    async (status) => {
      if (status === 401) server.next('/', { status })
      let isOpen = true
      const parse = vi.fn()
      const answer = api.work(() => isOpen, parse)
      isOpen = false
      await expect(answer).rejects.toBeInstanceOf(HttpRequestSuperseded)
      expect([parse.mock.calls.length, expired.mock.calls.length]).toEqual([0, 0])
    },
  )

  it.each([
    ['for no yes', 200, 'unknown'],
    ['for no proof that something is gone', 404, 'refused'],
  ] as const)('takes the page of a gateway %s', async (_case, status, end) => {
    server.next('/', { status, body: 'html' })
    await expect(sendOnce(untilGone(api.forgetSearches))).resolves.toMatchObject({ end })
  })

  it('does not take it for the answer to an earlier try', async () => {
    server.next('/', { drop: 'answer' })
    server.next('/', { status: 403, body: 'html' })
    await expect(sendAgain(api.forgetSearches)).resolves.toMatchObject({ end: 'done' })
  })

  it('refuses an answer of another shape', async () => {
    await expect(api.work(undefined, (data) => requireList(data, String))).rejects.toMatchObject({
      code: 'unknown_error',
    })
    expect(requireList([{ id: 1 }, 2, { id: 3 }], ({ id }) => id)).toEqual([1, 3])
  })
})
