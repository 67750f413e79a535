import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { idOf } from '../../../server/library/ids'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { find } from '../../core/registry'
import { signInTestReader, startTestDevice } from '../test-device'
import { BookSharingController } from './book-sharing'
import { personalLibrarySession } from './personal-library-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {} }))

const bookId = idOf('own-book', 'ferry-log')
let server: LocalServer
let sharing: BookSharingController

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  await find(personalLibrarySession).catalogue.loadCapabilities()
  await find(personalLibrarySession).catalogue.sync()
  sharing = new BookSharingController(bookId, 'The Ferry Log')
  await vi.waitFor(() => expect(sharing.shares.value).not.toBeNull())
})
afterEach(() => {
  sharing.close()
  vi.useRealTimers()
})

const owner = () => server.state.accounts.byIdentifier('reader@varnel.example')!
const book = () => server.state.ownBooks.required(owner(), bookId)
const agree = async () => sharing.generate((await sharing.generate(null)) ?? '')

it('makes a code only for who has agreed to the terms, and shows it here alone', async () => {
  const terms = await sharing.generate(null)
  expect([terms, sharing.pendingTerms, sharing.code.value]).toEqual([terms, terms, null])
  expect(await sharing.generate(terms)).toBeNull()
  expect(sharing.code.value).toContain(book().invite!.token)
  expect([await sharing.confirmedCode(), sharing.pendingTerms]).toEqual([sharing.code.value, null])
  const later = new BookSharingController(bookId, '')
  await vi.waitFor(() => expect([later.code.value, later.hasHiddenCode.value]).toEqual([null, true]))
  later.close()
})

it.each<[string, () => void]>([
  [
    'was replaced on another device',
    () => void server.state.ownBooks.put({ ...book(), invite: { ...book().invite!, id: 'other' } }),
  ],
  ['was used up', () => void server.state.ownBooks.put({ ...book(), invite: { ...book().invite!, usedCount: 5 } })],
  ['has run out', () => vi.advanceTimersByTime(25 * 3600_000)],
])('hands out no code that %s', async (_, end) => {
  await agree()
  expect(sharing.code.value).not.toBeNull()
  end()
  expect([await sharing.confirmedCode(), sharing.hasEnded.value]).toEqual([null, true])
})

it('takes the book back from one reader, and from all, which ends the sharing', async () => {
  await agree()
  const readers = ['empty@varnel.example', 'minor@varnel.example'].map((name, place) => ({
    id: `share-${place}`,
    userId: server.state.accounts.byIdentifier(name)!.userId,
    since: new Date().toISOString(),
  }))
  server.state.ownBooks.put({ ...book(), recipients: readers })
  await sharing.load()
  server.next('/api/v1/reader/library/books', { drop: 'answer' })
  const removal = sharing.remove('share-1')
  await vi.advanceTimersByTimeAsync(3000)
  expect(await removal).toBe(true)
  expect(book().recipients.map(({ id }) => id)).toEqual(['share-0'])
  expect([sharing.placesLeft.value, sharing.isOver.value]).toEqual([4, false])
  expect(await sharing.stop()).toBe(true)
  expect([book().recipients, sharing.isOver.value]).toEqual([[], true])
})
