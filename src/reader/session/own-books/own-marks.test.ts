/*
 * Runs the reader against a local server to check that highlights, bookmarks and explanations stay
 * with the stored words of the original, through reopening and a change to a translation. Each
 * test starts with a new server and a signed-in reader. `open` returns once the text is there and
 * annotating is allowed, and later effects are awaited with `until`, because loading and saving
 * finish at their own pace.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { idOf } from '../../../../server/library/ids'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import { ReaderWorkContentSearchItem } from '../../../api/works/reader-work-api'
import type { PersonalLibraryReaderArgs } from '../../../common/route-arguments/personal-library-reader-args'
import { signInTestReader } from '../../../common/test-device'
import { closeReader, openOwnReader, startReaderDevice, until } from '../test-reader'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const ownBook = idOf('own-book', 'ferry-log')
const unitId = idOf('own-unit', 'ferry-log-01')
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startReaderDevice(server.fetch))
})

async function open(options: PersonalLibraryReaderArgs['options'] = {}) {
  const reader = openOwnReader(ownBook, { unitId, ...options })
  // Text alone isn't enough: before `canAnnotate` is true a selection gives no drafts, and nothing
  // would be saved.
  await until(() => expect([reader.hasText.value, reader.core.canAnnotate.value]).toEqual([true, true]))
  return reader
}

/** From the second word of one paragraph to the end of the next. */
const selection = {
  chapterId: unitId,
  spans: [
    { paragraphIndex: 0, start: 8, end: 200 },
    { paragraphIndex: 1, start: 0, end: 20 },
  ],
}

it('keeps highlights, bookmarks and explanations on the words of the original', async () => {
  const reader = await open()
  const { bookmarks, explain, highlights } = reader
  // Taken before anything is saved, this is the yardstick for the reopened book: two pieces, one
  // per paragraph, joined by a line break.
  const words = highlights.textOf(selection)
  await highlights.create(selection)?.saved
  expect(await bookmarks.toggle()).toBe('added')
  const request = explain.requestOf(selection)!
  expect(request.selectedText).toBe(words)
  explain.session.open(request)
  // Closing earlier could leave no record for the second reader to find.
  await until(() => expect(explain.session.shown.value?.phase).toBe('ready'))
  await closeReader(reader)

  const again = await open()
  const wordsUnder = (marks: readonly { paragraphIndex: number; start: number; end: number }[]) =>
    marks.map(({ paragraphIndex, start, end }) =>
      again.core.chapter.value?.paragraphs[paragraphIndex]?.body.slice(start, end),
    )
  await until(() => {
    expect(wordsUnder(again.highlights.marksFor(unitId)).join('\n')).toBe(words)
    expect(wordsUnder(again.explain.marksFor(unitId)).join('\n')).toBe(words)
    expect(again.bookmarks.onPage.value).not.toBeNull()
  })
  const [first] = again.highlights.entries.value ?? []
  expect(first).toMatchObject({ text: words, chapterLabel: 'The first week' })
  expect(again.explain.overlappingExplanation(first!.highlight)?.record.selectedText).toBe(words)

  again.translations.select({ view: 'translated', locale: 'zh-Hans' })
  await until(() => expect(again.core.chapter.value?.unit.view).toBe('translated'))
  // The highlight still exists, but marks, text and requests are tied to the original and come out
  // empty here.
  expect(again.highlights.marksFor(unitId)).toEqual([])
  expect(again.highlights.textOf(selection)).toBe('')
  expect(again.explain.requestOf(selection)).toBeNull()
})

it('opens at a mark that was chosen from a list of all books', async () => {
  const { bookmarks, core, highlights } = await open({ anchor: { paragraphIndex: 3, charStart: 9 } })
  // The bookmark is made from the position in view, so the reader has to arrive first.
  await until(() => expect(core.pages.position.value?.anchor).toEqual({ paragraphIndex: 3, charStart: 9 }))
  await highlights.create(selection)?.saved
  await bookmarks.toggle()
  const [highlight] = highlights.entries.value?.map((entry) => entry.highlight) ?? []
  const { personalPosition } = bookmarks.onPage.value!
  // The highlight starts at paragraph 0, character 8, and the bookmark lies at paragraph 3,
  // character 9. Different targets show that each option is followed.
  for (const [options, anchor] of [
    [{ highlight }, { paragraphIndex: 0, charStart: 8 }],
    [{ bookmarkPosition: personalPosition! }, { paragraphIndex: 3, charStart: 9 }],
  ] as const) {
    const reader = await open(options)
    await until(() => expect(reader.core.pages.position.value?.anchor).toEqual(anchor))
  }
})

it('leads from words that were marked or found in the original to their paragraph in a translation', async () => {
  const reader = await open()
  // The last paragraph of the original, with its index.
  const [paragraphIndex, paragraph] = [...reader.core.chapter.value!.paragraphs.entries()].at(-1)!
  const spans = [{ paragraphIndex: 1, start: 0, end: 20 }]
  await reader.highlights.create({ chapterId: unitId, spans })?.saved
  const found = { unit_id: unitId, chapter_id: unitId, paragraph_index: paragraphIndex, match_length: 3 }
  reader.translations.select({ view: 'translated', locale: 'zh-Hans' })
  await until(() => expect(reader.core.chapter.value?.unit.view).toBe('translated'))
  // The match covers the last three characters: in a body of 50 it would start at 47. That offset
  // means nothing in the translation, so the jump must end at character 0 of the same paragraph.
  await reader.search.jumpTo(ReaderWorkContentSearchItem({ ...found, char_offset: paragraph.body.length - 3 }))
  await until(() => expect(reader.core.pages.position.value?.anchor).toEqual({ paragraphIndex, charStart: 0 }))
  const { highlight } = reader.highlights.entries.value![0]!
  // The highlight keeps its stored paragraph although a translation is in view, and the jump below
  // relies on that.
  expect(highlight.paragraphIndex).toBe(1)
  reader.highlights.jumpTo(highlight)
  await until(() => expect(reader.core.pages.position.value?.anchor).toEqual({ paragraphIndex: 1, charStart: 0 }))
  await closeReader(reader)
})
