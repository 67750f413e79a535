import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import type { ReaderController } from './reader-controller'
import { ReaderEditions } from './reader-editions'
import { closeReader, openReader, startReaderDevice, until } from './test-reader'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const bookWith = (state: string) =>
  works().find(({ language, access, translations, chapters }) => {
    return language === 'zh-Hans' && access === 'free' && translations?.en === state && chapters().length > 1
  })!
const finished = bookWith('ready')
const unfinished = bookWith('translating')

let server: LocalServer
let reader: ReaderController

beforeEach(async () => {
  server = createLocalServer()
  await startReaderDevice(server.fetch)
})
afterEach(() => closeReader(reader))

const shown = () => reader.core.chapter.value
const paragraph = () => reader.core.pages.position.value?.anchor.paragraphIndex

describe('a finished translation', () => {
  beforeEach(async () => {
    reader = openReader(finished.id)
    await until(() => expect(paragraph()).toBe(0))
    void reader.core.goTo({ chapterId: shown()!.chapterId, spot: { paragraphIndex: 3, charStart: 0 } })
    await until(() => expect(paragraph()).toBe(3))
  })

  it('changes places with the original at the same paragraph, for this chapter alone', async () => {
    expect(shown()).toMatchObject({ locale: 'en', mode: 'translation' })
    await reader.translations.readSource()
    await until(() => expect([shown()?.mode, paragraph()]).toEqual(['source', 3]))
    expect(reader.translations.banner.value).toBe('ready')
    reader.translations.tapBanner()
    await until(() => expect([shown()?.mode, paragraph()]).toEqual(['translation', 3]))
    expect(reader.translations.banner.value).toBeNull()
  })

  it('gives way to another edition of the whole work', async () => {
    const { chapterId } = shown()!
    await reader.translations.selectEdition({ chapterId, isSource: true })
    await until(() => expect([shown()?.mode, paragraph()]).toEqual(['source', 3]))
    // What the device has of this edition may be old.
    expect(reader.core.source.isFresh(chapterId)).toBe(false)
    reader.turns.openNextChapter()
    await until(() => expect(shown()).toMatchObject({ mode: 'source', chapterId: finished.chapters()[1]!.id }))
  })

  it('gives way to a language that has no text yet, and comes back as the one that the reader reads in', async () => {
    const { chapterId } = shown()!
    await reader.translations.selectEdition({ chapterId, locale: 'ja' })
    expect(reader.translations.isProjecting.value).toBe(true)
    await until(() => expect(reader.core.work.value?.locale).toBe('ja'))
    const editions = new ReaderEditions(reader.core, reader.translations, chapterId)
    expect([editions.requested, editions.preferredLocale]).toEqual(['ja', 'en'])
    await editions.choose({})
    await until(() => expect([shown()?.locale, editions.requested, paragraph()]).toEqual(['en', null, 3]))
  })

  it('gives way to it also while another text is on its way', async () => {
    const { chapterId } = shown()!
    server.next('/api/v1/reader/chapters', { delayMs: 100 })
    const coming = reader.translations.readSource()
    await reader.translations.selectEdition({ chapterId, isSource: true })
    expect([reader.core.edition.value.mode, shown()?.mode]).toEqual(['source', 'source'])
    await coming
  })

  it.each([500, 403] as const)('stays when another edition cannot be had, and says why: %i', async (status) => {
    server.next('/api/v1/reader/chapters', { times: 'always', status })
    const { chapterId } = shown()!
    await expect(reader.translations.selectEdition({ chapterId, isSource: true })).rejects.toThrow()
    expect([shown()?.mode, paragraph(), reader.translations.isBusy.value]).toEqual(['translation', 3, false])
  })

  it('goes when the server no longer lets the reader in', async () => {
    server.next('/api/v1/reader/chapters', { times: 'always', status: 403 })
    await reader.translations.readSource()
    expect([shown(), reader.core.failure.value]).toEqual([null, expect.any(Error)])
  })
})

describe('a translation in the making', () => {
  /** The server, with a translation that is finished all of a sudden. */
  async function fetchFinished(request: Request): Promise<Response> {
    const address = new URL(request.url)
    const isChapter = address.pathname.includes('/chapters/') && address.searchParams.get('mode') !== 'source'
    if (!isChapter) return server.fetch(request)
    address.searchParams.set('mode', 'source')
    const source = await (await server.fetch(new Request(address, request))).json()
    const paragraphs = source.paragraphs.map((it: object) => ({ ...it, body: 'Finished.' }))
    const projection = { source_version: 2 }
    return Response.json({ ...source, mode: 'translation', locale: 'en', paragraphs, projection })
  }

  it.each([
    ['takes the place of nothing by itself', false],
    ['waits for the reader who has begun with the original', true],
  ])('%s', async (_what, readsSource) => {
    let isFinished = false
    await startReaderDevice((request) => (isFinished ? fetchFinished(request) : server.fetch(request)))
    reader = openReader(unfinished.id)
    await until(() => expect(reader.translations.isProjecting.value).toBe(true))
    if (readsSource) await reader.translations.readSource()
    isFinished = true
    await reader.core.refresh.chapter(shown()!.chapterId)
    expect([shown()?.mode, reader.translations.banner.value]).toEqual(
      readsSource ? ['source', 'ready'] : ['translation', null],
    )
    reader.translations.tapBanner()
    expect(shown()?.paragraphs[0]?.body).toBe('Finished.')
  })

  it('is waited for, and the original can be read meanwhile', async () => {
    reader = openReader(unfinished.id)
    await until(() => expect(reader.translations.isProjecting.value).toBe(true))
    expect(reader.translations.banner.value).toBeNull()
    await reader.translations.readSource()
    await until(() => expect(paragraph()).toBe(0))
    expect([shown()?.mode, reader.translations.banner.value]).toEqual(['source', 'translating'])
  })
})

it('keeps the text of an original when the server suddenly has none', async () => {
  let isEmpty = false
  await startReaderDevice(async (request) => {
    const answer = await server.fetch(request)
    if (!isEmpty || !request.url.includes('/chapters/')) return answer
    return Response.json({ ...(await answer.json()), paragraphs: [] })
  })
  reader = openReader(finished.id)
  await until(() => expect(paragraph()).toBe(0))
  const { chapterId } = shown()!
  await reader.translations.selectEdition({ chapterId, isSource: true })
  isEmpty = true
  await reader.core.refresh.chapter(chapterId)
  expect(shown()?.paragraphs).not.toHaveLength(0)
})
