import { expect, it } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { signInTestReader } from '../../common/test-device'
import { testMetrics } from '../engine/pagination/test-chapter'
import { openReader, startReaderDevice, until } from './test-reader'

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
