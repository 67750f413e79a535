import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import { blankPage, inNoTime, openTestPage, signInTestReader, startTestDevice } from '../../../common/test-device'
import type { LikedContentController } from './liked-content-controller'
import type { RecentlyViewedController } from './recently-viewed-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {} }))
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  const pages = {
    '/reader': blankPage,
    '/profile/recently-viewed': () => import('./recently-viewed-page'),
    '/profile/liked-content': () => import('./liked-content-page'),
  }
  await signInTestReader(await startTestDevice(server.fetch, pages))
})

it('deletes what was seen, and brings back what the server keeps', async () => {
  const recent = await openTestPage<RecentlyViewedController>('/profile/recently-viewed')
  await vi.waitFor(() => expect(recent.works.items.value.length).toBeGreaterThan(1))
  const titles = () => recent.works.items.value.map(({ title }) => title)
  const [first, ...others] = titles()
  server.next('/api/v1/reader/recently-viewed/', { status: 403 })
  await recent.deleteWork(recent.works.items.value[0]!)
  expect(titles()).toEqual([first, ...others])
  server.next('/api/v1/reader/recently-viewed/', { drop: 'answer' })
  await inNoTime(() => recent.deleteWork(recent.works.items.value[0]!))
  expect(titles()).toEqual(others)
  await recent.works.refresh()
  expect(titles()).toEqual(others)
})

it.each(['chapter_comment', 'paragraph_comment', 'work_review', 'collection_discussion_post'] as const)(
  'unlikes a %s and likes it again, each once',
  async (kind) => {
    const liked = await openTestPage<LikedContentController>('/profile/liked-content')
    await vi.waitFor(() => expect(liked.items.items.value.length).toBeGreaterThan(0))
    const item = () => liked.items.items.value.find((other) => other.kind === kind)!
    const { liked: isLiked, likeCount } = item()
    expect(isLiked).toBe(true)
    const turn = async () => {
      liked.toggleLike(item())
      const shown = [item().liked, item().likeCount]
      await vi.waitFor(() => expect(liked.isLikePending(item())).toBe(false))
      expect([item().liked, item().likeCount]).toEqual(shown)
      return shown
    }
    expect(await turn()).toEqual([false, likeCount - 1])
    expect(await turn()).toEqual([true, likeCount])
  },
)
