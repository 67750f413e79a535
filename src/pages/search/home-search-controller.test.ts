import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { BookTagSelection } from '../../api/explore/book-tag-selection'
import { BookTagFilterSheet } from '../../common/book-tags/book-tag-filter-sheet'
import { bookTagsAvailable } from '../../common/book-tags/book-tag-labels'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { piecesOf } from '../../common/works/marked-text'
import type { HomeSearchController } from './home-search-controller'
import * as search from './search-page'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const path = '/api/v1/reader/search'
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  await startTestDevice(server.fetch, { '/home/search': async () => search })
  bookTagsAvailable.value = true
})

const asked = () => server.log.filter((request) => request.path === path).map(({ query }) => query)
const settled = ({ works }: HomeSearchController) =>
  vi.waitFor(() => expect(works.isLoading.value).toBe(false), { interval: 1 })

async function openWith(...keys: readonly string[]) {
  const controller = await openTestPage<HomeSearchController>('/home/search')
  const bookTags = keys.reduce((tags, key) => BookTagSelection.toggle(tags, 'content', key), BookTagSelection.none)
  vi.spyOn(BookTagFilterSheet, 'show').mockResolvedValue({ tags: bookTags, languages: new Map() })
  await controller.openFilter()
  await settled(controller)
  return controller
}

it('asks once after filters were taken away one after the other', async () => {
  const controller = await openWith('mystery', 'romance', 'fantasy')
  controller.submit('a')
  await settled(controller)
  const before = asked().length
  for (const key of ['mystery', 'romance', 'fantasy']) controller.removeBookTag('content', key)
  expect(controller.works.isLoading.value).toBe(true)
  await settled(controller)
  expect(asked().slice(before)).toEqual([expect.not.objectContaining({ content_keys: expect.anything() })])
})

it('goes on without tags when the server does not know them', async () => {
  const ignoring = async (request: Request) => {
    const answer = await server.fetch(request)
    if (!request.url.includes(`${path}?`)) return answer
    const { form_key, content_keys, domain_keys, ...rest } = (await answer.json()) as Record<string, unknown>
    return Response.json(rest)
  }
  await startTestDevice(ignoring, { '/home/search': async () => search })
  const controller = await openWith('mystery')
  await vi.waitFor(() => expect(controller.hasSubmitted.value).toBe(false), { interval: 1 })
  expect(bookTagsAvailable.value).toBe(false)
})

it('remembers the ten newest queries, each once', async () => {
  const controller = await openTestPage<HomeSearchController>('/home/search')
  for (const query of ['b', 'a', '1', '2', '3', '4', '5', '6', '7', '8', ' a ', '  ']) controller.submit(query)
  expect(controller.suggestions.recentQueries.value).toEqual(['a', '8', '7', '6', '5', '4', '3', '2', '1', 'b'])
  controller.submit('9')
  expect(controller.suggestions.recentQueries.value).toHaveLength(10)
  await controller.suggestions.clearRecentQueries()
  expect(controller.suggestions.recentQueries.value).toEqual([])
})

it('shows an account’s queries to nobody else, and clears them with the server too', async () => {
  const storage = await startTestDevice(server.fetch, { '/home/search': async () => search })
  await signInTestReader(storage)
  const { submit, suggestions } = await openTestPage<HomeSearchController>('/home/search')
  submit('a')
  await suggestions.clearRecentQueries()
  expect(server.log.filter(({ method }) => method === 'DELETE')).toMatchObject([{ status: 200 }])
  submit('b')
  expect(suggestions.recentQueries.value).toEqual(['b'])
  storage.clearAuthToken()
  expect(suggestions.recentQueries.value).toEqual([])
})

it.each([
  ['Rain and train', 'RAIN', ['', 'Rain', ' and t', 'rain', '']],
  ['下雨天下雨', '下雨', ['', '下雨', '天', '下雨', '']],
  ['aaa', 'aa', ['', 'aa', 'a']],
  ['İstanbul', 'stan', ['İstanbul']],
  ['a b', ' ', ['a b']],
])('marks in %s what was looked for', (text, query, pieces) => {
  expect(piecesOf(text, query)).toEqual(pieces)
})
