import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { applicationTab } from '../../common/application-tab'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { i18nService } from '../../text/i18n-service'
import type { ExploreController } from './explore-controller'
import * as explore from './explore-page'

vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {} }))
vi.spyOn(console, 'warn').mockImplementation(() => {})
const soon = { interval: 1 }
let server: LocalServer
let storage: LocalStorageService
let controller: ExploreController

async function open() {
  controller = await openTestPage<ExploreController>('/explore')
  await vi.waitFor(() => expect(controller.findBooks.feed.items.value.length).toBeGreaterThan(0), soon)
}

beforeEach(async () => {
  applicationTab.value = 'explore'
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, { '/explore': async () => explore })
})

const askedFor = (path: string) => server.log.filter((request) => request.path.endsWith(path))

it('shows the built-in banners only while the server has never answered', async () => {
  server.next('/api/v1/reader/explore/banners', { status: 500 })
  await open()
  const { banners, feed } = controller.findBooks
  await vi.waitFor(() => expect(banners.all.value?.map(({ id }) => id)).toContain('default-find-books-1'), soon)
  await feed.refresh()
  const fromServer = banners.all.value
  expect(fromServer?.[0]?.id).not.toContain('default')
  server.next('/api/v1/reader/explore/banners', { status: 500 })
  await feed.refresh()
  expect(banners.all.value).toBe(fromServer)
})

it('shows no genres before they have come, also when there are no tags', async () => {
  server.next('/api/v1/reader/catalog/book-tags', { status: 500, times: 5 })
  server.next('/api/v1/reader/catalog/categories', { delayMs: 60 })
  await open()
  const { areTypesPending, catalogue } = controller.findBooks
  await vi.waitFor(() => expect(areTypesPending.value).toBe(false), soon)
  expect(catalogue.value).not.toBeNull()
})

it('keeps nothing of an account that signs out: neither its booklists, its discussions nor its likes', async () => {
  await signInTestReader(storage)
  await open()
  const { findBooks, discussion } = controller
  controller.select('discussion')
  await vi.waitFor(() => expect(discussion.frequent.items.value.length).toBeGreaterThan(0), soon)
  await vi.waitFor(() => expect(findBooks.owned.items.value.length).toBeGreaterThan(0), soon)
  const joined = discussion.frequent.items.value.map(({ collectionId }) => collectionId)
  const post = discussion.posts.items.value.find(({ collectionId }) => joined.includes(collectionId))!
  const { isLiked, likeCount, toggleLike } = discussion.reactions
  toggleLike(post)
  expect([isLiked(post), likeCount(post)]).toEqual([!post.post.liked, post.post.likeCount + (post.post.liked ? -1 : 1)])
  await vi.waitFor(() => expect(askedFor('/like').map(({ status }) => status)).toEqual([200]), soon)
  storage.clearAuthToken()
  expect([findBooks.owned.items.value, discussion.frequent.items.value, isLiked(post)]).toEqual([
    [],
    [],
    post.post.liked,
  ])
})

it('gives a like back that the server refused', async () => {
  await signInTestReader(storage)
  await open()
  controller.select('discussion')
  const { posts, reactions } = controller.discussion
  await vi.waitFor(() => expect(posts.items.value.length).toBeGreaterThan(0), soon)
  const post = posts.items.value[0]!
  server.next('/api/v1/reader/collections', { status: 500 })
  reactions.toggleLike(post)
  await vi.waitFor(() => expect(reactions.isLiked(post)).toBe(post.post.liked), soon)
})

it('leaves a discussion though the answer gets lost, and keeps it when the server says no', async () => {
  await signInTestReader(storage)
  await open()
  controller.select('discussion')
  const { frequent, leave } = controller.discussion
  await vi.waitFor(() => expect(frequent.items.value.length).toBeGreaterThan(1), soon)
  const [first, second] = frequent.items.value.map(({ collectionId }) => collectionId) as [string, string]
  const path = (id: string) => `/api/v1/reader/collections/${id}/membership`
  server.next(path(first), { drop: 'answer' })
  server.next(path(second), { status: 403 })
  expect([(await leave(first)).end, (await leave(second)).end]).toEqual(['done', 'refused'])
  expect(frequent.items.value.map(({ collectionId }) => collectionId)).toEqual(expect.not.arrayContaining([first]))
  expect(frequent.items.value.map(({ collectionId }) => collectionId)).toContain(second)
})

it('shows other booklists to join, and the button can be pressed again when an older answer was dropped', async () => {
  await open()
  controller.select('discussion')
  const { discussion } = controller
  await vi.waitFor(() => expect(discussion.canShuffle).toBe(true), soon)
  const before = discussion.discover.value
  discussion.shuffle()
  await discussion.posts.refresh()
  await vi.waitFor(() => expect(discussion.canShuffle).toBe(true), soon)
  discussion.shuffle()
  await vi.waitFor(() => expect(discussion.discover.value).not.toEqual(before), soon)
})

it('shows the boards in the new language after a switch, whatever was still on its way', async () => {
  await open()
  const path = '/api/v1/reader/explore/trending/posts'
  server.next(path, { delayMs: 60 })
  controller.select('trending')
  await find(i18nService).useLocale('zh-Hans')
  const { overall } = controller.trending.posts
  await vi.waitFor(() => expect(overall.items.value.length).toBeGreaterThan(0), soon)
  const shown = overall.items.value
  await new Promise((resolve) => setTimeout(resolve, 80))
  expect([overall.items.value === shown, askedFor('/trending/posts').length]).toEqual([true, 2])
})

it('asks again for a board that could not be loaded when the reader comes back to it', async () => {
  await open()
  server.next('/api/v1/reader/explore/trending/posts', { status: 500 })
  controller.select('trending')
  const { overall } = controller.trending.posts
  await vi.waitFor(() => expect(overall.failure.value).not.toBeNull(), soon)
  controller.select('findBooks')
  controller.select('trending')
  await vi.waitFor(() => expect(overall.items.value.length).toBeGreaterThan(0), soon)
})

it('refreshes when the reader comes back to the tab after ten minutes, and lets them stay far down', async () => {
  await open()
  const { feed } = controller.findBooks
  while (feed.items.value.length <= 10) await feed.more()
  const shown = feed.items.value
  const start = Date.now()
  const now = vi.spyOn(Date, 'now')
  const comeBackAfter = (minutes: number) => {
    applicationTab.value = 'home'
    now.mockReturnValue(start + minutes * 60_000)
    applicationTab.value = 'explore'
  }
  const before = askedFor('/explore/banners').length
  comeBackAfter(9)
  expect(askedFor('/explore/banners').length).toBe(before)
  comeBackAfter(11)
  await vi.waitFor(() => expect(askedFor('/explore/banners').length).toBe(before + 1), soon)
  comeBackAfter(12)
  await controller.discussion.posts.load()
  const ownBanners = askedFor('/explore/banners').filter(({ query }) => query.placement === 'explore_find_books')
  expect(ownBanners.length).toBe(before + 1)
  expect(feed.items.value).toBe(shown)
  now.mockRestore()
})
