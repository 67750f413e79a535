import { beforeEach, expect, it, vi } from 'vitest'
import { Latest } from '../core/latest'
import { Failure } from '../platform/failure'
import { RefreshableList } from './refreshable-list'

type Answer = readonly string[] | null | Failure

const owner = { isClosed: false }
let scope: string
let answers: ((answer: Answer) => void)[]
let list: RefreshableList<string>
const log = vi.spyOn(console, 'warn').mockImplementation(() => {})

beforeEach(() => {
  owner.isClosed = false
  scope = 'followers'
  answers = []
  log.mockClear()
  list = new RefreshableList(new Latest(owner, () => scope), {
    source: 'FollowListController',
    loadFailureMessage: 'failed',
    fetchItems: () =>
      new Promise((resolve, reject) =>
        answers.push((answer) => (answer instanceof Failure ? reject(answer) : resolve(answer))),
      ),
  })
})

async function loaded(load: () => Promise<void>, answer: Answer) {
  const done = load()
  answers.pop()!(answer)
  await done
}

const state = () => [list.items.value, list.isLoading.value, list.loadError.value?.message ?? null]

it('keeps what it shows when a refresh fails, and says so once', async () => {
  await loaded(list.loadPage, ['a'])
  await loaded(list.refreshAll, new Failure('offline'))
  expect(state()).toEqual([['a'], false, null])
  expect([list.consumeRefreshFailure(), list.consumeRefreshFailure()]).toEqual([true, false])
})

it('is empty after a failed load, until one succeeds', async () => {
  await loaded(list.loadPage, ['a'])
  await loaded(list.loadPage, new Failure('offline'))
  await loaded(list.refreshAll, null)
  expect(state()).toEqual([[], false, 'offline'])
  await loaded(list.refreshAll, ['b'])
  expect(state()).toEqual([['b'], false, null])
})

it('takes the answer to the newest load, in whatever order they come', async () => {
  const loads = [list.loadPage(), list.refreshAll()]
  answers[0]!(['old'])
  await loads[0]
  expect(state()).toEqual([[], true, null])
  answers[1]!(['new'])
  await loads[1]
  expect(state()).toEqual([['new'], false, null])
})

it.each([
  ['the page closed', () => Object.assign(owner, { isClosed: true })],
  ['the page switched to another list', () => (scope = 'following')],
])('drops what arrives after %s', async (_case, change) => {
  const loads = [list.loadPage()]
  change()
  answers[0]!(new Failure('late'))
  await Promise.all(loads)
  expect([list.items.value, list.loadError.value, log.mock.calls.length]).toEqual([[], null, 0])
})
