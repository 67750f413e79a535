import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { dot, testEpub } from '../../../server/own-books/test-epub'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { find, provide } from '../../core/registry'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow } from '../../text/use-text'
import { signInTestReader, startTestDevice } from '../test-device'
import { importTrouble } from './import-trouble'
import { PersonalLibrarySession, personalLibrarySession } from './personal-library-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {}, askBeforeUnload: () => () => {} }))

const root = '/api/v1/reader/library/imports'
let server: LocalServer
let library: PersonalLibrarySession
/** What goes wrong when a file leaves the device. */
let troubleOfUpload: Parameters<LocalServer['next']>[1] | null
/** What goes wrong from the moment in which the first book is made. */
let troubleOfCommit: Parameters<LocalServer['next']>[1] | null

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] }).setTimerTickMode('nextTimerAsync')
  server = createLocalServer()
  troubleOfCommit = null
  troubleOfUpload = null
  const fetch = (request: Request) => {
    const { pathname } = new URL(request.url)
    if (request.method === 'POST' && pathname === root && troubleOfUpload) {
      server.next(pathname, troubleOfUpload)
      troubleOfUpload = null
    }
    if (troubleOfCommit && pathname.endsWith('/commit')) server.next(pathname, troubleOfCommit)
    troubleOfCommit = pathname.endsWith('/commit') ? null : troubleOfCommit
    return server.fetch(request)
  }
  await signInTestReader(await startTestDevice(fetch))
  library = find(personalLibrarySession)
  await library.catalogue.loadCapabilities()
})
afterEach(() => void vi.useRealTimers())

const epub = () => new File([new Uint8Array(testEpub())], 'lighthouse.v2.epub')
const made = () => library.books.value.filter(({ title }) => title === 'lighthouse.v2')
const sent = (method: string, end: string) =>
  server.log.filter((request) => request.method === method && request.path.endsWith(end)).length

it('makes one book of a file whose answers all got lost, and says which it is when the file comes again', async () => {
  troubleOfUpload = { drop: 'answer', times: 1 }
  troubleOfCommit = { drop: 'answer', times: 2 }
  library.imports.sendFile(epub())
  await vi.waitFor(() => expect(made()).toHaveLength(1))
  expect([sent('POST', '/imports'), sent('POST', '/commit')]).toEqual([1, 3])
  expect(library.imports.imports.value).toEqual([])

  const again = library.imports.sendFile(epub())
  await vi.waitFor(() => expect(again.duplicateOf.value).toBe(made()[0]!.bookId))
  expect([again.canRetry.value, again.words]).toEqual([false, null])
})

it('has a new book on the device with its pictures and in its own language, also without a network', async () => {
  library.imports.sendFile(new File([new Uint8Array(testEpub('Vuurtoren', 'nl'))], 'lighthouse.v2.epub'))
  await vi.waitFor(() => expect(made()).toHaveLength(1))
  const { bookId } = made()[0]!
  await vi.waitFor(() => expect(library.offline.cacheStatusOf(bookId)?.complete).toBe(true))
  server.next('/api/v1/reader/library', { status: 500, times: 'always' })
  library = provide(personalLibrarySession, new PersonalLibrarySession())
  await library.catalogue.sync()
  expect(made()[0]?.sourceLocale).toBe('nl')
  const { unitId } = (await library.units.cachedBookDetail(bookId))!.units[0]!
  const { illustrations } = await library.units.loadUnit(bookId, unitId)
  const [picture] = illustrations.keys()
  expect((await library.pictures.loadIllustration(bookId, unitId, picture!)).size).toBe(dot.length)
})

it('keeps a file that could not leave, and sends it when the reader tries again', async () => {
  server.next(root, { drop: 'request', times: 'always' })
  const upload = library.imports.sendFile(epub())
  await vi.waitFor(() => expect(upload.words).not.toBeNull())
  expect([upload.canRetry.value, library.imports.upload.value]).toEqual([true, upload])
  server.recover()
  await library.imports.retryUpload(upload)
  await vi.waitFor(() => expect(made()).toHaveLength(1))
})

it('tells what is wrong with a file until the reader has seen it, also after a refresh', async () => {
  const letters = Uint8Array.from({ length: 4000 }, (_, place) => [0xb5, 0xda, 0xd2, 0xbb][place % 4]!)
  library.imports.sendFile(new File([letters], 'old.txt'))
  await vi.waitFor(() => expect(library.imports.imports.value[0]?.status).toBe('failed'))
  await library.imports.loadImports()
  const [failed] = library.imports.imports.value
  expect(importTrouble(failed!, textNow(PersonalLibraryText))).toContain('UTF-8')
  library.imports.dropImport(failed!.sessionId)
  expect(library.imports.imports.value).toEqual([])
})

it('says why the server makes no book, and makes it later, since it would not drop the file', async () => {
  troubleOfCommit = { status: 500, times: 'always' }
  library.imports.sendFile(epub())
  await vi.waitFor(() => expect(library.imports.imports.value[0]?.refusal).toBeTruthy())
  const { sessionId } = library.imports.imports.value[0]!
  server.recover()
  server.next(`${root}/${sessionId}`, { status: 409 })
  expect((await library.imports.cancelImport(sessionId)).end).toBe('refused')
  await library.imports.commitImport(sessionId)
  expect([made().length, library.imports.importOf(sessionId)?.committedBookId]).toEqual([1, made()[0]?.bookId])
})

it('forgets an import that has ended on another device', async () => {
  troubleOfCommit = { status: 500, times: 'always' }
  library.imports.sendFile(epub())
  await vi.waitFor(() => expect(library.imports.imports.value[0]?.refusal).toBeTruthy())
  server.recover()
  await find(readerLibraryApi).cancelImport(library.imports.imports.value[0]!.sessionId)
  await library.imports.loadImports()
  expect([library.imports.imports.value, made()]).toEqual([[], []])
})

it('takes no earlier file of the same name for one that got lost', async () => {
  const broken = await find(readerLibraryApi).createImport(new File(['\x00'], 'lighthouse.v2.epub'), 'epub')
  const { accounts, ownImports } = server.state
  const former = ownImports.of(accounts.byIdentifier('reader')!, broken.sessionId)!
  vi.spyOn(ownImports, 'openOf').mockReturnValue([former])
  troubleOfUpload = { drop: 'request', times: 1 }
  const upload = library.imports.sendFile(epub())
  await vi.waitFor(() => expect(upload.isBusy.value).toBe(false))
  await library.imports.retryUpload(upload)
  await vi.waitFor(() => expect(made()).toHaveLength(1))
})
