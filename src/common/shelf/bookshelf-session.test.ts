import { beforeEach, expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { readerBookshelfApi } from '../../api/shelf/reader-bookshelf-api'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { inNoTime, signInTestReader, startTestDevice } from '../test-device'
import { BookshelfSession, bookshelfSession } from './bookshelf-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const itemsPath = '/api/v1/reader/bookshelf/items'
let server: LocalServer
let storage: LocalStorageService
let shelf: BookshelfSession
let workId: string

beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch)
  await signInTestReader(storage)
  shelf = find(bookshelfSession)
  await shelf.refresh()
  workId = works().find(({ id }) => !shelf.isInBookshelf(id))!.id
})

it('shows a choice at once, counts it, and ends as the last tap says', async () => {
  const saving = [shelf.toggle(workId), shelf.toggle(workId), shelf.toggle(workId)]
  expect([shelf.isInBookshelf(workId), shelf.displayCount(workId, 10, false)]).toEqual([true, 11])
  expect(await Promise.all(saving)).toEqual([true, true, true])
  expect(shelf.works.value.some((work) => work.workId === workId)).toBe(true)
  await shelf.toggle(workId)
  expect([shelf.isInBookshelf(workId), shelf.displayCount(workId, 0, true)]).toEqual([false, 0])
})

it('shows what another device has chosen since, also where a page has an older answer', async () => {
  await shelf.toggle(workId)
  await find(readerBookshelfApi).remove(workId)
  await shelf.refresh()
  expect(shelf.isInBookshelf(workId, false)).toBe(false)
})

it('goes back to the choice before when the server refuses the next one, not to an older answer', async () => {
  await shelf.toggle(workId)
  server.next(itemsPath, { status: 403 })
  expect(await shelf.toggle(workId)).toBe(false)
  expect(shelf.isInBookshelf(workId, false)).toBe(true)
})

it('saves at the next start what the page took with it when it was left', async () => {
  vi.spyOn(find(readerBookshelfApi), 'add').mockReturnValueOnce(new Promise(() => {}))
  void shelf.toggle(workId)
  const left = storage.getString(storage.accountKey('kept.shelf'))!
  storage = await startTestDevice(server.fetch)
  await signInTestReader(storage)
  storage.setString(storage.accountKey('kept.shelf'), left)
  const add = vi.spyOn(find(readerBookshelfApi), 'add')
  // An app that starts asks for much at once.
  server.next(itemsPath, { status: 429 })
  const next = new BookshelfSession()
  await vi.waitFor(() => expect(next.isInBookshelf(workId)).toBe(true))
  await vi.waitFor(() => expect(next.works.value.some((work) => work.workId === workId)).toBe(true))
  await vi.waitFor(() => expect(storage.getString(storage.accountKey('kept.shelf'))).toBeNull())
  new BookshelfSession()
  await new Promise((resolve) => setTimeout(resolve))
  expect(add.mock.calls).toEqual([[workId], [workId]])
})

it('is there at a start without a network, also when a work was saved just before and the new list never came', async () => {
  const before = shelf.works.value.length
  server.next(itemsPath, {})
  server.next('/api/v1/reader/bookshelf', { drop: 'request', times: 'always' })
  expect(await inNoTime(() => shelf.toggle(workId))).toBe(true)
  const next = new BookshelfSession()
  await inNoTime(next.refresh)
  expect(next.works.value).toHaveLength(before)
})

it.each([true, false])(
  'ends as the reader chose last, whichever tab they turn it round in (the first: %s)',
  async (inFirst) => {
    const { add } = find(readerBookshelfApi)
    const delays = [20, 60]
    vi.spyOn(find(readerBookshelfApi), 'add').mockImplementation(async (id) => {
      await new Promise((resolve) => setTimeout(resolve, delays.shift()))
      return add(id)
    })
    const saving = shelf.toggle(workId)
    const second = new BookshelfSession()
    await vi.waitFor(() => expect(second.isInBookshelf(workId)).toBe(true), { interval: 1 })
    await Promise.all([saving, (inFirst ? shelf : second).toggle(workId)])
    // Whatever is still on its way arrives.
    await new Promise((resolve) => setTimeout(resolve, 100))
    await vi.waitFor(async () => {
      const onServer = (await find(readerBookshelfApi).list().ask()).some((work) => work.workId === workId)
      expect([onServer, shelf.isInBookshelf(workId), second.isInBookshelf(workId)]).toEqual([false, false, false])
    })
  },
)

it('shows in every open tab how it stands, also where the reader has chosen otherwise before', async () => {
  const other = new BookshelfSession()
  await shelf.toggle(workId)
  await vi.waitFor(() => expect(other.isInBookshelf(workId)).toBe(true))
  await other.toggle(workId)
  await vi.waitFor(() => expect(shelf.isInBookshelf(workId)).toBe(false))
})

it('asks only once how it stands after another tab has taken many works off', async () => {
  const other = new BookshelfSession()
  await new Promise((resolve) => setTimeout(resolve))
  const ids = shelf.works.value.slice(0, 5).map((work) => work.workId)
  const ask = vi.spyOn(find(readerBookshelfApi), 'list')
  await shelf.removeAll(ids)
  await vi.waitFor(() => expect(ids.some((id) => other.isInBookshelf(id, true))).toBe(false))
  // That of the tab itself.
  expect(ask).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(2))
})

it('brings nothing back for somebody else', async () => {
  server.next(itemsPath, { status: 403, delayMs: 20 })
  const saving = shelf.toggle(workId)
  await new Promise((resolve) => setTimeout(resolve, 5))
  storage.clearAuthToken()
  resetAccountScopedSessions()
  await saving
  expect([shelf.isInBookshelf(workId), await shelf.toggle(workId)]).toEqual([false, false])
})
