import { beforeEach, expect, it, vi } from 'vitest'
import { idOf } from '../../../server/library/ids'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { ReaderAnnotationScope } from '../../api/reader/annotation-scope'
import { ReaderBookmarkPosition } from '../../api/reader/bookmark'
import { readerHighlightApi } from '../../api/reader/reader-highlight-api'
import { find } from '../../core/registry'
import { httpUtil } from '../../net/http-util'
import { inNoTime, signInTestReader, startTestDevice } from '../test-device'
import { ReaderBookmarkSession } from './reader-bookmark-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const path = '/api/v1/reader/bookmarks'
const work = works().find(({ access, chapters }) => access === 'free' && chapters().length > 1)!
const chapterId = work.chapters()[0]!.id
const scope = ReaderAnnotationScope.work(work.id)
const added = { workId: work.id, chapterId, locale: 'en', position: null, existing: null }
const addedAt = (offset: number) => ({
  ...added,
  position: ReaderBookmarkPosition({ paragraph_id: 'p', paragraph_index: 0, offset, source_locale: 'en' }),
})

let server: LocalServer
let session: ReaderBookmarkSession

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  session = new ReaderBookmarkSession()
})

const marks = () => session.within(scope, chapterId).length

it('shows a bookmark at once, sends it once for two quick taps, and takes it away again', async () => {
  const writes = [session.change(added), session.change(added)]
  expect([marks(), session.isPending(scope, chapterId)]).toEqual([1, true])
  await Promise.all(writes)
  expect([marks(), session.isPending(scope, chapterId)]).toEqual([1, false])
  expect(server.log.filter(({ method }) => method === 'PUT')).toHaveLength(1)
  await session.change({ ...added, existing: session.within(scope, chapterId)[0]! })
  await session.ensure(scope, { force: true })
  expect(marks()).toBe(0)
})

it('sends a bookmark that was made in a tunnel once the line is back', async () => {
  server.next('/api/v1/reader', { drop: 'request', times: 'always' })
  await inNoTime(async () => {
    const write = session.change(added)
    await new Promise((resolve) => setTimeout(resolve, 60_000))
    server.recover()
    // Behind it, the app asks for much at once.
    server.next(`/api/v1/reader/bookmarks/${added.chapterId}`, { status: 429 })
    await write
  })
  await session.ensure(scope, { force: true })
  expect(marks()).toBe(1)
})

it('goes on after a restart with a bookmark that the server doesn’t know yet', async () => {
  server.next(path, { status: 503, delayMs: 60_000 })
  void session.change(added)
  new ReaderBookmarkSession()
  const onServer = async () =>
    (await find(readerHighlightApi).bookmarks({ workId: work.id, cursor: null, limit: 9 })).items
  await vi.waitFor(async () => expect(await onServer()).toHaveLength(1))
})

it('keeps the place of one in an own book that the device doesn’t know yet', async () => {
  const [bookId, unitId] = [idOf('own-book', 'ferry-log'), idOf('own-unit', 'ferry-log-01')]
  const at = (offset: number) => ({
    paragraphIndex: 0,
    offset,
    textPrefix: '',
    textSuffix: '',
    paragraphContentHash: null,
  })
  await session.setPersonal({ bookId, unitId, isMarked: true, position: at(7) })
  await new ReaderBookmarkSession().setPersonal({ bookId, unitId, isMarked: true, position: at(90) })
  expect(server.log.filter(({ method }) => method === 'PUT')).toHaveLength(1)
})

it('goes back when the server refuses, and keeps what was done while a list was on its way', async () => {
  await session.ensure(scope)
  server.next(path, { status: 400 })
  await expect(session.change(added)).rejects.toThrow()
  expect(marks()).toBe(0)
  server.next(path, { delayMs: 60 })
  const load = session.ensure(scope, { force: true })
  await new Promise((resolve) => setTimeout(resolve, 20))
  await session.change(added)
  await load
  expect(marks()).toBe(1)
})

it('sends what was marked and taken away in a tunnel also where another device has done the same elsewhere', async () => {
  vi.spyOn(find(httpUtil), 'bookmarkPositionsEnabled', 'get').mockReturnValue(true)
  const { addBookmarkPosition, removeBookmarkPosition } = find(readerHighlightApi)
  const elsewhere = (offset: number) => addBookmarkPosition(chapterId, 'en', addedAt(offset).position)
  const inTunnel = (change: Parameters<typeof session.change>[0], others: () => Promise<unknown>) =>
    inNoTime(async () => {
      server.next(path, { drop: 'request', times: 'always' })
      const write = session.change(change)
      await new Promise((resolve) => setTimeout(resolve, 60_000))
      server.recover()
      await others()
      await write
    })
  const places = () => session.within(scope, chapterId).map(({ position }) => position?.offset)
  await inTunnel(addedAt(1), () => elsewhere(2))
  expect(places().sort()).toEqual([1, 2])
  const [first, second] = session.within(scope, chapterId)
  await inTunnel({ ...added, existing: first! }, () => removeBookmarkPosition(second!))
  await session.ensure(scope, { force: true })
  expect(places()).toEqual([])
})

it('sends a bookmark once whose answer got lost while an older list was on its way, however the list names its language', async () => {
  vi.spyOn(find(httpUtil), 'bookmarkPositionsEnabled', 'get').mockReturnValue(true)
  const api = find(readerHighlightApi)
  const { bookmarks } = api
  vi.spyOn(api, 'bookmarks').mockImplementation(async (query) => {
    const list = await bookmarks(query)
    return { ...list, items: list.items.map((mark) => ({ ...mark, locale: 'en-GB' })) }
  })
  server.next(path, { delayMs: 60 })
  void session.ensure(scope)
  const asked = (start: string) => server.log.filter((request) => request.path.startsWith(start)).length
  await vi.waitFor(() => expect(asked(path)).toBe(1), { interval: 1 })
  server.next(`${path}/`, { drop: 'answer' })
  await session.change(added)
  expect([marks(), asked(`${path}/`)]).toEqual([1, 1])
})

it('asks again after a failure only when told to', async () => {
  server.next(path, { times: 'always', status: 400 })
  await session.ensure(scope)
  expect(session.failureOf(scope)).not.toBeNull()
  server.recover()
  await session.ensure(scope)
  expect(session.failureOf(scope)).not.toBeNull()
  await session.ensure(scope, { force: true })
  expect(session.failureOf(scope)).toBeNull()
})

it('shows what the server has made of a change whose answer got lost, and removes one place only', async () => {
  const positions = `/api/v1/reader/bookmarks/${chapterId}/positions`
  vi.spyOn(find(httpUtil), 'bookmarkPositionsEnabled', 'get').mockReturnValue(true)
  await session.change(addedAt(1))
  server.next(positions, { drop: 'answer' })
  await session.change(addedAt(2))
  expect(marks()).toBe(2)
  server.next(positions, { drop: 'answer' })
  await inNoTime(() => session.change({ ...added, existing: session.within(scope, chapterId)[0]! }))
  await session.ensure(scope, { force: true })
  expect(marks()).toBe(1)
  vi.spyOn(find(httpUtil), 'bookmarkPositionsEnabled', 'get').mockReturnValue(false)
  await session.change({ ...added, existing: session.within(scope, chapterId)[0]! }).catch(() => {})
  expect(server.log.filter(({ method }) => method === 'PUT')).toEqual([])
})
