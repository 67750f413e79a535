import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { BookTagSelection } from '../../api/explore/book-tag-selection'
import { startTestDevice } from '../test-device'
import { BookTagFilterController } from './book-tag-filter-controller'

let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  await startTestDevice(server.fetch)
})

const countings = () => server.log.filter(({ path }) => path.endsWith('/book-tags/count'))

it('counts the works once for several quick taps', async () => {
  const filter = new BookTagFilterController({ tags: BookTagSelection.none, showCounts: true, languages: new Map() })
  filter.markShown()
  for (const key of ['mystery', 'crime', 'crime']) filter.toggle('content', key)
  await vi.waitFor(() => expect(filter.resultCount.value).toBeGreaterThan(0), { interval: 5 })
  expect([countings().length, filter.resultCount.value]).toEqual([1, filter.countOf('content', 'mystery')])
  filter.reset()
  expect([filter.resultCount.value, filter.selectedCount, filter.pane.value]).toEqual([null, 0, 'form'])
  filter.close()
})

it('leaves the subjects of nonfiction when the reader takes nonfiction out', () => {
  const filter = new BookTagFilterController({ tags: BookTagSelection.none })
  filter.toggle('content', 'knowledge')
  filter.open('domain')
  filter.toggle('domain', 'law')
  expect([filter.pane.value, filter.selectedCount]).toEqual(['domain', 2])
  filter.toggle('content', 'knowledge')
  expect([filter.pane.value, filter.selectedCount]).toEqual(['content', 0])
  filter.close()
})
