import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { testReader } from '../../api/test-account'
import { readerUserApi } from '../../api/users/reader-user-api'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { UserHomeArgs } from '../../common/route-arguments/people-routes'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { followSession } from '../../common/users/follow-session'
import { openSpeakerHomeCallback, openUserHomeCallback } from '../../common/users/open-user-home'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import type { OwnHomeController } from './own-home-controller'
import type { PublicHomeController } from './public-home-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const users = '/api/v1/reader/users'
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch, { '/user-home': () => import('./user-home-page') }))
})

const writer = () => server.state.essays()[0]!.userId
const visit = async (userId: string) => {
  const page = await openTestPage<PublicHomeController>('/user-home', new UserHomeArgs(userId))
  await vi.waitFor(() => expect(page.profile.value).not.toBeNull())
  return page
}
const countOf = (page: PublicHomeController, name: string) => page.stats.value.find((stat) => stat.name === name)?.count

it('shows a change of following at once, and takes it back when the server refuses', async () => {
  const page = await visit(writer())
  const [wasFollowing, followers] = [page.isFollowing, countOf(page, 'followers')!]
  server.next(`${users}/${page.userId}/follow`, { status: 403, delayMs: 20 })
  page.toggleFollow()
  expect([page.isFollowing, countOf(page, 'followers')]).toEqual([!wasFollowing, followers + (wasFollowing ? -1 : 1)])
  await vi.waitFor(() => expect([page.isFollowing, countOf(page, 'followers')]).toEqual([wasFollowing, followers]))
  page.toggleFollow()
  await vi.waitFor(() => expect(server.log.filter(({ path }) => path.endsWith('/follow'))).toHaveLength(2))
  await page.refresh()
  expect([page.isFollowing, countOf(page, 'followers')]).toEqual([!wasFollowing, followers + (wasFollowing ? -1 : 1)])
})

it('shows what another device has done about following, but not an answer older than the last tap', async () => {
  const page = await visit(writer())
  const before = page.isFollowing
  page.toggleFollow()
  await vi.waitFor(() => expect(find(followSession).isPending(page.userId)).toBe(false))
  await find(readerUserApi).setFollowing(page.userId, before)
  navigator.pop()
  const again = await visit(writer())
  expect(again.isFollowing).toBe(before)
  server.next(`${users}/${page.userId}`, { delayMs: 50 })
  const refresh = again.refresh()
  again.toggleFollow()
  await refresh
  expect(again.isFollowing).toBe(!before)
})

it('keeps the page when it cannot be refreshed, and loads a list when its tab is opened', async () => {
  const page = await visit(writer())
  expect(page.essays.first.value).toBeNull()
  page.tabs.select('essays')
  await vi.waitFor(() => expect(page.essays.items.value).not.toEqual([]))
  server.next(users, { status: 500, times: 'always' })
  expect(await page.refresh()).toBe(false)
  expect([page.profile.value?.userId, page.failure.value, page.essays.failure.value]).toEqual([writer(), null, null])
})

it('leads readers to their public page from what they have published, not from what they say', async () => {
  const { userId } = testReader
  expect([openSpeakerHomeCallback(userId), openUserHomeCallback(' ')]).toEqual([undefined, undefined])
  openUserHomeCallback(userId)!()
  await vi.waitFor(() =>
    expect((navigator.top.peek()!.controller as PublicHomeController).profile.value?.isSelf).toBe(true),
  )
})

it('lets readers delete their reviews on their public page, once', async () => {
  const page = await visit(testReader.userId)
  page.tabs.select('reviews')
  await vi.waitFor(() => expect(page.reviews.items.value).not.toEqual([]))
  const [review, ...others] = page.reviews.items.value
  await Promise.all([page.deleteReview(review!), page.deleteReview(review!)])
  const deletions = server.log.filter(({ method }) => method === 'DELETE')
  expect([page.reviews.items.value, deletions.length]).toEqual([others, 1])
})

it('counts a booklist less as soon as it is deleted elsewhere', async () => {
  const page = await visit(testReader.userId)
  page.tabs.select('booklists')
  await vi.waitFor(() => expect(page.booklists.items.value).not.toEqual([]))
  const [booklist, ...others] = page.booklists.items.value
  const count = countOf(page, 'booklists')!
  find(myCollectionsSession).markDeleted(booklist!.collectionId)
  expect([page.booklists.items.value, countOf(page, 'booklists')]).toEqual([others, count - 1])
})

it('shows readers what only they see of their home', async () => {
  const page = await openTestPage<OwnHomeController>('/user-home', new UserHomeArgs(null))
  await vi.waitFor(() =>
    expect([page.profile.value, page.notes.first.value, page.latestRead.value]).not.toContain(null),
  )
  await vi.waitFor(() => expect(page.stats.value.map(({ count }) => Number(count) > 0)).toEqual([true, true, true]))
  expect(page.tabs.names).toEqual(['notes', 'works', 'essays', 'booklists'])
})
