import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { readerNextAnchor } from '../../api/reader/chapter/chapter-access'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { signInTestReader } from '../../common/test-device'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { testMetrics } from '../engine/pagination/test-chapter'
import type { ReaderController } from './reader-controller'
import { closeReader, comeBack, openReader, startReaderDevice, until } from './test-reader'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const book = works().find(({ access, translations, chapters }) => {
  return access === 'free' && !translations && chapters().length > 2
})!
const [first, second, third] = book.chapters().map(({ id }) => id) as [string, string, string]
const translated = works().find(({ name }) => name === 'leeks')!
const [translatedFirst, translatedSecond] = translated.chapters().map(({ id }) => id) as [string, string]
const history = '/api/v1/reader/reading-history'
const progress = '/api/v1/reader/progress'

let server: LocalServer
let storage: LocalStorageService

beforeEach(async () => {
  server = createLocalServer()
  storage = await startReaderDevice(server.fetch)
  await signInTestReader(storage)
})

const placeOf = ({ core }: ReaderController) => {
  const { chapterId, anchor } = core.pages.position.value ?? {}
  return [chapterId, anchor?.paragraphIndex]
}
const comesTo = (reader: ReaderController, ...place: readonly unknown[]) =>
  until(() => expect(placeOf(reader)).toEqual(place))
const saved = () => server.log.filter(({ path }) => path === progress).map(({ body }) => body)

const at = (chapterId: string, paragraphIndex: number) => ({ chapterId, spot: { paragraphIndex, charStart: 0 } })

async function openAt(workId: string, chapterId: string, paragraphIndex: number) {
  const reader = openReader(workId, { chapterId, anchor: { paragraphIndex, charStart: 0 } })
  await comesTo(reader, chapterId, paragraphIndex)
  return reader
}

/** Reads at a place and leaves. */
async function readAt(chapterId: string, paragraphIndex: number) {
  const reader = openReader(book.id)
  await comesTo(reader, first, 0)
  void reader.core.goTo(at(chapterId, paragraphIndex))
  await comesTo(reader, chapterId, paragraphIndex)
  await closeReader(reader)
}

/** The reading history of a server that measures places in another text, in which they lie at a chapter's start. */
async function withoutShares(answer: Response) {
  const { items } = (await answer.json()) as { items: object[] }
  return Response.json({ items: items.map((item) => ({ ...item, progress_ratio: 0 })) })
}

/** The account reads on another device. */
async function readElsewhere(chapterId: string, workId = book.id) {
  const { sessions, accounts } = server.state
  const { access_token } = sessions.open(accounts.byIdentifier('reader')!.userId)
  const body = JSON.stringify({ work_id: workId, chapter_id: chapterId, offset: 0 })
  const headers = { authorization: `Bearer ${access_token}`, 'content-type': 'application/json' }
  await server.fetch(new Request(`https://api.example${progress}`, { method: 'POST', headers, body }))
}

describe('a work that this device knows', () => {
  it('opens where it was left, with no server to be reached', async () => {
    await readAt(second, 3)
    server.next('/api', { times: 'always', drop: 'request' })
    await comesTo(openReader(book.id), second, 3)
  })

  it('goes on where another device has read since, unless the reader has moved', async () => {
    await readAt(second, 3)
    await until(() => expect(saved()).toHaveLength(1))
    await readElsewhere(third)
    server.next(history, { times: 2, delayMs: 100 })
    const reader = openReader(book.id)
    await comesTo(reader, second, 3)
    await comesTo(reader, third, 0)
    await closeReader(reader)

    await readElsewhere(first)
    const other = openReader(book.id)
    await comesTo(other, third, 0)
    void other.core.goTo(at(second, 1))
    await new Promise((resolve) => setTimeout(resolve, 200))
    await comesTo(other, second, 1)
  })

  it.each([
    ['and says so', { progress_ratio: 0 }],
    ['and says nothing', {}],
  ])('stays where it was left when the server measures the place in another text %s', async (_, answerToSave) => {
    const fetch = async (request: Request) => {
      const answer = await server.fetch(request)
      if (request.url.includes(progress)) return Response.json(answerToSave)
      return request.url.includes(history) ? withoutShares(answer) : answer
    }
    await signInTestReader(await startReaderDevice(fetch))
    const { id: chapterId } = translated.chapters()[0]!
    await closeReader(await openAt(translated.id, chapterId, 6))
    await until(() => expect(saved()).toHaveLength(1))
    const reader = openReader(translated.id)
    await comesTo(reader, chapterId, 6)
    await until(() => expect(reader.opening.isUnsure.value).toBe(false))
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(placeOf(reader)).toEqual([chapterId, 6])
    await closeReader(reader)
  })

  it.each([
    ['the place before', book.id, second, 0, second],
    ['the chapter before, measured in another text', translated.id, translatedFirst, 6, translatedSecond],
  ])('stays where it was left when the server hears late, and only of %s', async (_, workId, before, index, last) => {
    let arrive = () => {}
    const late = new Promise<void>((resolve) => {
      arrive = resolve
    })
    // What is tried again later must not reach the server of the next test.
    const { fetch: ask } = server
    const fetch = async (request: Request) => {
      if (request.url.includes(history)) return withoutShares(await ask(request))
      if (!request.url.includes(progress)) return ask(request)
      await late
      await ask(request)
      throw new TypeError('The page has gone')
    }
    await signInTestReader(await startReaderDevice(fetch))
    const reader = await openAt(workId, before, index)
    reader.progress.flush()
    void reader.core.goTo(at(last, 5))
    await comesTo(reader, last, 5)
    await closeReader(reader)
    arrive()
    await until(() => expect(saved()).not.toHaveLength(0))
    const next = openReader(workId)
    await comesTo(next, last, 5)
    await until(() => expect(next.opening.isUnsure.value).toBe(false))
    expect(placeOf(next)).toEqual([last, 5])
  })

  it('goes on where another device has read a moment later in the same translated chapter', async () => {
    const { id: chapterId } = translated.chapters()[0]!
    await closeReader(await openAt(translated.id, chapterId, 6))
    await until(() => expect(saved()).toHaveLength(1))
    await readElsewhere(chapterId, translated.id)
    await comesTo(openReader(translated.id), chapterId, 0)
  })

  it('goes on where another device has read while this one lay open', async () => {
    const reader = openReader(book.id)
    await comesTo(reader, first, 0)
    void reader.core.goTo(at(second, 3))
    await until(() => expect(saved().at(-1)).toMatchObject({ chapter_id: second }))
    await readElsewhere(third)
    await closeReader(reader)
    const other = openReader(book.id)
    await comesTo(other, third, 0)

    void other.core.goTo(at(third, 3))
    await until(() => expect(saved().at(-1)).not.toMatchObject({ offset: 0 }))
    await readElsewhere(third)
    await closeReader(other)
    await comesTo(openReader(book.id), third, 0)
  })

  it('follows another device when the reader comes back to this one, and saves nothing before', async () => {
    const reader = openReader(book.id)
    await comesTo(reader, first, 0)
    void reader.core.goTo(at(second, 3))
    await until(() => expect(saved().at(-1)).toMatchObject({ chapter_id: second }))
    await readElsewhere(third)
    const before = saved().length
    server.next(history, { delayMs: 50 })
    comeBack()
    reader.progress.flush()
    await comesTo(reader, third, 0)
    await readElsewhere(first)
    server.next(history, { delayMs: 50 })
    comeBack()
    void reader.core.goTo(at(third, 2))
    await until(() => expect(saved().at(-1)).toMatchObject({ chapter_id: third }))
    expect([
      placeOf(reader),
      saved()
        .slice(before)
        .some((place) => JSON.stringify(place).includes(second)),
    ]).toEqual([[third, 2], false])
  })

  it('opens days later as well where the reader came from its page, with no server to be reached', async () => {
    await find(readerWorkApi).workDetail(book.id).ask()
    await readAt(second, 3)
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 48 * 3600_000 })
    onTestFinished(() => void vi.useRealTimers())
    server.next('/api', { times: 'always', drop: 'request' })
    await comesTo(openReader(book.id), second, 3)
  })

  it('shows what has come out since its page was opened, and goes on in a chapter that has come since then', async () => {
    let count = 1
    const { fetch: ask } = server
    const fetch = async (request: Request) => {
      const answer = await ask(request)
      if (!request.url.includes(`/works/${book.id}`)) return answer
      const work = (await answer.json()) as { chapters: unknown[] }
      return Response.json({ ...work, chapters: work.chapters.slice(0, count) })
    }
    await signInTestReader(await startReaderDevice(fetch))
    await find(readerWorkApi).workDetail(book.id).ask()
    await openAt(book.id, first, 3).then(closeReader)
    count = 2
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 6 * 60_000 })
    onTestFinished(() => void vi.useRealTimers())
    const reader = openReader(book.id)
    await until(() => expect(reader.core.work.value?.chapters).toHaveLength(2))
    await closeReader(reader)
    count = 3
    vi.setSystemTime(Date.now() + 1000)
    await readElsewhere(third)
    await comesTo(openReader(book.id), third, 0)
  })

  it('tells the server what was read without it', async () => {
    await readAt(second, 0)
    await until(() => expect(saved()).toHaveLength(1))
    server.next('/api', { times: 'always', drop: 'request' })
    const reader = openReader(book.id)
    await comesTo(reader, second, 0)
    void reader.core.goTo(at(second, 5))
    await comesTo(reader, second, 5)
    await closeReader(reader)
    server.recover()
    await comesTo(openReader(book.id), second, 5)
    await until(() => expect(saved().at(-1)).toMatchObject({ chapter_id: second, offset: expect.any(Number) }))
    expect(saved().at(-1)).not.toMatchObject({ offset: 0 })
  })
})

describe('a work that this device has never opened', () => {
  it('opens where the account reads', async () => {
    await readElsewhere(second)
    await comesTo(openReader(book.id), second, 0)
  })

  it('opens a translation where the account reads in it', async () => {
    const { id: chapterId } = translated.chapters()[0]!
    const before = await openAt(translated.id, chapterId, 6)
    expect(before.core.pages.chapter.value?.locale).not.toBe(translated.language)
    await closeReader(before)
    await signInTestReader(await startReaderDevice(server.fetch))
    await comesTo(openReader(translated.id), chapterId, 6)
  })

  it('saves nothing before the reader moves, when nobody can say where they were', async () => {
    await readElsewhere(third)
    const before = saved().length
    server.next(history, { times: 'always', status: 500 })
    const reader = openReader(book.id)
    await comesTo(reader, first, 0)
    reader.progress.flush()
    expect(saved()).toHaveLength(before)
    reader.turns.next()
    await until(() => expect(reader.core.pages.pager.index.value).toBe(1))
    reader.core.pages.changePage(1)
    reader.progress.flush()
    await until(() => expect(saved()).toHaveLength(before + 1))
  })

  it('asks anew where the account reads when nothing could be opened', async () => {
    await readElsewhere(third)
    for (const path of [history, '/api/v1/reader/chapters']) server.next(path, { times: 'always', status: 500 })
    const reader = openReader(book.id)
    await until(() => expect(reader.core.failure.value).not.toBeNull())
    server.recover()
    void reader.opening.reopen()
    await comesTo(reader, third, 0)
  })

  it('opens at the place that the route names, and refuses a chapter that it does not have', async () => {
    const anchor = { paragraphIndex: 2, charStart: 0 }
    await comesTo(openReader(book.id, { chapterId: third, anchor }), third, 2)
    const reader = openReader(book.id, { chapterId: 'elsewhere' })
    await until(() => expect(reader.core.failure.value).toMatchObject({ code: 'not_found' }))
  })
})

/** As a preview says where reading goes on. */
const previewEnd = readerNextAnchor({ next_anchor: { chapter_id: second, paragraph_index: 2, char_offset: 0 } })!

it('leads nobody back who comes from a preview, though another device has read before it', async () => {
  await readAt(second, 1)
  await readElsewhere(first)
  server.next(history, { delayMs: 50 })
  const reader = openReader(book.id, { nextAnchor: previewEnd })
  await comesTo(reader, second, 2)
  await until(() => expect(reader.opening.isUnsure.value).toBe(false))
  expect(placeOf(reader)).toEqual([second, 2])
})

describe('when the language changes before the work is open', () => {
  it('still goes on where a preview ended', async () => {
    server.next(history, { times: 'always', delayMs: 50 })
    const reader = openReader(book.id, { nextAnchor: previewEnd })
    await until(() => expect(reader.core.work.value).not.toBeNull())
    void reader.opening.reopen()
    await comesTo(reader, second, 2)
  })

  it('still goes on where a guest was who has signed in', async () => {
    storage.clearAuthToken()
    const reader = openReader(book.id)
    await comesTo(reader, first, 0)
    void reader.core.goTo(at(second, 2))
    await comesTo(reader, second, 2)
    await signInTestReader(storage)
    void reader.opening.reopen()
    await comesTo(reader, second, 2)
  })
})

describe('when somebody signs in or out while reading', () => {
  it('a guest goes on where they are, unless their account has read further', async () => {
    storage.clearAuthToken()
    const reader = openReader(book.id)
    await comesTo(reader, first, 0)
    void reader.core.goTo(at(second, 2))
    await comesTo(reader, second, 2)
    await signInTestReader(storage)
    await comesTo(reader, second, 2)
    storage.clearAuthToken()
    await comesTo(reader, second, 2)
    await readElsewhere(third)
    await signInTestReader(storage)
    await comesTo(reader, third, 0)
  })
})

describe('going somewhere else', () => {
  it('ends at the last of two wishes, whichever answer comes first', async () => {
    const reader = openReader(book.id)
    await comesTo(reader, first, 0)
    server.next('/api/v1/reader/chapters', { reorder: 2 })
    void reader.core.goTo(at(third, 1))
    void reader.core.goTo(at(second, 1))
    await comesTo(reader, second, 1)
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(placeOf(reader)).toEqual([second, 1])
  })

  it('loses no place when a chapter fails', async () => {
    const reader = openReader(book.id)
    await comesTo(reader, first, 0)
    server.next('/api/v1/reader/chapters', { times: 'always', status: 500 })
    void reader.core.goTo(at(third, 2))
    await until(() => expect(reader.core.failure.value).not.toBeNull())
    server.recover()
    void reader.opening.reopen()
    await comesTo(reader, third, 2)
  })

  it('leaves the way open to other chapters when one fails', async () => {
    const reader = openReader(book.id)
    await comesTo(reader, first, 0)
    server.next('/api/v1/reader/chapters', { times: 'always', status: 500 })
    void reader.core.goTo(at(third, 0))
    await until(() => expect(reader.core.failure.value).not.toBeNull())
    expect(await reader.turns.openChapter(first)).toBe(true)
    expect(reader.core.failure.value).toBeNull()
  })
})

it('keeps the words in view through every new layout', async () => {
  const reader = openReader(book.id)
  await comesTo(reader, first, 0)
  void reader.core.goTo(at(first, 4))
  await comesTo(reader, first, 4)
  const { pages } = reader.core
  for (const width of [60, 240, 100]) {
    pages.updateMetrics(testMetrics({ width }))
    await new Promise((resolve) => setTimeout(resolve, 20))
    expect(pages.isInView({ paragraphIndex: 4, charStart: 0 })).toBe(true)
  }
})
