import { beforeEach, expect, it } from 'vitest'
import { Latest, type Read } from '../../core/latest'
import type { Page } from '../../core/model'
import { forgetAllServices } from '../../core/registry'
import { later } from '../../core/test-later'
import { Failure } from '../../platform/failure'
import { PagedList } from './paged-list'

class Offline extends Failure {}

interface Work {
  readonly id: string
  readonly liked?: boolean
}

const page = (ids: string, nextCursor: string | null = null): Page<Work> => ({
  items: [...ids].map((id) => ({ id })),
  nextCursor,
})

/** What the server says to each question, in turn; a function decides when it answers. */
let answers: (Page<Work> | Failure | Promise<Page<Work>>)[]
let kept: Page<Work> | null
let list: PagedList<Work>

const ask = (cursor?: string): Read<Page<Work>> => ({
  kept: () => (kept && cursor === undefined ? { value: kept, savedAt: new Date(), isFresh: false } : null),
  ask: async () => {
    const answer = await answers.shift()!
    if (answer instanceof Failure) throw answer
    return answer
  },
})

const ids = () => list.items.value.map(({ id }) => id).join('')

beforeEach(() => {
  forgetAllServices()
  kept = null
  list = new PagedList(new Latest({ isClosed: false }), ask, ({ id }) => id, { startsLater: true })
})

it('loads page after page, each item once, and stops at a cursor that comes again', async () => {
  answers = [page('abb', '1'), page('bc', '2'), page('d', '1')]
  await list.load()
  while (list.end.value === 'more') await list.more()
  expect([ids(), list.end.value, answers.length]).toEqual(['abcd', 'end', 0])
})

it('asks no further after three pages that brought nothing new, until the reader does', async () => {
  answers = [page('a', '1'), page('', '2'), page('a', '3'), page('', '4'), page('', '5'), page('b', '6')]
  await list.load()
  const goOn = async () => {
    do await list.more()
    while (list.end.value === 'more')
  }
  await goOn()
  expect([ids(), list.end.value, answers.length]).toEqual(['a', 'paused', 2])
  await list.more()
  await list.more()
  expect([ids(), list.end.value]).toEqual(['ab', 'more'])
})

it('takes pages without anything that the reader wants to see for empty ones', async () => {
  const isWanted = ({ id }: Work) => id === 'x'
  list = new PagedList(new Latest({ isClosed: false }), ask, ({ id }) => id, { startsLater: true, isWanted })
  answers = [page('a', '1'), page('b', '2'), page('cx', '3'), page('d', '4'), page('e', '5'), page('f', '6'), page('x')]
  await list.load()
  while (list.end.value === 'more') await list.more()
  expect([ids(), list.end.value]).toEqual(['abcxdef', 'paused'])
})

it('shows what is kept, and keeps it when the server cannot be reached', async () => {
  kept = page('ab')
  answers = [new Offline('')]
  const loading = list.load()
  expect([ids(), list.isLoading.value]).toEqual(['ab', false])
  await loading
  expect([ids(), list.failure.value]).toEqual(['ab', null])
})

it('fails with nothing to show, and recovers', async () => {
  answers = [new Offline(''), page('')]
  await list.load()
  expect([list.failure.value, list.isEmpty.value]).toEqual([expect.any(Offline), false])
  await list.load()
  expect([list.failure.value, list.isEmpty.value]).toEqual([null, true])
})

it('shows its first items together with what stands above them', async () => {
  const above = later<void>()
  const options = { startsLater: true, alongside: () => above.promise }
  list = new PagedList(new Latest({ isClosed: false }), ask, ({ id }) => id, options)
  answers = [page('a')]
  const load = list.load()
  await new Promise((resolve) => setTimeout(resolve))
  expect(ids()).toBe('')
  above.resolve()
  await load
  expect(ids()).toBe('a')
})

it('drops a next page that arrives after a refresh', async () => {
  const late = later<Page<Work>>()
  answers = [page('ab', '1'), late.promise, page('xy', '2'), page('z')]
  await list.load()
  const more = list.more()
  await list.refresh()
  late.resolve(page('cd'))
  await more
  expect([ids(), list.end.value]).toEqual(['xy', 'more'])
  await list.more()
  expect(ids()).toBe('xyz')
})

it('refreshes as far as the reader has come, all at once, where it is asked to', async () => {
  list = new PagedList(new Latest({ isClosed: false }), ask, ({ id }) => id, { startsLater: true, keepsLength: true })
  const late = later<Page<Work>>()
  answers = [page('ab', '1'), page('cd', '2'), page('xa', '1'), late.promise, page('e')]
  await list.load()
  await list.more()
  const refresh = list.refresh()
  expect(ids()).toBe('abcd')
  late.resolve(page('bc', '2'))
  await refresh
  expect(ids()).toBe('xabc')
  await list.more()
  expect(ids()).toBe('xabce')
})

it('offers another try for a next page that failed', async () => {
  answers = [page('a', '1'), new Offline(''), page('b')]
  await list.load()
  await list.more()
  expect(list.end.value).toBe('failed')
  await list.more()
  expect(ids()).toBe('ab')
})

it('keeps what was changed here while an older answer was on its way', async () => {
  const late = later<Page<Work>>()
  answers = [page('abc'), late.promise]
  await list.load()
  const refresh = list.refresh()
  const restore = list.remove('b')
  list.put({ id: 'n' })
  list.update('a', (work) => ({ ...work, liked: true }))
  late.resolve(page('abc'))
  await refresh
  expect([ids(), list.items.value[1]]).toEqual(['nac', { id: 'a', liked: true }])
  restore()
  expect(ids()).toBe('nbac')
})

it('goes on with the next page after a refresh that failed while one was on its way', async () => {
  const next = later<Page<Work>>()
  answers = [page('a', '1'), next.promise, new Offline('offline'), page('b')]
  await list.load()
  void list.more()
  expect(await list.refresh()).toBe(false)
  next.resolve(page('c'))
  expect(list.end.value).toBe('more')
  await list.more()
  expect([ids(), list.end.value]).toEqual(['ab', 'end'])
})
