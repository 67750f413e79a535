/*
 * Drives the import and book pages through their controllers, with a local server behind them, and
 * checks bookContents by itself at the end. Before a test runs, a new server is made, a device is
 * started with both page modules and a reader signs in. The file picker and the app lifecycle are
 * mocked, so a test hands over its file through chosen, and nothing pauses or resumes a page.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { idOf } from '../../../server/library/ids'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { testEpub } from '../../../server/own-books/test-epub'
import { PersonalLibraryReadingState, PersonalLibraryUnitSummary } from '../../api/own-books/library-book'
import { personalLibrarySession } from '../../common/own-books/personal-library-session'
import { PersonalLibraryBookArgs } from '../../common/route-arguments/own-books-routes'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { bookContents } from './book-contents'
import type { PersonalLibraryBookController } from './personal-library-book-controller'
import type { PersonalLibraryImportController } from './personal-library-import-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {}, askBeforeUnload: () => () => {} }))
let chosen: File | null = null
// Vitest lifts this mock above the imports. That works because chosen is read when pickFile is
// called, not when the factory runs.
vi.mock('../../platform/pick-file', () => ({ pickFile: async () => chosen }))

const [importRoute, bookRoute] = ['/shelf/personal-library/import', '/shelf/personal-library/book'] as const
let server: LocalServer

beforeEach(async () => {
  // Faked timers fire by themselves, one after the other, so the delays here cost no real waiting
  // and no test has to advance the clock.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] }).setTimerTickMode('nextTimerAsync')
  server = createLocalServer()
  const pages = {
    [importRoute]: () => import('./personal-library-import-page'),
    [bookRoute]: () => import('./personal-library-book-page'),
  }
  await signInTestReader(await startTestDevice(server.fetch, pages))
  // chooseFile takes the capabilities as they stand and doesn't wait for them, so they have to be
  // there before a page opens.
  await find(personalLibrarySession).catalogue.loadCapabilities()
  await find(personalLibrarySession).catalogue.sync()
})
afterEach(() => void vi.useRealTimers())

const epub = (name = 'lighthouse.epub') => new File([new Uint8Array(testEpub())], name)

it('follows a file to its book, also from a page that was opened while it was sent', async () => {
  chosen = epub()
  // The delay keeps the upload going while the first page is popped and a second one opens, which
  // must then pick it up from the library.
  server.next('/api/v1/reader/library/imports', { delayMs: 200 })
  await (await openTestPage<PersonalLibraryImportController>(importRoute)).chooseFile()
  navigator.pop()
  const page = await openTestPage<PersonalLibraryImportController>(importRoute)
  expect(page.upload.value?.fileName).toBe('lighthouse.epub')
  await vi.waitFor(() => expect(navigator.currentRoute).toBe(bookRoute))
  // The book has taken the import page's place; a push would have left three pages.
  expect(navigator.pages).toHaveLength(2)
  expect(navigator.topPage.value?.args).toEqual({ bookId: find(personalLibrarySession).books.value.at(-1)?.bookId })
})

it('begins anew after an import was stopped, and after a file that nobody could read', async () => {
  const page = await openTestPage<PersonalLibraryImportController>(importRoute)
  chosen = epub()
  await page.chooseFile()
  // cancel does nothing without a session, so this waits for one. subscribe also calls back at
  // once with the present value, so an import that is already there isn't missed.
  await new Promise<void>((resolve) => page.current.subscribe((current) => current && resolve()))
  await page.cancel()
  expect([page.current.value, page.upload.value]).toEqual([null, null])
  // The first has readable bytes under a wrong name, the second has a size of 0. Neither is sent,
  // so upload stays null.
  for (const file of [epub('book.pdf'), new File([], 'empty.txt')]) {
    chosen = file
    await page.chooseFile()
    expect([page.isRejected.value, page.upload.value]).toEqual([true, null])
  }
  chosen = epub()
  await page.chooseFile()
  await vi.waitFor(() => expect(navigator.currentRoute).toBe(bookRoute))
})

it('closes a book that was taken back, and asks no more for it', async () => {
  const bookId = idOf('own-book', 'grandmothers-jars')
  const page = await openTestPage<PersonalLibraryBookController>(bookRoute, new PersonalLibraryBookArgs(bookId))
  await vi.waitFor(() => expect(page.detail.value?.units.length).toBeGreaterThan(0))
  const owner = server.state.accounts.byIdentifier('frozen@varnel.example')!
  server.state.ownBooks.put({ ...server.state.ownBooks.required(owner, bookId), recipients: [] })
  await page.load()
  expect([page.isLost.value, page.detail.value]).toEqual([true, null])
  // An unchanged log shows that load gives up on a lost book before it sends a request.
  const asked = server.log.length
  await page.load()
  expect(server.log).toHaveLength(asked)
})

const units = (...boilerplate: readonly boolean[]) =>
  boilerplate.map((it, place) => PersonalLibraryUnitSummary({ unit_id: `u${place}`, unit_no: place, boilerplate: it }))
const place = (unit_id: string, progress_ratio: number) => PersonalLibraryReadingState({ unit_id, progress_ratio })

// Front matter is the leading run of boilerplate: in the first row that is 2, and the fourth unit
// stays in the body. If all units are boilerplate, none counts as front matter. The ratio spans
// the whole book: 0.35 of ten units is 3.5, so a reader in u3 is 0.5 through it, while for u2 the
// 1.5 is capped at 1. A place in a unit that is gone gives -1.
it.each([
  [units(true, true, false, true), null, [2, -1, 0]],
  [units(true, true), null, [0, -1, 0]],
  [units(...Array(10).fill(false)), place('u3', 0.35), [0, 3, 0.5]],
  [units(...Array(10).fill(false)), place('u2', 0.35), [0, 2, 1]],
  [units(false), place('gone', 0.5), [0, -1, 0]],
])('finds the front matter and the reader’s chapter (%#)', (units, place, expected) => {
  const { frontMatter, currentIndex, currentFraction } = bookContents(units, place)
  expect([frontMatter.length, currentIndex, currentFraction]).toEqual(expected)
})
