import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { BookTagSelection } from '../../api/explore/book-tag-selection'
import { bookTagsAvailable } from '../../common/book-tags/book-tag-labels'
import { RankingsArgs } from '../../common/route-arguments/explore-routes'
import { openTestPage, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import { i18nService } from '../../text/i18n-service'
import type { RankingsController } from './rankings-controller'
import * as rankings from './rankings-page'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const path = '/api/v1/reader/rankings'
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  await startTestDevice(server.fetch, { '/explore/rankings': async () => rankings })
  bookTagsAvailable.value = true
})

const asked = () => server.log.filter((request) => request.path === path).map(({ query }) => query)
const settled = ({ works }: RankingsController) =>
  vi.waitFor(() => expect([works.isLoading.value, works.isRefreshing.value]).toEqual([false, false]), { interval: 1 })

it('asks for the month of the whole catalogue, the week of a part of it, and no time of what is rated best', async () => {
  const controller = await openTestPage<RankingsController>('/explore/rankings')
  await settled(controller)
  controller.selectBoard('rating')
  controller.selectBoard('rating')
  await settled(controller)
  const fantasy = await openTestPage<RankingsController>(
    '/explore/rankings',
    new RankingsArgs({ categoryKey: 'fantasy' }),
  )
  await settled(fantasy)
  await vi.waitFor(() => expect(fantasy.categoryTitle).toBe('Fantasy'), { interval: 1 })
  expect(asked().map(({ board, period, category_key }) => [board, period, category_key])).toEqual([
    ['popular', '30d', undefined],
    ['rating', undefined, undefined],
    ['popular', '7d', 'fantasy'],
  ])
})

it('goes on without tags when the server does not know them, and no page offers them any more', async () => {
  const bookTags = BookTagSelection.toggle(BookTagSelection.none, 'content', 'mystery')
  const ignoring = async (request: Request) => {
    const answer = await server.fetch(request)
    if (!request.url.includes(path)) return answer
    const { form_key, content_keys, domain_keys, ...rest } = (await answer.json()) as Record<string, unknown>
    return Response.json(rest)
  }
  await startTestDevice(ignoring, { '/explore/rankings': async () => rankings })
  const controller = await openTestPage<RankingsController>('/explore/rankings', new RankingsArgs({ bookTags }))
  await vi.waitFor(() => expect(controller.works.items.value.length).toBeGreaterThan(3), { interval: 1 })
  expect([BookTagSelection.isEmpty(controller.bookTags.value), bookTagsAvailable.value]).toEqual([true, false])
})

it('speaks the new language after a switch, and forgets a length that the server no longer knows', async () => {
  const controller = await openTestPage<RankingsController>(
    '/explore/rankings',
    new RankingsArgs({ categoryKey: 'fantasy' }),
  )
  await settled(controller)
  controller.lengthKey.value = 'gone'
  await find(i18nService).useLocale('zh-Hans')
  await vi.waitFor(() => expect(controller.lengthKey.value).toBeNull(), { interval: 1 })
  await settled(controller)
  expect(controller.works.items.value.length).toBeGreaterThan(0)
})
