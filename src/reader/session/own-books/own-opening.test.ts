/*
 * Checks where an own book opens, when it closes for good and how it changes to a translation,
 * with the reader running against a local server. Places reach that server as PUT requests, which
 * `places` picks from its log; `readTo` leaves one behind as this device and `readElsewhere`
 * writes one as another. By holding back `directoryMayCome`, a test can let the reader move before
 * the server has told of the book. Server, storage and that promise are new for each test.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { idOf } from '../../../../server/library/ids'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { signInTestReader } from '../../../common/test-device'
import { find } from '../../../core/registry'
import type { LocalStorageService } from '../../../core/storage/local-storage-service'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { closeReader, openOwnReader as open, startReaderDevice, until } from '../test-reader'
import type { PersonalLibraryReaderController } from './personal-library-reader-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const [ownBook, sharedBook] = [idOf('own-book', 'ferry-log'), idOf('own-book', 'grandmothers-jars')]
const root = '/api/v1/reader/library'
/**
 * The index in this list is the unit number that the helpers take, so unit 2 is `ferry-log-02`.
 */
const unitIds = ['00', '01', '02', '03', '04'].map((no) => idOf('own-unit', `ferry-log-${no}`))

let server: LocalServer
let storage: LocalStorageService
/** Until then the server says nothing of the book itself. */
let directoryMayCome: Promise<void>

beforeEach(async () => {
  server = createLocalServer()
  directoryMayCome = Promise.resolve()
  storage = await startReaderDevice(async (request) => {
    // Only an address that ends with the book's id waits. Its reading state has a longer path and
    // passes at once.
    if (request.url.endsWith(`/books/${ownBook}`)) await directoryMayCome
    return server.fetch(request)
  })
  await signInTestReader(storage)
})

const places = () => server.log.filter(({ path, method }) => method === 'PUT' && path.endsWith('/reading-state'))
const placeOf = ({ core }: PersonalLibraryReaderController) => {
  const { chapterId, anchor } = core.pages.position.value ?? {}
  // Without a position this is -1 and undefined, which matches no expected place, so `comesTo`
  // goes on waiting.
  return [unitIds.indexOf(chapterId ?? ''), anchor?.paragraphIndex]
}
const comesTo = (reader: PersonalLibraryReaderController, unit: number, paragraph = 0) =>
  until(() => expect(placeOf(reader)).toEqual([unit, paragraph]))
const goTo = ({ core }: PersonalLibraryReaderController, unit: number, paragraphIndex: number) =>
  core.goTo({ chapterId: unitIds[unit]!, spot: { paragraphIndex, charStart: 0 } })

/** The account reads on another device. */
async function readElsewhere(unit: number, offset: number, at = Date.now() + 1000) {
  // A second session of the same account, with a token of its own. The default time lies one
  // second ahead, which makes this place newer than one that was just left.
  const { sessions, accounts } = server.state
  const { access_token } = sessions.open(accounts.byIdentifier('reader')!.userId)
  await server.fetch(
    new Request(`https://api.example${root}/books/${ownBook}/reading-state`, {
      method: 'PUT',
      headers: { authorization: `Bearer ${access_token}`, 'content-type': 'application/json' },
      body: JSON.stringify({
        unit_id: unitIds[unit],
        offset,
        progress_ratio: unit / unitIds.length,
        view_mode: 'source',
        client_updated_at: new Date(at),
        device_id: 'another',
      }),
    }),
  )
}

/** Opens the book, reads on to a place and leaves. */
async function readTo(unit: number, paragraph: number) {
  const reader = open(ownBook)
  // Expects a book without a kept place, since it has to open at unit 0, paragraph 0.
  await comesTo(reader, 0)
  await goTo(reader, unit, paragraph)
  await comesTo(reader, unit, paragraph)
  await closeReader(reader)
}

describe('where an own book opens', () => {
  it('at the words where it was left, also without a network', async () => {
    await readTo(2, 1)
    // The whole visit counts as one place, although it passed through unit 0 on the way to unit 2.
    expect(places()).toHaveLength(1)
    // From here on library requests fail, so the text as well as the place must come from the
    // device.
    server.next(root, { status: 503, times: 'always' })
    const reader = open(ownBook)
    await comesTo(reader, 2, 1)
    await closeReader(reader)
    // Whoever only looks says nothing new.
    expect(places()).toHaveLength(1)
  })

  it('where another device has read on, without a question as long as nobody has moved', async () => {
    await readTo(1, 1)
    await readElsewhere(3, 0)
    const reader = open(ownBook)
    await comesTo(reader, 3)
    await closeReader(reader)
    // One is from `readTo` and one from the other device. Following that device adds none.
    expect(places()).toHaveLength(2)
  })

  it.each([
    { choice: true, unit: 3, said: 'goes there' },
    { choice: undefined, unit: 1, said: 'stays, which the other devices learn' },
  ] as const)('asks who has moved meanwhile: $said', async ({ choice, unit }) => {
    await readTo(1, 1)
    // An hour ahead of this clock, so a place stamped with the present time would count as older.
    const future = Date.now() + 3_600_000
    await readElsewhere(3, 0, future)
    // True stands for agreeing to go, undefined for a question that was closed without an answer.
    const question = vi.spyOn(VarnelSheet, 'confirm').mockResolvedValue(choice)
    let letCome = () => {}
    // The reader opens at the place this device knows and moves from paragraph 1 to 2 before the
    // answer names unit 3. Without that move there would be no question.
    directoryMayCome = new Promise((resolve) => {
      letCome = resolve
    })
    const reader = open(ownBook)
    await comesTo(reader, 1, 1)
    await goTo(reader, 1, 2)
    letCome()
    await until(() => expect(question).toHaveBeenCalledOnce())
    // Agreeing leads to the start of unit 3; otherwise the reader stays in unit 1 at paragraph 2,
    // where they had moved.
    await comesTo(reader, unit, choice ? 0 : 2)
    await closeReader(reader)
    const kept = server.state.ownBooks.placeOf(server.state.accounts.byIdentifier('reader')!, ownBook)
    expect(kept).toMatchObject({ unit_id: unitIds[unit] })
    // Staying must outdo the other device's time, even though that lies in the future.
    if (!choice) expect(Date.parse(kept!.client_updated_at)).toBeGreaterThan(future)
    question.mockRestore()
  })

  it('where the reader was when the app went away, although the server had not answered yet', async () => {
    await readTo(1, 1)
    let letCome = () => {}
    directoryMayCome = new Promise((resolve) => {
      letCome = resolve
    })
    const reader = open(ownBook)
    await comesTo(reader, 1, 1)
    await goTo(reader, 2, 1)
    await comesTo(reader, 2, 1)
    const library = find(personalLibrarySession)
    // Moving alone hasn't changed the kept place yet: it still names the unit from the earlier
    // visit.
    expect(library.book(ownBook)?.readingState?.unitId).toBe(unitIds[1])
    // The page counts as hidden just while the event is dispatched. The next check doesn't wait,
    // so the place has to be kept within the event itself.
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
    document.dispatchEvent(new Event('visibilitychange'))
    hidden.mockRestore()
    expect(library.book(ownBook)?.readingState?.unitId).toBe(unitIds[2])
    // Back again, the reader isn't asked about their own place.
    const question = vi.spyOn(VarnelSheet, 'confirm').mockResolvedValue(undefined)
    await goTo(reader, 3, 0)
    await comesTo(reader, 3)
    // Requests are logged when they get to the server, so a held one isn't counted until `letCome`
    // is called.
    const answered = () => server.log.filter(({ method, path }) => method === 'GET' && path.endsWith(ownBook)).length
    const before = answered()
    letCome()
    await until(() => expect(answered()).toBeGreaterThan(before))
    // The log entry doesn't show that the reader has taken in the answer. Another awaited exchange
    // gives a question time to appear before its absence is checked.
    await reader.core.refresh.chapter(unitIds[3]!)
    expect(question).not.toHaveBeenCalled()
    question.mockRestore()
    await closeReader(reader)
  })

  it('where the route names stored words', async () => {
    const reader = open(ownBook, { unitId: unitIds[2], anchor: { paragraphIndex: 2, charStart: 3 } })
    await until(() => {
      expect(reader.core.pages.position.value).toMatchObject({
        chapterId: unitIds[2],
        anchor: { paragraphIndex: 2, charStart: 3 },
      })
    })
  })
})

it('closes for good when the book is taken back', async () => {
  const reader = open(sharedBook)
  await until(() => expect(reader.hasText.value).toBe(true))
  const { ownBooks } = server.state
  // Despite its name, `owner` holds the stored book. Putting it back without recipients takes it
  // away from this reader.
  const owner = ownBooks.of(server.state.accounts.byIdentifier('reader')!).find(({ id }) => id === sharedBook)!
  ownBooks.put({ ...owner, recipients: [] })
  // The reader learns of the loss by asking the server, so both turning the page and refreshing
  // are tried.
  await reader.turns.openNextChapter()
  await reader.core.refresh.chapter(reader.core.chapter.value!.chapterId)
  expect(reader.core.isLost.value).toBe(true)
  expect(reader.hasText.value).toBe(false)
  expect(find(personalLibrarySession).catalogue.isLost(sharedBook)).toBe(true)
})

it('closes when another account signs in', async () => {
  const reader = open(ownBook)
  await comesTo(reader, 0)
  storage.clearAuthToken()
  // Checked without waiting: the book must be lost as soon as the token is cleared.
  expect(reader.core.isLost.value).toBe(true)
})

it('reads a translation where there is one, and opens in it again', async () => {
  const reader = open(ownBook, { unitId: unitIds[1] })
  await comesTo(reader, 1)
  // The first option is skipped; the second is the Chinese translation.
  const [, chinese] = reader.translations.options.value
  expect(chinese).toMatchObject({ locale: 'zh-Hans' })
  reader.translations.select(chinese!)
  await until(() => expect(reader.core.chapter.value?.unit.view).toBe('translated'))
  await closeReader(reader)
  // No unit or language is named this time, so both have to come from what the last visit left.
  const again = open(ownBook)
  await until(() => expect(again.core.chapter.value).toMatchObject({ chapterId: unitIds[1], locale: 'zh-Hans' }))
})

it('shows the original until its translation is there, and lets the reader choose the moment', async () => {
  const reader = open(ownBook, { unitId: unitIds[4], anchor: { paragraphIndex: 1, charStart: 4 } })
  await comesTo(reader, 4, 1)
  const { core, translations } = reader
  const now = () => [core.chapter.value?.unit.view, translations.notice.value]
  translations.select({ view: 'translated', locale: 'zh-Hans' })
  await until(() => expect(now()).toEqual(['source', 'translating']))
  await comesTo(reader, 4, 1)

  const { ownBooks, accounts } = server.state
  const book = ownBooks.required(accounts.byIdentifier('reader')!, ownBook)
  // Marks the Chinese translations as ready on the server instead of waiting for them. Units
  // without one stay as they are.
  const units = book.units.map((unit) => {
    const chinese = unit.translations['zh-Hans']
    return chinese ? { ...unit, translations: { 'zh-Hans': { ...chinese, readyAt: 0 } } } : unit
  })
  ownBooks.put({ ...book, units })
  await core.refresh.chapter(unitIds[4]!)
  // A finished translation changes only the notice. The original stays in view until the notice is
  // tapped.
  expect(now()).toEqual(['source', 'ready'])
  translations.tapNotice()
  // The change of view must keep the paragraph: the reader is still at unit 4, paragraph 1.
  await comesTo(reader, 4, 1)
  expect(now()).toEqual(['translated', null])
})
