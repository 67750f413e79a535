import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { signInTestReader } from '../../common/test-device'
import { dismissedWorks } from '../../core/storage/home-dismissals'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { startReaderDevice } from '../../reader/session/test-reader'
import { Dismissing } from './actions/dismissing'
import { HomeController } from './home-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
let server: LocalServer
let storage: LocalStorageService

beforeEach(async () => {
  server = createLocalServer()
  storage = await startReaderDevice(server.fetch)
})

let opened: HomeController | null = null
afterEach(() => opened?.close())

async function open() {
  const home = new HomeController()
  opened = home
  // What floats over the feed is no part of this.
  vi.spyOn(home, 'bringTools').mockReturnValue(new Promise(() => {}))
  await vi.waitFor(() => expect(home.feed.list.items.value.length).toBeGreaterThan(5))
  return { home, feed: home.feed, key: () => home.feed.current.value?.key }
}

const works = (home: HomeController) =>
  home.feed.list.items.value.flatMap((item) =>
    item.kind === 'work' ? [{ ...item, id: item.feedWork.work.workId }] : [],
  )

it('stays at the item in view, whatever comes and goes before it', async () => {
  const { home, feed, key } = await open()
  const [first, , third] = works(home)
  feed.show(2)
  expect(key()).toBe(third!.key)
  const putBack = feed.hide(first!.key)!
  expect([key(), feed.pager.index.value]).toEqual([third!.key, 1])
  putBack(false)
  expect([key(), feed.pager.index.value]).toEqual([third!.key, 2])
})

it('goes on in a work where its opening ends', async () => {
  await signInTestReader(storage)
  const { home } = await open()
  const [first] = works(home)
  const trial = home.trials.of(first!)
  await trial.ensure()
  const push = vi.spyOn(navigator, 'push').mockResolvedValue(undefined)
  home.continueReading(first!, trial)
  const nextAnchor = { chapterId: expect.any(String), paragraphIndex: expect.any(Number) }
  expect(push).toHaveBeenCalledWith(
    '/reader',
    expect.objectContaining({ workId: first!.id, options: { nextAnchor: expect.objectContaining(nextAnchor) } }),
  )
  push.mockRestore()
})

it('asks for more before the end is reached', async () => {
  const { feed } = await open()
  const count = feed.list.items.value.length
  feed.show(count - 2)
  await vi.waitFor(() => expect(feed.list.items.value.length).toBeGreaterThan(count))
})

it('hides a work for this reader, tells the server, and gives it back', async () => {
  await signInTestReader(storage)
  const { home, feed, key } = await open()
  const dismissing = new Dismissing(home, [feed])
  const [first, second] = works(home)
  const told = () => server.log.filter(({ path }) => path.includes('dismissed-works')).map(({ method }) => method)

  dismissing.dismiss({ kind: 'work', id: first!.id, key: first!.key })
  await vi.waitFor(() => expect(key()).toBe(second!.key))
  expect(dismissedWorks.ids(storage)).toContain(first!.id)
  dismissing.undo()
  await vi.waitFor(() => expect(key()).toBe(first!.key))
  await vi.waitFor(() => expect(told()).toEqual(['PUT', 'DELETE']))
  expect([dismissedWorks.ids(storage).size, dismissing.offer.value]).toEqual([0, null])
})

it('brings back what the server refuses to hide, and leaves a reader alone who has read on', async () => {
  await signInTestReader(storage)
  const { home, feed, key } = await open()
  const dismissing = new Dismissing(home, [feed])
  const [first, , third] = works(home)
  server.next('/api/v1/reader/dismissed-works', { status: 400, delayMs: 50, times: 'always' })
  dismissing.dismiss({ kind: 'work', id: first!.id, key: first!.key })
  await vi.waitFor(() => expect(works(home)[0]!.key).not.toBe(first!.key))
  feed.show(feed.list.items.value.findIndex((item) => item.key === third!.key))
  await vi.waitFor(() => expect(works(home)[0]!.key).toBe(first!.key))
  expect([key(), dismissedWorks.ids(storage).size]).toEqual([third!.key, 0])
})

it('tells the server after signing in what a guest has hidden, also once the line is back', async () => {
  const window = new EventTarget()
  vi.stubGlobal('addEventListener', window.addEventListener.bind(window))
  const { home, feed } = await open()
  const dismissing = new Dismissing(home, [feed])
  const [first] = works(home)
  dismissing.dismiss({ kind: 'work', id: first!.id, key: first!.key })
  const told = () => server.log.filter(({ path }) => path === `/api/v1/reader/dismissed-works/${first!.id}`).length
  server.next('/api/v1/reader/dismissed-works', { status: 503, times: 'always' })
  await signInTestReader(storage)
  await vi.waitFor(() => expect(told()).toBe(1))
  server.recover()
  await vi.waitFor(() => {
    window.dispatchEvent(new Event('online'))
    expect(dismissedWorks.unsyncedIds(storage)).toEqual([])
  })
})

it('fetches the openings around the reader anew once an account is gone from the device', async () => {
  await signInTestReader(storage)
  await open()
  const trials = () => server.log.filter(({ path }) => path.endsWith('/trial')).length
  await vi.waitFor(() => expect(trials()).toBe(3))
  storage.clearAuthToken()
  await vi.waitFor(() => expect(trials()).toBe(6))
})

it('asks for its tools again with the next card: they may not have come with the first', async () => {
  const { home, feed } = await open()
  const bring = vi.mocked(home.bringTools)
  await vi.waitFor(() => expect(bring).toHaveBeenCalled())
  bring.mockClear()
  feed.show(1)
  await vi.waitFor(() => expect(bring).toHaveBeenCalled())
})
