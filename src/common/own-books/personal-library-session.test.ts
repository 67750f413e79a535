import { computed } from '@preact/signals'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { idOf } from '../../../server/library/ids'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { PersonalLibraryBook } from '../../api/own-books/library-book'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { Superseded } from '../../core/latest'
import { find, provide } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { type Lock, LockFailure } from '../../platform/locks'
import { signInTestReader, startTestDevice } from '../test-device'
import { LibraryOffline } from './library-offline'
import { PersonalLibraryCache } from './personal-library-cache'
import { PersonalLibrarySession, personalLibrarySession } from './personal-library-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {} }))

const [ownBook, sharedBook] = [idOf('own-book', 'ferry-log'), idOf('own-book', 'grandmothers-jars')]
const root = '/api/v1/reader/library'
let server: LocalServer
let storage: LocalStorageService
let library: PersonalLibrarySession

const open = async () => {
  await library.catalogue.loadCapabilities()
  await library.catalogue.sync()
}
/** The next start of the app on the same device. */
const restart = () => {
  library = provide(personalLibrarySession, new PersonalLibrarySession())
}

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] }).setTimerTickMode('nextTimerAsync')
  server = createLocalServer()
  storage = await startTestDevice(server.fetch)
  await signInTestReader(storage)
  library = find(personalLibrarySession)
  await open()
})
afterEach(() => void vi.useRealTimers())

const place = { offset: 5, progressRatio: 0.4, viewMode: 'source', viewLocale: null } as const
const unitsOf = async (bookId: string) => (await library.units.fetchBookDetail(bookId)).units.map((unit) => unit.unitId)

it('reads an own book without a network after the next start, but nothing of a shared one', async () => {
  const unitIds = await unitsOf(ownBook)
  const [shared] = await unitsOf(sharedBook)
  await library.units.loadUnit(sharedBook, shared!)
  await library.places.saveReadingState(ownBook, { ...place, unitId: unitIds[3]! })
  library.offline.prioritizeBook(ownBook)
  await vi.waitFor(() =>
    expect(library.offline.cacheStatusOf(ownBook)).toMatchObject({ complete: true, caching: false }),
  )
  const asked = server.log.flatMap(({ path }) => path.split(`${ownBook}/units/`)[1] ?? [])
  expect(asked).toEqual([...unitIds.slice(3), ...unitIds.slice(0, 3)])

  restart()
  server.next(root, { status: 500, times: 'always' })
  await open()
  expect(library.books.value.map(({ bookId }) => bookId)).toEqual([ownBook])
  expect((await library.units.cachedBookDetail(ownBook))?.units).toHaveLength(unitIds.length)
  expect((await library.units.loadUnit(ownBook, unitIds[4]!)).body).toContain('sardines')
  await expect(library.units.loadUnit(sharedBook, shared!)).rejects.toThrow()
})

it('takes the later place of two devices, whatever their clocks say', async () => {
  const [first, second, third] = await unitsOf(ownBook)
  const { places } = library
  const unitNow = () => places.readingStateOf(library.catalogue.books.value.get(ownBook)!)?.unitId
  await places.saveReadingState(ownBook, { ...place, unitId: first! })
  const clientUpdatedAt = new Date(Date.now() + 3600_000)
  await find(readerLibraryApi).putReadingState(ownBook, {
    ...place,
    unitId: second!,
    clientUpdatedAt,
    deviceId: 'other',
  })
  await library.catalogue.sync()
  expect(unitNow()).toBe(second)
  await places.saveReadingState(ownBook, { ...place, unitId: third! })
  expect(unitNow()).toBe(third)
  restart()
  await open()
  expect(library.book(ownBook)?.readingState?.unitId).toBe(third)
})

it('tells the server of a place later when it could not be reached', async () => {
  const [first] = await unitsOf(ownBook)
  server.next(`${root}/books/${ownBook}/reading-state`, { status: 503 })
  await library.places.saveReadingState(ownBook, { ...place, unitId: first! })
  const told = () => server.log.filter(({ method, status }) => method === 'PUT' && status === 200).length
  expect([told(), library.book(ownBook)?.readingState?.unitId]).toEqual([0, first])
  await vi.waitFor(() => expect(told()).toBe(1))
  await library.places.pushReadingStates()
  await library.places.pushReadingStates()
  expect(told()).toBe(1)
})

it('tells the server of a place that the reader has reached while it heard of the one before', async () => {
  const [first, second] = await unitsOf(ownBook)
  const { places } = library
  const api = find(readerLibraryApi)
  const tell = api.putReadingState.bind(api)
  let later: Promise<void> | undefined
  const telling = vi.spyOn(api, 'putReadingState').mockImplementation((...told) => {
    later ??= places.saveReadingState(ownBook, { ...place, unitId: second! })
    return tell(...told)
  })
  await places.saveReadingState(ownBook, { ...place, unitId: first! })
  await later
  expect(telling.mock.calls.map(([, { unitId }]) => unitId)).toEqual([first, second])
  expect(library.book(ownBook)?.readingState?.unitId).toBe(second)
})

it('has a book no more that was deleted on another device', async () => {
  await find(readerLibraryApi).deleteBook(ownBook)
  await library.catalogue.sync()
  expect(library.books.value.map(({ bookId }) => bookId)).toEqual([sharedBook])
})

it('loses a shared book when its owner takes it back, and has it again when it is shared anew', async () => {
  const owner = server.state.accounts.byIdentifier('frozen@varnel.example')!
  const book = server.state.ownBooks.required(owner, sharedBook)
  const [unitId] = await unitsOf(sharedBook)
  server.state.ownBooks.put({ ...book, recipients: [] })
  const read = () =>
    library.runBookRequest(sharedBook, () => library.units.loadUnit(sharedBook, unitId!, { fresh: true }))
  await expect(read()).rejects.toMatchObject({ code: 'personal_library_book_not_found' })
  expect([library.catalogue.isLost(sharedBook), library.book(sharedBook)]).toEqual([true, null])
  await expect(read()).rejects.toThrow(Superseded)
  server.state.ownBooks.put(book)
  await library.catalogue.sync()
  expect([library.catalogue.isLost(sharedBook), library.book(sharedBook)?.bookId]).toEqual([false, sharedBook])
})

it('fetches a book for reading without a network once another tab has fetched its own', async () => {
  let isTaken = true
  const lock: Lock = async (run) => {
    if (isTaken) throw new LockFailure('another tab')
    return run()
  }
  const { catalogue, pictures, places, units } = library
  const offline = new LibraryOffline(catalogue, places, units, new PersonalLibraryCache(), pictures, lock)
  offline.prioritizeBook(ownBook)
  await vi.advanceTimersByTimeAsync(1000)
  isTaken = false
  const fetched = () => server.log.filter(({ path }) => path.includes(`${ownBook}/units/`))
  expect(fetched()).toEqual([])
  await vi.waitFor(() => expect(fetched()).toHaveLength(5))
})

it('keeps what is done here while the server lists the books', async () => {
  restart()
  const api = find(readerLibraryApi)
  const { books } = api
  vi.spyOn(api, 'books').mockImplementation(async (cursor) => {
    const listed = await books(cursor)
    await library.deleteBook(ownBook)
    library.catalogue.upsert(PersonalLibraryBook({ book_id: 'imported', role: 'owner' }))
    return listed
  })
  await open()
  expect(library.books.value.map(({ bookId }) => bookId)).toEqual([sharedBook, 'imported'])
})

it('asks once for the cover of each book, however many there are', async () => {
  const { ownBooks, accounts } = server.state
  const book = ownBooks.required(accounts.byIdentifier('reader@varnel.example')!, ownBook)
  for (let number = 0; number < 60; number++) {
    const cover = { sha256: `cover-${number}`, bytes: Buffer.from([number]), width: 1, height: 1 }
    ownBooks.put({ ...book, id: `many-${number}`, cover })
  }
  await library.catalogue.sync()
  const covers = computed(() => library.books.value.flatMap((book) => library.pictures.coverOf(book) ?? []))
  const stop = covers.subscribe(() => {})
  await vi.waitFor(() => expect(covers.value).toHaveLength(60))
  stop()
  expect(server.log.filter(({ path }) => path.endsWith('/cover'))).toHaveLength(60)
})

it('drops what was asked for another account, and leaves none of its books on the device', async () => {
  const listing = library.catalogue.sync()
  const change = library.renameBook(ownBook, 'Somebody’s secret').catch((thrown: unknown) => thrown)
  storage.clearAuthToken()
  resetAccountScopedSessions()
  await listing
  expect(await change).toBeInstanceOf(Superseded)
  expect([library.books.value, library.catalogue.capabilities.value]).toEqual([[], null])
  server.next(root, { status: 500, times: 'always' })
  await signInTestReader(storage)
  await open()
  expect(library.books.value).toEqual([])
})
