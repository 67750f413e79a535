import { beforeEach, expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { ReaderAnnotationScope } from '../../api/reader/annotation-scope'
import type { ReaderHighlightCreateRequest } from '../../api/reader/highlight'
import { readerHighlightApi } from '../../api/reader/reader-highlight-api'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { inNoTime, signInTestReader, startTestDevice } from '../test-device'
import { ReaderHighlightSession } from './reader-highlight-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const path = '/api/v1/reader/highlights'
const work = works().find(({ access, chapters }) => access === 'free' && chapters().length > 1)!
const [chapter] = work.chapters()
const scope = ReaderAnnotationScope.work(work.id)
let server: LocalServer
let session: ReaderHighlightSession
let storage: LocalStorageService

beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch)
  await signInTestReader(storage)
  session = new ReaderHighlightSession()
  await clear()
})

async function clear() {
  for (const { highlightId } of (await find(readerHighlightApi).list().ask()).items) {
    await find(readerHighlightApi).delete(highlightId)
  }
}

const request = (paragraphIndex: number, groupId: string | null = null): ReaderHighlightCreateRequest => ({
  clientId: crypto.randomUUID(),
  workId: work.id,
  chapterId: chapter!.id,
  paragraphId: `p${paragraphIndex}`,
  personalBookId: '',
  personalUnitId: '',
  paragraphIndex,
  selectionStartOffset: 0,
  selectionEndOffset: 2,
  selectedText: `words ${paragraphIndex}`,
  sourceLocale: 'en',
  groupId,
  textPrefix: '',
  textSuffix: '',
  paragraphContentHash: null,
  projectionId: null,
  sourceVersion: null,
  retranslationVariantId: null,
})

/** The first of them. */
const make = async (...requests: readonly ReaderHighlightCreateRequest[]) => {
  const sent = await session.create(requests)
  return sent.end === 'done' ? sent.answer[0]! : null
}

const shown = () =>
  session.within(scope, chapter!.id).map(({ selectedText, colorKey }) => `${selectedText} ${colorKey}`)
const onServer = async () =>
  (await find(readerHighlightApi).listForWork(work.id).ask()).map(({ selectedText, colorKey }) => {
    return `${selectedText} ${colorKey}`
  })

it('shows a highlight at once and makes it once, though its answer is lost and lists come meanwhile', async () => {
  await session.feed.ensure(scope)
  server.next(path, { drop: 'answer' })
  const creation = session.create([request(1)])
  expect(shown()).toEqual(['words 1 yellow'])
  await Promise.all([creation, session.feed.ensure(scope, { force: true }), session.feed.sync()])
  await session.feed.sync()
  expect([shown(), await onServer()]).toEqual([['words 1 yellow'], ['words 1 yellow']])
})

it('keeps a highlight and its note until the line is back, also over a restart', async () => {
  await session.feed.ensure(scope)
  server.next(path, { drop: 'request', times: 'always' })
  await inNoTime(async () => {
    expect((await session.create([request(1)])).end).toBe('unknown')
    const note = session.updateNote(session.of(scope)![0]!, 'why')
    session = new ReaderHighlightSession()
    expect(shown()).toEqual(['words 1 yellow'])
    server.recover()
    expect((await note).end).toBe('done')
  })
  await session.feed.ensure(scope)
  expect([session.of(scope)!.map(({ noteBody }) => noteBody), await onServer()]).toEqual([['why'], ['words 1 yellow']])
})

it('keeps what was made, changed and deleted while a list was on its way', async () => {
  const [first, second] = [await make(request(1)), await make(request(2))]
  await session.feed.ensure(scope)
  server.next(`/api/v1/reader/works/${work.id}/highlights`, { delayMs: 60 })
  const load = session.feed.ensure(scope, { force: true })
  // The server reads its list before it waits.
  await new Promise((resolve) => setTimeout(resolve, 20))
  await Promise.all([session.updateColor(first!, 'blue'), session.deleteGroup(second!)])
  await session.create([request(3)])
  await load
  expect(shown()).toEqual(['words 1 blue', 'words 3 yellow'])
})

it('saves a selection whole or not at all', async () => {
  await session.feed.ensure(scope)
  server.next(path, {})
  server.next(path, {})
  server.next(path, { status: 400 })
  expect((await session.create([1, 2, 3].map((index) => request(index, 'group')))).end).toBe('refused')
  expect(shown()).toEqual([])
  await vi.waitFor(async () => expect(await onServer()).toEqual([]))
})

it('changes all that one selection made, and goes back to what it was when the server refuses', async () => {
  const first = await make(request(1, 'group'), request(2, 'group'))
  await session.updateColor(first!, 'pink')
  expect(shown()).toEqual(['words 1 pink', 'words 2 pink'])
  await session.updateNote(session.group(first!)[1]!, 'why')
  expect(session.within(scope, chapter!.id).map(({ noteBody }) => noteBody)).toEqual(['why', ''])
  server.next(path, { times: 'always', status: 400 })
  expect((await session.updateColor(first!, 'green')).end).toBe('refused')
  expect((await session.deleteGroup(first!)).end).toBe('refused')
  expect(shown()).toEqual(['words 1 pink', 'words 2 pink'])
  server.recover()
  // Deleted, but nobody was told: a second try finds nothing and is content.
  await find(readerHighlightApi).delete(first!.highlightId)
  await session.deleteGroup(first!)
  expect([shown(), await onServer()]).toEqual([[], []])
})

it('learns of another device, and forgets everything with the account', async () => {
  await session.feed.ensure(scope)
  expect(await session.feed.sync()).toBe(true)
  const elsewhere = new ReaderHighlightSession()
  await elsewhere.create([request(1)])
  const [made] = elsewhere.of(scope)!
  await session.feed.sync()
  expect(shown()).toEqual(['words 1 yellow'])
  await elsewhere.deleteGroup(made!)
  await session.feed.sync()
  expect(shown()).toEqual([])

  // The newest session stands for the app's one.
  const late = elsewhere.create([request(2)])
  storage.clearAuthToken()
  resetAccountScopedSessions()
  await late
  expect(elsewhere.of(scope)).toBeNull()
})
