import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../server/local-server'
import { testReader } from '../api/test-account'
import { ResponseCache } from './response-cache'
import { memoryResponseCache, testHttp } from './test-http'

const minute = 60_000
const hour = 60 * minute
const keyOf = (path: string) => ResponseCache.keyFor({ namespace: '', userId: null, path, query: {}, locale: '' })

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

describe('what a screen may show before it has asked the server', () => {
  const work = '/api/v1/reader/works/lamp-river'
  let server: LocalServer

  beforeEach(() => {
    server = createLocalServer()
  })

  it.each([
    [4 * minute, { isFresh: true }],
    [6 * minute, { isFresh: false }],
    [25 * hour, null],
    [-minute, null],
  ])('after %d ms is %o', async (age, expected) => {
    const http = testHttp(server.fetch, { responseCache: memoryResponseCache() })
    await http.publicGet(work)
    vi.setSystemTime(Date.now() + age)
    const cached = http.peek(work, { authMode: 'none' })
    if (expected) expect(cached).toMatchObject({ ...expected, data: { title: '灯河夜话' } })
    else expect(cached).toBeNull()
  })

  it('is kept apart by language, and for guests from accounts', async () => {
    let locale = 'en'
    const token = server.state.sessions.open(testReader.userId).access_token
    const options = { responseCache: memoryResponseCache(), localeProvider: () => locale }
    const guest = testHttp(server.fetch, { ...options, anonymousContentLocaleProvider: () => 'fr' })
    const account = testHttp(server.fetch, { ...options, tokenProvider: () => token })
    await guest.publicGet(work)
    expect([guest.peek(work) === null, account.peek(work) === null]).toEqual([false, true])
    locale = 'ja'
    expect(guest.peek(work)).toBeNull()
  })

  it('stays when a gateway answers with a page of its own', async () => {
    let answer = server.fetch
    const http = testHttp((request) => answer(request), { responseCache: memoryResponseCache() })
    await http.publicGet(work)
    answer = async () => new Response('<h1>Back soon</h1>')
    await http.publicGet(work)
    expect(http.peek(work, { authMode: 'none' })).toMatchObject({ data: { title: '灯河夜话' } })
  })

  it('is forgotten when the server no longer wants it kept', async () => {
    const headers = { 'cache-control': '' }
    const fetch = async (request: Request) => new Response((await server.fetch(request)).body, { headers })
    const http = testHttp(fetch, { responseCache: memoryResponseCache() })
    await http.publicGet(work)
    headers['cache-control'] = 'private, No-Store'
    await http.publicGet(work)
    expect(http.peek(work, { authMode: 'none' })).toBeNull()
  })
})

describe('the store', () => {
  it('keeps an older answer when the new one is too large', () => {
    const cache = memoryResponseCache()
    const largest = `["${'é'.repeat(262_142)}"]`
    cache.write('a', largest)
    cache.write('a', `${largest} `)
    expect(cache.readEntry('a')?.body).toBe(largest)
  })

  it('keeps a shelf of thousands of works', () => {
    const cache = memoryResponseCache()
    const shelf = keyOf('/api/v1/reader/bookshelf')
    cache.write(shelf, `["${'é'.repeat(2_000_000)}"]`)
    expect(cache.readEntry(shelf)).not.toBeNull()
  })

  it('reads what earlier builds have kept', () => {
    const former = JSON.stringify({ saved_at: new Date().toISOString(), body: '{"n":1}' })
    expect(memoryResponseCache(new Map([['a', former]])).readEntry('a')?.body).toBe('{"n":1}')
  })

  it('takes no older answer for a newer one', () => {
    const cache = memoryResponseCache()
    cache.write('a', '{"n":2}', 20)
    cache.write('a', '{"n":1}', 10)
    expect(cache.readEntry('a')?.body).toBe('{"n":2}')
  })

  it('forgets what a write has changed, also when an answer from before it comes after', () => {
    const cache = memoryResponseCache()
    const [shelf, home] = [keyOf('/api/v1/reader/bookshelf'), keyOf('/api/v1/reader/home')]
    for (const key of [shelf, home]) cache.write(key, '{}')
    const askedAt = performance.now()
    vi.advanceTimersByTime(1)
    cache.dropFor('/api/v1/reader/bookshelf/work-1')
    cache.write(shelf, '{}', askedAt)
    expect([cache.readEntry(shelf), cache.readEntry(home)?.body]).toEqual([null, '{}'])
  })

  it('forgets how readers see a work once its author has changed it', () => {
    const cache = memoryResponseCache()
    const work = keyOf('/api/v1/reader/works/1')
    cache.write(work, '{}')
    cache.dropFor('/api/v1/author/works/1/coin-pricing')
    expect(cache.readEntry(work)).toBeNull()
  })

  it('keeps the few pages of home that follow its newest answer', () => {
    const cache = memoryResponseCache()
    const page = (cursor?: string) =>
      ResponseCache.keyFor({ namespace: '', userId: null, path: '/api/v1/reader/home', query: { cursor }, locale: '' })
    const keep = (...cursors: readonly (string | undefined)[]) => {
      for (const cursor of cursors) cache.write(page(cursor), '{}')
      return ['a', 'b', 'c', 'd', 'e', 'f', undefined].filter((cursor) => cache.readEntry(page(cursor)))
    }
    expect(keep(undefined, 'a', 'b', 'c', 'd', 'e', 'a')).toEqual(['a', 'b', 'c', 'd', undefined])
    expect(keep(undefined, 'f')).toEqual(['f', undefined])
  })

  it('changes what is kept of a path when a write elsewhere has changed it', () => {
    const cache = memoryResponseCache()
    const [work, other] = [keyOf('/api/v1/reader/works/1'), keyOf('/api/v1/reader/works/2')]
    for (const key of [work, other]) cache.write(key, '{"title":"A","in_bookshelf":false}')
    cache.change('/api/v1/reader/works/1', { in_bookshelf: true })
    expect([work, other].map((key) => cache.readEntry(key)?.body)).toEqual([
      '{"title":"A","in_bookshelf":true}',
      '{"title":"A","in_bookshelf":false}',
    ])
  })

  it('drops at the next start what its path allows no longer', () => {
    const values = new Map<string, string>()
    const cache = memoryResponseCache(values)
    const [rankings, home] = [keyOf('/api/v1/reader/rankings'), keyOf('/api/v1/reader/home')]
    cache.write(rankings, '{}')
    cache.write(home, '{}')
    values.set('damaged', '{"body":1}')
    vi.setSystemTime(Date.now() + 48 * hour)
    cache.evictExpired()
    expect([...values.keys()]).toEqual([home])
  })
})
