import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { WorkListArgs } from '../../common/route-arguments/explore-routes'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import type { PublicBooklistsController } from './public-booklists-page'
import * as booklists from './public-booklists-page'
import type { WorkListController } from './work-list-page'
import * as workList from './work-list-page'

const soon = { interval: 1 }
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  const pages = { '/explore/work-list': async () => workList, '/explore/booklists': async () => booklists }
  await signInTestReader(await startTestDevice(server.fetch, pages))
})

it('tells the server which of its recommendations was taken up, and where it stood', async () => {
  const controller = await openTestPage<WorkListController>('/explore/work-list', new WorkListArgs('daily'))
  await vi.waitFor(() => expect(controller.list.items.value.length).toBeGreaterThan(2), soon)
  const third = controller.list.items.value[2]!
  controller.reportClick(third)
  const events = () => server.log.filter(({ path }) => path === '/api/v1/reader/events').map(({ body }) => body)
  await vi.waitFor(() => expect(events().length).toBe(1), soon)
  expect(events()[0]).toMatchObject({
    event_type: 'recommendation_click',
    work_id: third.workId,
    metadata: { position: 3 },
  })
})

it('counts all works of a genre, not only those that have come', async () => {
  const args = new WorkListArgs('category', 'fantasy')
  const controller = await openTestPage<WorkListController>('/explore/work-list', args)
  await vi.waitFor(() => expect(controller.list.items.value.length).toBeGreaterThan(0), soon)
  const genres = server.log.filter(({ path }) => path === '/api/v1/reader/search').map(({ query }) => query)
  expect(genres).toEqual([{ category_key: 'fantasy', limit: '50' }])
  expect(controller.count).toBe(controller.list.first.value?.total)
})

it('takes a booklist away as soon as its reader has deleted it', async () => {
  const controller = await openTestPage<PublicBooklistsController>('/explore/booklists')
  await vi.waitFor(() => expect(controller.list.items.value.length).toBeGreaterThan(1), soon)
  const [first, second] = controller.list.items.value
  find(myCollectionsSession).markDeleted(first!.collectionId)
  expect(controller.list.items.value[0]).toBe(second)
})
