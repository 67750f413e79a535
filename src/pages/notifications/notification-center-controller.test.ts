import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { ReaderNotification } from '../../api/notifications/reader-notification-api'
import { testReader } from '../../api/test-account'
import { notificationInbox } from '../../common/notifications/notification-inbox'
import { blankPage, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { compareNewestFirst } from '../../core/newest-first'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import type { RouteName } from '../../navigation/route'
import { VarnelInlineError } from '../../text/inline-error'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { NotificationCenterController } from './notification-center-controller'
import { mergeFeed } from './notification-feed'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {} }))

const route = '/home/notification-center'
const destinations = [
  '/reader',
  '/book-detail',
  '/book-detail/reviews',
  '/booklist-detail',
  '/discussion-detail',
  '/essay-detail',
  '/user-home',
  '/create-center/creator-work-detail',
  '/shelf/personal-library/reader',
] as const satisfies RouteName[]

let server: LocalServer
let center: NotificationCenterController

async function openCenter() {
  const pages = Object.fromEntries(destinations.map((name) => [name, blankPage]))
  const storage = await startTestDevice(server.fetch, { ...pages, [route]: () => import('./notification-center-page') })
  await signInTestReader(storage)
  center = await openTestPage<NotificationCenterController>(route)
}

beforeEach(async () => {
  server = createLocalServer()
  await openCenter()
  await vi.waitFor(() => expect(center.filters.value).toContain('directMessage'))
  await vi.waitFor(() => expect(center.inbox.items.value.length).toBeGreaterThan(20))
})

it('leads from each kind of news to what it is about', async () => {
  const ways = new Map<string, string | null>()
  for (const notification of center.inbox.items.value) {
    const { destination, type } = notification
    const kind = `${type} ${destination?.kind}`
    if (!destination || ways.has(kind)) continue
    void center.open(notification)
    await vi.waitFor(() => expect(navigator.currentRoute).not.toBe(route))
    ways.set(kind, navigator.currentRoute)
    navigator.pop()
    await new Promise((resolve) => setTimeout(resolve))
  }
  expect(Object.fromEntries(ways)).toEqual({
    'comment work_comments': '/reader',
    'comment collection': '/discussion-detail',
    'comment essay': '/essay-detail',
    'comment personal_library': '/shelf/personal-library/reader',
    'like work_comments': expect.stringMatching(/^\/(reader|book-detail\/reviews)$/),
    'like essay': '/essay-detail',
    'update chapter': '/reader',
    'booklist collection': '/booklist-detail',
    'annotation work_detail': '/reader',
    'follow user_profile': '/user-home',
    'system creator_work': '/create-center/creator-work-detail',
    'system work_comments': '/reader',
  })
  expect(center.trouble.value).toBeNull()
})

it('doesn’t call messages none that couldn’t be had', async () => {
  server.state.notices.set(server.state.accounts.byId(testReader.userId)!, [])
  server.next('/api/v1/reader/direct-messages', { status: 503, times: 'always' })
  await openCenter()
  await vi.waitFor(() => expect(center.isFeedUnknown.value).toBe(true))
  server.recover()
  await center.refresh()
  expect([center.isFeedUnknown.value, center.feed.value.length > 0]).toEqual([false, true])
})

it('opens the very chapter that is new', async () => {
  const news = center.inbox.items.value.find(({ type }) => type === 'update')!
  void center.open(news)
  await vi.waitFor(() => expect(navigator.currentRoute).toBe('/reader'))
  const { workId, chapterId } = news.destination!
  expect(navigator.top.value?.args).toMatchObject({ workId, options: { chapterId } })
})

it('finds the paragraph where a comment stands now, and says when it is gone', async () => {
  const toast = vi.spyOn(VarnelToast, 'show')
  const comments = server.state.posts.of('paragraph_comment').filter(({ parentId }) => !parentId)
  const comment = comments.find(({ textSince }) => textSince === 'gone')!
  const place = { kind: 'work_comments', work_id: 'x', chapter_id: comment.place, paragraph_index: 3 }
  const news = ReaderNotification({ id: 'n', destination: { ...place, comment_id: comment.id } })
  void center.open(news)
  await vi.waitFor(() => expect(navigator.currentRoute).toBe('/reader'))
  expect(toast).toHaveBeenCalledOnce()
  expect(navigator.top.value?.args).toMatchObject({
    options: { chapterId: comment.place, bookmarkPosition: undefined },
  })
})

it('says why something could not be opened, and tries again', async () => {
  const [place] = server.state.booklists()
  const news = ReaderNotification({ id: 'n', destination: { kind: 'collection', booklist_id: place!.id } })
  server.next('/api/v1/reader/booklists', { status: 403 })
  await center.open(news)
  expect(VarnelInlineError.value(center.trouble.value!.error)).not.toBe('')
})

it('shows messages among the news, by time', () => {
  const notice = (id: string, minute: number | null) =>
    ReaderNotification({ id, created_at: minute === null ? null : `2026-01-01T10:${minute}:00Z` })
  const conversation = (minute: number | null) => ({
    conversation: { time: minute === null ? null : new Date(`2026-01-01T10:${minute}:00Z`) },
  })
  const requests = { requests: { count: 1, hasUnread: false, newest: null } }
  const feed = mergeFeed([notice('a', 30), notice('b', 20), notice('c', null)], [
    requests,
    conversation(30),
    conversation(25),
    conversation(10),
    conversation(null),
  ] as never)
  const names = feed.map((item) =>
    'notification' in item
      ? item.notification.id
      : 'requests' in item
        ? 'requests'
        : (item.conversation.time?.getMinutes() ?? 'old'),
  )
  expect(names).toEqual(['requests', 30, 'a', 25, 'b', 10, 'c', 'old'])
})

it('narrows to what the reader wants to see, also while the server has trouble', async () => {
  center.select('system')
  expect(center.feed.value.every((it) => 'notification' in it && it.notification.type === 'system')).toBe(true)
  center.select('directMessage')
  expect(center.feed.value.some((it) => 'conversation' in it)).toBe(true)
  server.next('/api/v1/reader/direct-messages/availability', { status: 500, times: 9 })
  await center.messages.refreshSummary()
  expect(center.filter.value).toBe('directMessage')
})

it('counts what is unread on its cards, as the bells do', async () => {
  const unread = () => center.groups.value.reduce((sum, it) => sum + it.unread, 0)
  expect(unread()).toBeGreaterThan(0)
  await center.inbox.markAllRead()
  expect([unread(), find(notificationInbox).unread.value]).toEqual([0, []])
})

it('waits a moment for the messages, which would push the news down, also where nobody knows yet of any', async () => {
  const comesWhole = async ({ isFeedComing, feed }: NotificationCenterController) => {
    expect(isFeedComing.value).toBe(true)
    await vi.waitFor(() => expect(isFeedComing.value).toBe(false))
    expect(feed.value.some((item) => 'conversation' in item)).toBe(true)
  }
  navigator.pop()
  center.messages.folders.main.clear()
  await comesWhole(await openTestPage<NotificationCenterController>(route))
  await openCenter()
  await comesWhole(center)
})

it('keeps nobody waiting for messages who is known to get none, and misses none', async () => {
  const account = server.state.accounts.byId(testReader.userId)!
  Object.assign(account, { ageBand: { status: 'teen_16_17' } })
  server.state.notices.set(account, [])
  await openCenter()
  await center.refresh()
  expect([center.isFeedComing.value, center.isFeedUnknown.value]).toEqual([false, false])
  navigator.pop()
  const again = await openTestPage<NotificationCenterController>(route)
  expect(again.isFeedComing.value).toBe(false)
})

it('shows requests once their time is known: from the top they would move away under the finger', async () => {
  const place = () => center.feed.value.findIndex((item) => 'requests' in item)
  await vi.waitFor(() => expect(place()).toBeGreaterThan(0))
  // As where the server could not say at first whether this reader gets messages.
  center.messages.folders.requests.clear()
  expect(place()).toBe(-1)
  await center.refresh()
  expect(place()).toBeGreaterThan(0)
})

it('keeps everything in order of time, also what is newer than an old request', async () => {
  await vi.waitFor(() => expect(center.feed.value.some((item) => 'requests' in item)).toBe(true))
  const times = center.feed.value.map((item) => {
    if ('notification' in item) return item.notification.createdAt
    return 'requests' in item ? item.requests.newest : item.conversation.time
  })
  expect(times).toEqual([...times].sort(compareNewestFirst))
})
