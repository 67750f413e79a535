import { expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { askAs } from '../../../server/test-client'
import { signInTestReader } from '../../common/test-device'
import { testMetrics } from '../engine/pagination/test-chapter'
import { closeReader, comeBack, openReader, startReaderDevice, until } from './test-reader'

vi.spyOn(console, 'warn').mockImplementation(() => {})

it('marks a heading on the page that it has for itself, and not on the page behind it', async () => {
  await signInTestReader(await startReaderDevice(createLocalServer().fetch))
  const book = works().find(({ access, translations }) => access === 'free' && !translations)!
  const { bookmarks, core, turns } = openReader(book.id, { chapterId: book.chapters()[1]!.id })
  core.pages.updateMetrics(testMetrics({ firstPageHeight: 40 }))
  await until(() => expect(core.pages.location.value?.page?.paragraphs).toEqual([]))
  expect([await bookmarks.toggle(), bookmarks.onPage.value]).toMatchObject(['added', { position: null }])
  turns.next()
  await until(() => expect(core.pages.location.value?.localIndex).toBe(1))
  expect(bookmarks.onPage.value).toBeNull()
  turns.previous()
  expect([await bookmarks.toggle(), bookmarks.onPage.value]).toEqual(['removed', null])
})

it('shows what another device has marked since, and needs no new list to mark a page', async () => {
  const server = createLocalServer()
  await signInTestReader(await startReaderDevice(server.fetch))
  const book = works().find(({ access, translations }) => access === 'free' && !translations)!
  const [chapterId, nextId] = book.chapters().map(({ id }) => id) as [string, string]
  const open = async (chapterId: string) => {
    const reader = openReader(book.id, { chapterId })
    await until(() => expect(reader.bookmarks.canToggle.value).toBe(true))
    return reader
  }
  const reader = await open(chapterId)
  await askAs(server, 'lin-wan')('PUT', `reader/bookmarks/${chapterId}`, { bookmarked: true, locale: book.language })
  comeBack()
  await until(() => expect(reader.bookmarks.onPage.value).not.toBeNull())
  expect([await reader.bookmarks.toggle(), reader.bookmarks.onPage.value]).toEqual(['removed', null])
  await closeReader(reader)

  const path = '/api/v1/reader/bookmarks'
  const asked = () => server.log.filter((request) => request.path === path).length
  const before = asked()
  server.next(`${path}/`, { times: 'always' })
  server.next(path, { times: 'always', drop: 'request' })
  const { bookmarks } = await open(nextId)
  await until(() => expect(asked()).toBe(before + 2))
  expect([await bookmarks.toggle(), bookmarks.onPage.value]).toEqual(['added', expect.anything()])
})
