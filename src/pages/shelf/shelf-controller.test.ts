import { beforeEach, expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { PersonalLibraryCapabilities } from '../../api/own-books/library-capabilities'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { readerReadingHistoryApi } from '../../api/reader/reader-reading-history-api'
import { applicationTab } from '../../common/application-tab'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { PersonalLibrarySession, personalLibrarySession } from '../../common/own-books/personal-library-session'
import { bookshelfSession } from '../../common/shelf/bookshelf-session'
import { blankPage, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { find, provide } from '../../core/registry'
import { accountFiles } from '../../core/storage/account-files'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { HttpAuthMode } from '../../net/http-auth-mode'
import { httpUtil } from '../../net/http-util'
import { ReaderLastPlaces } from '../../reader/session/last-places'
import { i18nService } from '../../text/i18n-service'
import { ShelfController } from './shelf-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const [leave, comeBack] = vi.hoisted(() => [new Set<() => void>(), new Set<() => void>()])
vi.mock('../../platform/app-lifecycle', () => ({
  listenToLifecycle: ({ paused = () => {}, resumed = () => {} }) => {
    leave.add(paused)
    comeBack.add(resumed)
    return () => comeBack.delete(resumed)
  },
}))
/** Ends what readers are made to wait for, which else takes as long as it needs, however busy the machine is. */
const firstMoment = vi.hoisted(() => ({ end: () => {} }))
vi.mock('../../platform/within', () => ({
  within: (_milliseconds: number, work: Promise<unknown>) =>
    Promise.race([work, new Promise<void>((resolve) => Object.assign(firstMoment, { end: resolve }))]),
}))
const route = '/shelf'
let server: LocalServer
let shelf: ShelfController

beforeEach(async () => {
  leave.clear()
  comeBack.clear()
  applicationTab.value = 'shelf'
  server = createLocalServer()
  const pages = { [route]: () => import('./shelf-page'), '/reader': blankPage, '/discussion-detail': blankPage }
  await signInTestReader(await startTestDevice(server.fetch, pages))
  shelf = await openTestPage<ShelfController>(route)
  await vi.waitFor(() => {
    expect([shelf.books.count.value, shelf.booklists.count.value]).not.toContain(null)
    expect(shelf.reminders.ofWorks.value).not.toEqual([])
  })
})

const titles = () => shelf.books.visible.value.map(({ title }) => title)

it('puts first what was read last', () =>
  expect(titles().slice(0, 3)).toEqual(['短斤少两', 'The Night Post', '本门只剩我和一只鸭子']))

/** The next start of the app, with what the device has kept. Of books that others share it keeps none. */
async function startAgain() {
  const history = find(readerReadingHistoryApi)
  const read = history.list(200)
  const kept = { value: await read.ask(), savedAt: new Date(), isFresh: false }
  vi.spyOn(history, 'list').mockReturnValue({ ...read, kept: () => kept })
  shelf.close()
  provide(personalLibrarySession, new PersonalLibrarySession())
  shelf = new ShelfController()
  shelf.markShown()
}

const sharedBook = () => shelf.books.visible.value.find(({ own }) => own && !own.isOwner)!

it('shows the books at its next start once all of them have their places', async () => {
  const before = titles()
  await startAgain()
  expect(shelf.isRestAwaited.value).toBe(true)
  await vi.waitFor(() => expect(shelf.isRestAwaited.value).toBe(false))
  expect(titles()).toEqual(before)
})

it('waits for own books also on a device that hasn’t heard of any', async () => {
  const before = titles()
  await find(accountFiles).folder('library').removeAll()
  server.next('/api/v1/reader/library', { delayMs: 50, times: 'always' })
  await startAgain()
  await vi.waitFor(() => expect(shelf.isRestAwaited.value).toBe(false))
  expect(titles()).toEqual(before)
})

it('waits for no own books where the device knows that the server lets nobody have any', async () => {
  const capabilities = vi.spyOn(find(readerLibraryApi), 'capabilities')
  capabilities.mockResolvedValue({ data: PersonalLibraryCapabilities({}), storable: true })
  await shelf.refreshBooks()
  capabilities.mockReturnValue(new Promise(() => {}))
  await startAgain()
  await vi.waitFor(() => expect(shelf.isRestAwaited.value).toBe(false))
  expect(shelf.books.canImport.value).toBe(false)
})

/** The next start on a slow line, which brings the book that the device lacks after all others. */
async function startSlowly() {
  const { title } = sharedBook()
  server.next('/api/v1/reader/library/books', { delayMs: 100 })
  await startAgain()
  await find(personalLibrarySession).catalogue.restore()
  return title
}

it.each([
  ['pulls', () => shelf.refreshBooks()],
  [
    'comes back to the app',
    () => {
      for (const resume of comeBack) resume()
    },
  ],
  [
    'sorts them',
    () => {
      shelf.books.sortBy('title')
      shelf.books.sortBy('recentRead')
    },
  ],
])('moves no book by what comes after the first moment, until the reader %s', async (_, act) => {
  const before = titles()
  const late = await startSlowly()
  firstMoment.end()
  await vi.waitFor(() => expect(titles()).toContain(late))
  expect(titles()).toEqual([...before.filter((title) => title !== late), late])
  await act()
  expect(titles()).toEqual(before)
})

it('brings all books into their order though the reader pulls before that moment is over', async () => {
  const before = titles()
  await startSlowly()
  const pull = shelf.refreshBooks()
  firstMoment.end()
  await pull
  expect(titles()).toEqual(before)
})

it('shows at once what the device has kept whole', async () => {
  const { accounts, ownBooks } = server.state
  ownBooks.put({ ...ownBooks.required(accounts.byIdentifier('reader')!, sharedBook().id), recipients: [] })
  await shelf.refreshBooks()
  server.next('/api/v1/reader', { delayMs: 100, times: 'always' })
  await startAgain()
  await vi.waitFor(() => expect(shelf.isRestAwaited.value).toBe(false))
  expect(find(bookshelfSession).isLoading.value).toBe(true)
})

it('puts first at once what was read here since the server was asked', async () => {
  const { id } = shelf.books.visible.value.findLast(({ own }) => !own)!
  const anchor = { paragraphIndex: 0, charStart: 0 }
  ReaderLastPlaces.save(find(localStorageService), id, { chapterId: 'any', share: 0.1, anchor, isFinished: false })
  await startAgain()
  expect(shelf.books.visible.value[0]!.id).toBe(id)
})

it('takes many books off together, keeps the refused one chosen', async () => {
  const [first, second, third] = shelf.books.visible.value
  const { manager } = shelf
  manager.start()
  for (const { key } of [first!, second!, third!]) manager.toggle(key)
  server.next(`/api/v1/reader/bookshelf/items/${second!.id}`, { status: 403 })
  expect(await manager.remove()).not.toBeNull()
  expect(manager.chosen.value.map(({ id }) => id)).toEqual([second!.id])
  expect(titles()).not.toContain(first!.title)
  expect([manager.isOn.value, shelf.handleBack(), manager.isOn.value]).toEqual([true, true, false])
})

it('shows what another device has done to an own book when the reader comes back to the app', async () => {
  const { accounts, ownBooks } = server.state
  const [book] = ownBooks.of(accounts.byIdentifier('reader')!)
  expect(titles()).toContain(book!.title)
  ownBooks.put({ ...book!, title: 'Renamed on the phone' })
  for (const resume of comeBack) resume()
  await vi.waitFor(() => expect(titles()).toContain('Renamed on the phone'))
})

it.each([
  ['opens the booklists', () => shelf.select('booklists')],
  [
    'comes back to the app',
    () => {
      shelf.section.value = 'booklists'
      for (const resume of comeBack) resume()
    },
  ],
  [
    'comes back to the tab',
    () => {
      shelf.section.value = 'booklists'
      applicationTab.value = 'home'
      applicationTab.value = 'shelf'
    },
  ],
])('shows a booklist no more that another device has deleted, when the reader %s', async (_, come) => {
  const own = () => shelf.booklists.own.items.value.map(({ collectionId }) => collectionId)
  const [gone, ...left] = own()
  await find(httpUtil).call({
    method: 'DELETE',
    path: `/api/v1/reader/collections/${gone}`,
    authMode: HttpAuthMode.requiredToken,
  })
  come()
  await vi.waitFor(() => expect(own()).toEqual(left))
})

it('shows in the morning what another device has saved at night', async () => {
  const { accounts, shelves } = server.state
  const account = accounts.byIdentifier('reader')!
  const shelved = shelves.of(account)
  const saved = works().find(({ id, standing }) => !standing && !shelved.includes(id))!
  shelves.set(account, [saved.id, ...shelved])
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - 8 * 3600_000)
  for (const pause of leave) pause()
  now.mockRestore()
  for (const resume of comeBack) resume()
  await vi.waitFor(() => expect(shelf.books.visible.value.map(({ id }) => id)).toContain(saved.id))
})

it('keeps everything as it was when the server fails', async () => {
  const before = [titles(), shelf.reminders.ofWorks.value, shelf.booklists.count.value]
  server.next('/api/v1/reader', { status: 500, times: 20 })
  await Promise.all([shelf.refreshBooks(), shelf.booklists.refresh()])
  expect([titles(), shelf.reminders.ofWorks.value, shelf.booklists.count.value]).toEqual(before)
  expect(shelf.books.hasFailed.value).toBe(true)
})

it('does not count own books alone when the saved ones could not be had', async () => {
  resetAccountScopedSessions()
  server.next('/api/v1/reader/bookshelf', { status: 500, times: 20 })
  await shelf.refreshBooks()
  expect([titles().length > 0, shelf.books.count.value]).toEqual([true, null])
  server.recover()
  await shelf.refreshBooks()
  expect(shelf.books.count.value).toBe(titles().length)
})

it('says that it tries again when it had nothing to show', async () => {
  const { isLoading, hasFailed, load } = shelf.books
  resetAccountScopedSessions()
  server.next('/api/v1/reader', { status: 500, times: 20 })
  await load()
  expect([isLoading.value, hasFailed.value]).toEqual([false, true])
  const retry = load()
  expect(isLoading.value).toBe(true)
  await retry
})

it('loads titles and news in the language that the reader changes to', async () => {
  find(i18nService).contentLocaleRevision.value++
  expect([find(bookshelfSession).isLoading.value, shelf.booklists.own.isRefreshing.value]).toEqual([true, true])
  expect(shelf.feed.list.isLoading.value).toBe(true)
})

it('narrows to books with news, which a finished one has only when they came after the reading', () => {
  const updated = shelf.reminders.updateTimes.value
  shelf.books.choose('hasUpdate')
  const shown = shelf.books.visible.value
  expect(shown.length).toBeGreaterThan(0)
  for (const { id, progress, lastReadAt, updatedAt } of shown) {
    expect(updated.has(id)).toBe(true)
    if ((progress ?? 0) >= 1) expect(lastReadAt).toBeLessThan(updatedAt!)
  }
})

it('clears news at once, and brings back what the server did not take', async () => {
  const [first, second] = shelf.reminders.ofWorks.value
  server.next(`/api/v1/reader/notifications/${second!.id}/read`, { status: 403 })
  const clearing = shelf.reminders.clear([first!, second!])
  expect(shelf.reminders.ofWorks.value).not.toContain(first)
  await clearing
  await shelf.reminders.load()
  const left = shelf.reminders.ofWorks.value.map(({ id }) => id)
  expect([left.includes(first!.id), left.includes(second!.id)]).toEqual([false, true])
})

it('leads from news to what it is about, which is then read', async () => {
  const [news] = shelf.reminders.ofWorks.value
  void shelf.openReminder(news!)
  await vi.waitFor(() => expect(navigator.currentRoute).toBe('/reader'))
  expect(shelf.reminders.ofWorks.value).not.toContain(news)
})

it('forgets a booklist that was deleted elsewhere', () => {
  const [booklist] = shelf.booklists.own.items.value
  find(myCollectionsSession).markDeleted(booklist!.collectionId)
  expect(shelf.booklists.own.items.value).not.toContainEqual(booklist)
})

it('loads the feed when somebody looks at it', async () => {
  expect(shelf.feed.list.items.value).toEqual([])
  shelf.select('discussion')
  await vi.waitFor(() => expect(shelf.feed.list.items.value.length).toBeGreaterThan(0))
  shelf.feed.filter.value = 'essays'
  const shown = shelf.feed.list.items.value.filter(shelf.feed.isWanted)
  expect(new Set(shown.map(({ type }) => type))).toEqual(new Set(['essay']))
})
