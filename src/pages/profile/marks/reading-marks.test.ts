import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import { ReaderBookmark } from '../../../api/reader/bookmark'
import { ReaderHighlight } from '../../../api/reader/highlight'
import { openTestPage, signInTestReader, startTestDevice } from '../../../common/test-device'
import { share } from '../../../platform/share'
import type { NotesHighlightsController } from './notes-highlights-controller'
import { markOfBookmark, markOfHighlight } from './reading-mark'
import type { ReadingMarksController } from './reading-marks-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {} }))
vi.mock('../../../platform/share', async (original) => ({
  ...(await original<object>()),
  share: vi.fn(async () => 'shared'),
}))
const pages = {
  '/profile/reading-marks': () => import('./reading-marks-page'),
  '/profile/notes-highlights': () => import('./notes-highlights-page'),
}
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch, pages))
})

it('finds marks by their words and kinds, and keeps them when a refresh fails', async () => {
  const marks = await openTestPage<ReadingMarksController>('/profile/reading-marks')
  await vi.waitFor(() => expect(marks.counts.value.all).toBeGreaterThan(0))
  const { all, highlights, notes, bookmarks } = marks.counts.value
  expect([highlights! + bookmarks!, notes! > 0]).toEqual([all, true])
  expect(marks.books.value.flatMap((book) => book.marks)).toHaveLength(all!)
  marks.filter.value = 'notes'
  expect(marks.recent.value).toHaveLength(notes!)
  const { note, id } = marks.recent.value[0]!
  marks.search.value = ` ${note.slice(0, 12).toUpperCase()} `
  expect(marks.recent.value.map((mark) => mark.id)).toContain(id)
  expect(marks.counts.value.all).toBeLessThan(all!)
  server.next('/api/v1/reader/highlights', { status: 500, times: 'always' })
  expect([await marks.refresh(), marks.recent.value.length > 0]).toEqual([false, true])
})

it('knows a bookmark without an id by its place', () => {
  const bookmark = ReaderBookmark({ work_id: 'w', chapter_id: 'c', locale: 'en' })
  expect(markOfBookmark(bookmark)).toMatchObject({ id: 'bookmark-c-en', bookKey: 'w', kind: 'bookmark' })
  const highlight = ReaderHighlight({ highlight_id: 'h', personal_book_id: 'p', note_body: '  ' })
  expect(markOfHighlight(highlight)).toMatchObject({ bookKey: 'personal|p', kind: 'highlight', isPersonal: true })
})

it('exports all pages of one work, and says so when there are more', async () => {
  const notes = await openTestPage<NotesHighlightsController>('/profile/notes-highlights')
  await vi.waitFor(() => expect(notes.works.value.length).toBeGreaterThan(1))
  const [workId, title] = notes.works.value[0]!
  notes.selectWork(workId)
  await vi.waitFor(() => expect(notes.highlights.items.value.length).toBeGreaterThan(0))
  await notes.export()
  const [{ text }] = vi.mocked(share).mock.lastCall!
  expect(text.match(/^## .*/gm)).toEqual([`## ${title}`])
  expect(text.match(/^> /gm)!.length).toBeGreaterThanOrEqual(notes.highlights.items.value.length)
  expect(text).not.toContain('Only your latest')
})
