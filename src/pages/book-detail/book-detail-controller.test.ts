import { effect } from '@preact/signals'
import { beforeEach, expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { BookDetailArguments } from '../../common/route-arguments/works-routes'
import { blankPage, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { workCommentCountSession } from '../../common/works/work-comment-counts'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { i18nService } from '../../text/i18n-service'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { BookDetailController } from './book-detail-controller'
import * as bookDetailPage from './book-detail-page'

vi.spyOn(console, 'warn').mockImplementation(() => {})
let server: LocalServer
let storage: LocalStorageService
const { id: workId } = works().find(({ name }) => name === 'a-fair-pound')!
const workPath = `/api/v1/reader/works/${workId}`

beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, { '/book-detail': async () => bookDetailPage, '/reader': blankPage })
})

const openWork = () => openTestPage<BookDetailController>('/book-detail', new BookDetailArguments(workId))
const loaded = (controller: BookDetailController) =>
  vi.waitFor(() => expect(controller.work.value?.workId).toBe(workId), { interval: 1 })
const asked = (path: string) => server.log.filter((request) => request.path.split('?')[0] === path).length

it('shows a work with its first reviews and others like it, and asks again when the reader has read', async () => {
  const controller = await openWork()
  await loaded(controller)
  await vi.waitFor(() => expect([controller.reviews.value, controller.similarBooks.value]).not.toContain(null))
  expect(controller.similarBooks.value!.map((work) => work.workId)).not.toContain(workId)
  controller.openReader()
  find(workCommentCountSession).increment(workId)
  const { commentCount } = controller.work.value!.stats
  expect(controller.commentCount.value).toBe(commentCount + 1)
  navigator.back()
  await vi.waitFor(() => expect(controller.commentCount.value).toBe(commentCount))
  expect(asked(workPath)).toBe(2)
})

it('offers a tip also where the device knows the work and asks for nothing', async () => {
  await signInTestReader(storage)
  const api = find(readerWorkApi)
  const read = api.workDetail(workId)
  const value = await read.ask()
  vi.spyOn(api, 'workDetail').mockReturnValue({ ...read, kept: () => ({ value, savedAt: new Date(), isFresh: true }) })
  const { tips } = await openWork()
  await vi.waitFor(() => expect(tips.works.value).toHaveLength(1))
})

it('keeps what it shows when the server fails later, unless the work has been taken away', async () => {
  const controller = await openWork()
  await loaded(controller)
  server.next(workPath, { status: 500 })
  await controller.loadWork(true)
  expect([controller.work.value?.workId, controller.failure.value]).toEqual([workId, null])
  server.next(workPath, { status: 403, body: 'html' })
  await controller.loadWork(true)
  expect([controller.isGone.value, controller.failure.value]).toEqual([false, null])
  server.next(workPath, { status: 404 })
  await controller.loadWork(true)
  expect([controller.isGone.value, controller.failure.value]).toEqual([true, expect.any(Error)])
})

it('never says that it failed while a newer load is on its way, such as after a change of language', async () => {
  server.next(workPath, { status: 500, delayMs: 30 })
  const controller = await openWork()
  server.next(workPath, { delayMs: 60 })
  await find(i18nService).useLocale('zh-Hans')
  const failures: unknown[] = []
  controller.onClose(effect(() => void failures.push(controller.failure.value)))
  await loaded(controller)
  expect(failures.filter(Boolean)).toEqual([])
})

it('shows at once whom the reader follows, and takes it back when the server refuses, in its words', async () => {
  await signInTestReader(storage)
  const controller = await openWork()
  await loaded(controller)
  const wasFollowing = controller.isFollowingAuthor.value
  server.next('/api/v1/reader/users', { status: 403, code: 'forbidden' })
  const following = controller.toggleAuthorFollow()
  expect(controller.isFollowingAuthor.value).toBe(!wasFollowing)
  await following
  expect(controller.isFollowingAuthor.value).toBe(wasFollowing)
  expect(VarnelToast.current.value?.text).toBe('You can’t do this')
  await controller.toggleAuthorFollow()
  expect(controller.isFollowingAuthor.value).toBe(!wasFollowing)
})
