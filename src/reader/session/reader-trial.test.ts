import { beforeEach, describe, expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import type { ReaderController } from './reader-controller'
import { openReader, startReaderDevice, until } from './test-reader'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const book = works().find(({ access, translations, chapters }) => {
  return access === 'trial' && !translations && chapters().length > 1
})!
const [open, closed] = book.chapters().map(({ id }) => id) as [string, string]

let server: LocalServer
beforeEach(async () => {
  server = createLocalServer()
  await startReaderDevice(server.fetch)
})

const stateOf = ({ core }: ReaderController) => [core.chapter.value?.chapterId, core.barrier.value?.chapterId]
const isAtEnd = ({ core }: ReaderController) => core.pages.location.value?.page?.isChapterEnd

describe('a preview', () => {
  it('ends where it ends, and can be read again', async () => {
    const reader = openReader(book.id)
    await until(() => expect(reader.core.pages.position.value).not.toBeNull())
    void reader.core.goTo({ chapterId: open, spot: 'end' })
    await until(() => expect(isAtEnd(reader)).toBe(true))
    reader.turns.next()
    expect(stateOf(reader)).toEqual([open, closed])
    reader.trial.return()
    expect(stateOf(reader)).toEqual([open, undefined])
  })

  it('brings who asks for a closed chapter to the end of what is open', async () => {
    const reader = openReader(book.id, { chapterId: closed })
    await until(() => expect(stateOf(reader)).toEqual([open, closed]))
    await until(() => expect(isAtEnd(reader)).toBe(true))
  })

  const rented = works().find(({ name }) => name === 'night-lease')!
  const [first, interlude, behind] = rented.chapters().map(({ id }) => id) as [string, string, string]
  const withInterlude = async (request: Request) => {
    const answer = await server.fetch(request)
    if (!request.url.includes(`/works/${rented.id}`)) return answer
    const work = await answer.json()
    for (const chapter of work.chapters ?? []) if (chapter.chapter_id === interlude) chapter.chapter_role = 'interlude'
    return Response.json(work)
  }

  it('ends where its chapters say, which may be behind the last one of the story', async () => {
    await startReaderDevice(withInterlude)
    const reader = openReader(rented.id, { chapterId: behind })
    await until(() => expect([...stateOf(reader), isAtEnd(reader)]).toEqual([interlude, behind, true]))
  })

  it('leads nobody to that end who has turned away before it came', async () => {
    let release = () => {}
    const held = new Promise<void>((resolve) => (release = resolve))
    await startReaderDevice(async (request) => {
      if (request.url.includes(`/chapters/${interlude}`)) await held
      return withInterlude(request)
    })
    const reader = openReader(rented.id, { chapterId: behind })
    await until(() => expect(stateOf(reader)).toEqual([first, behind]))
    reader.trial.return()
    release()
    await reader.core.source.fetch(interlude)
    await new Promise((resolve) => setTimeout(resolve, 100))
    expect(stateOf(reader)).toEqual([first, undefined])
  })

  it('is not closed to who chooses a chapter before they are at its end', async () => {
    let release = () => {}
    const held = new Promise<void>((resolve) => (release = resolve))
    await startReaderDevice(async (request) => {
      if (request.url.includes(`/chapters/${open}`)) await held
      return server.fetch(request)
    })
    const reader = openReader(book.id, { chapterId: closed })
    await until(() => expect(reader.core.wanted?.chapterId).toBe(open))
    const opening = reader.turns.openChapter(open)
    release()
    await opening
    await until(() => expect(reader.core.pages.position.value).not.toBeNull())
    expect(stateOf(reader)).toEqual([open, undefined])
  })

  it('stays in view while a closed chapter is refused', async () => {
    const reader = openReader(book.id)
    await until(() => expect(reader.core.pages.position.value).not.toBeNull())
    const { anchor } = reader.core.pages.position.value!
    expect(await reader.turns.openChapter(closed)).toBe(false)
    expect([...stateOf(reader), reader.core.pages.position.value?.anchor]).toEqual([open, closed, anchor])
  })
})
