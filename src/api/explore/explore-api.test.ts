import { beforeEach, expect, it } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { testHttp } from '../../net/test-http'
import { provideTexts } from '../../text/provide-texts'
import { BookTagSelection } from './book-tag-selection'
import { CatalogClassification } from './classification'
import { ExploreApi } from './explore-api'

let api: ExploreApi

beforeEach(async () => {
  await provideTexts('en')
  api = new ExploreApi(testHttp(createLocalServer().fetch))
})

it('finds works by category, tag and words, page after page', async () => {
  const { items } = await api.catalogCategories().ask()
  const categoryKey = items.find(({ workCount }) => workCount > 1)!.key
  const ranking = await api.rankings({ board: 'popular', categoryKey, limit: 1 }).ask()
  expect([ranking.items.length, ranking.nextCursor !== null]).toEqual([1, true])
  const counts = await api.bookTagCounts().ask()
  const bookTags = BookTagSelection.toggle(BookTagSelection.none, 'content', 'mystery')
  expect(await api.bookTagCount(bookTags).ask()).toBe(counts.get('content.mystery'))
  const [work] = ranking.items
  const found = await api.search({ query: work!.work.title }).ask()
  expect(found.items.map(({ workId }) => workId)).toContain(work!.work.workId)
  expect((await api.publicBooklists(10).ask()).items.length).toBeGreaterThan(0)
})

it('refuses a list whose filter the server has ignored', async () => {
  const ignoring = new ExploreApi(testHttp(async () => Response.json({ items: [] })))
  await expect(ignoring.rankings({ board: 'popular', categoryKey: 'mystery' }).ask()).rejects.toThrow()
})

it('keeps domains for books of knowledge, and each key once', () => {
  const chosen = BookTagSelection.fromJson({
    form_key: 'Novel',
    content_keys: ['mystery', 'mystery', 'horror', 'war', 'family'],
    domain_keys: ['law'],
  })
  expect(chosen).toEqual({ formKey: null, contentKeys: ['mystery', 'horror', 'war'], domainKeys: [] })
  const learned = BookTagSelection.fromJson({ content_keys: ['knowledge'], domain_keys: ['law'] })
  expect([learned.domainKeys, BookTagSelection.toggle(learned, 'content', 'knowledge').domainKeys]).toEqual([
    ['law'],
    [],
  ])
  expect(BookTagSelection.toggle(chosen, 'content', 'literary', 3)).toEqual(chosen)
})

it('says of a work only what is known', () => {
  const value = (name: string, axis = 'mood') => ({
    key: `${axis}.${name}`,
    axis,
    value: name,
    axis_label: 'M',
    label: name,
  })
  const fields = [
    { axis: 'mood', value_state: 'known', values: [value('gentle'), value('unknown'), value('x', 'other')] },
    { axis: 'mood', value_state: 'unclear', values: 'nothing' },
  ]
  expect(CatalogClassification({ status: 'current', fields }).map(({ key }) => key)).toEqual(['mood.gentle'])
  expect(CatalogClassification({ status: 'stale' })).toEqual([])
})
