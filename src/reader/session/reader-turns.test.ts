import { beforeEach, expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { Behavior } from '../../core/behavior'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { PageStrip } from '../engine/body/page-strip'
import { comeBack, openReader, startReaderDevice, until } from './test-reader'

const book = works().find(({ access, translations, chapters }) => {
  return access === 'free' && !translations && chapters().length > 2
})!
const [first, second, third] = book.chapters().map(({ id }) => id) as [string, string, string]

/** Whether the network is away. */
let isAway = false

beforeEach(async () => {
  isAway = false
  const server = createLocalServer()
  await startReaderDevice(async (request) => {
    if (isAway) throw new TypeError('Failed to fetch')
    return server.fetch(request)
  })
})

/** As a view does: each turn is reported. */
function openAndShow() {
  const reader = openReader(book.id)
  const strip = { hold: () => {}, settle: async () => true, place: 0 } as unknown as PageStrip
  reader.core.pages.pager.enter({ strip, pageCount: () => 1000, onTurn: reader.turns.changePage })
  return reader
}

it('tells of a chapter that was read to its end, not of one that the reader was led out of', async () => {
  const told = vi.spyOn(Behavior, 'track')
  const completed = () =>
    told.mock.calls.filter(([event]) => event === 'chapter_complete').map(([, of]) => of?.chapterId)
  const { core, turns } = openAndShow()
  await until(() => expect(core.pages.position.value?.chapterId).toBe(first))
  await core.goTo({ chapterId: second, spot: 'start' })
  await until(() => expect(core.pages.chapters.value.map(({ chapterId }) => chapterId)).toContain(first))
  expect(completed()).toEqual([])
  await core.goTo({ chapterId: first, spot: 'end' })
  await until(() => expect(core.pages.location.value?.page?.isChapterEnd).toBe(true))
  expect(completed()).toEqual([])
  turns.next()
  await until(() => expect(core.chapter.value?.chapterId).toBe(second))
  expect(completed()).toEqual([first])
})

it('takes no chapter for the last one while it is on its way', async () => {
  const told = vi.spyOn(VarnelToast, 'show')
  const { core, turns } = openReader(book.id)
  turns.next()
  await until(() => expect(core.chapter.value?.chapterId).toBe(first))
  expect(told).not.toHaveBeenCalled()
})

it.each([
  ['leaves alone who has turned on to a chapter', second, false],
  ['leads on who has turned only towards a chapter', third, true],
])('%s while the device was looked through for it', async (_, wanted, isStart) => {
  const { core, turns } = openAndShow()
  await until(() => expect(core.pages.position.value?.chapterId).toBe(first))
  const chapters = await Promise.all([second, third].map((id) => core.source.fetch(id)))
  let answer = (_: null) => {}
  vi.spyOn(core.source, 'kept').mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const wish = core.goTo({ chapterId: wanted, spot: 'start' })
  for (const chapter of chapters) core.pages.add(chapter, 'behind')
  core.pages.goTo({ chapterId: first, spot: 'end' })
  await until(() => expect(core.pages.location.value?.page?.isChapterEnd).toBe(true))
  turns.next()
  await until(() => expect(core.pages.location.value?.page?.chapterId).toBe(second))
  turns.next()
  await until(() => expect(core.pages.location.value?.localIndex).toBeGreaterThan(0))
  answer(null)
  await wish
  const { slice, localIndex } = core.pages.location.value!
  expect([slice.chapterId, localIndex === 0]).toEqual([wanted, isStart])
})

it('keeps the words in view, not the end of the chapter, of who has turned back to its last page', async () => {
  const { core, turns } = openReader(book.id, { chapterId: second })
  await until(() => expect(core.chapter.value?.chapterId).toBe(second))
  turns.previous()
  await until(() => expect(core.pages.location.value?.page?.isChapterEnd).toBe(true))
  expect([core.chapter.value?.chapterId, core.pages.wasBrought]).toEqual([first, false])
})

it('puts no chapter before one whose last page is still to come: quick fingers would pass over it', async () => {
  const { core, turns } = openAndShow()
  const shown = () => core.pages.chapters.value.map(({ chapterId }) => chapterId)
  await until(() => expect(core.pages.position.value?.chapterId).toBe(first))
  await core.goTo({ chapterId: second, spot: 'start' })
  const { layout } = core.pages
  const run = layout.run.bind(layout)
  let layOut = () => {}
  const isTime = new Promise<void>((resolve) => (layOut = resolve))
  vi.spyOn(layout, 'run').mockImplementation(async function* (chapter, ...how) {
    if (chapter.chapterId === second) await isTime
    yield* run(chapter, ...how)
  })
  await core.goTo({ chapterId: third, spot: 'start' })
  await until(() => expect(shown()).toContain(second))
  turns.previous()
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect([core.chapter.value?.chapterId, shown().includes(first)]).toEqual([second, false])
  layOut()
  await until(() => expect(shown()).toContain(first))
})

it('stays with the chapter that could not be fetched, however often the reader turns on without a network', async () => {
  const long = works().find(({ access, chapters }) => access === 'free' && chapters().length > 5)!
  const [start, , , wanted, , later] = long.chapters().map(({ id }) => id)
  const { core, turns } = openReader(long.id)
  await until(() => expect(core.chapter.value?.chapterId).toBe(start))
  isAway = true
  void core.goTo({ chapterId: wanted!, spot: 'start' })
  for (let turn = 0; turn < 2; turn++) {
    await until(() => expect(core.failure.value).not.toBeNull())
    turns.next()
  }
  await until(() => expect(core.failure.value).not.toBeNull())
  isAway = false
  turns.next()
  await until(() => expect(core.chapter.value?.chapterId).toBe(wanted))

  isAway = true
  void core.goTo({ chapterId: later!, spot: 'start' })
  await until(() => expect(core.failure.value).not.toBeNull())
  // Who has gone elsewhere meanwhile stays there.
  void core.goTo({ chapterId: wanted!, spot: 'start' })
  await until(() => expect(core.chapter.value?.chapterId).toBe(wanted))
  isAway = false
  comeBack()
  await new Promise((resolve) => setTimeout(resolve, 200))
  expect(core.chapter.value?.chapterId).toBe(wanted)

  isAway = true
  void core.goTo({ chapterId: later!, spot: 'start' })
  await until(() => expect(core.failure.value).not.toBeNull())
  isAway = false
  comeBack()
  await until(() => expect(core.chapter.value?.chapterId).toBe(later))
})

it('skips no chapter that cannot be fetched for who turns back, and leads them on to where they were', async () => {
  const { core, turns } = openReader(book.id, { chapterId: third })
  await until(() => expect(core.pages.position.value?.chapterId).toBe(third))
  isAway = true
  const goTo = vi.spyOn(core, 'goTo')
  for (let turn = 0; turn < 2; turn++) {
    turns.previous()
    await goTo.mock.results.at(-1)?.value
  }
  expect(core.wanted?.chapterId).toBe(second)
  turns.next()
  await until(() => expect(core.chapter.value?.chapterId).toBe(third))
})

it('leads on with the very turn that finds out that a chapter has come out since', async () => {
  let isOut = false
  const server = createLocalServer()
  await startReaderDevice(async (request) => {
    const answer = await server.fetch(request)
    if (isOut || new URL(request.url).pathname !== `/api/v1/reader/works/${book.id}`) return answer
    const work = await answer.json()
    return Response.json({ ...work, chapters: work.chapters.slice(0, 1) })
  })
  const { core } = openReader(book.id)
  await until(() => expect(core.directory.chapters.value).toHaveLength(1))
  isOut = true
  const again = openReader(book.id)
  await until(() => expect(again.core.chapter.value?.chapterId).toBe(first))
  await again.core.goTo({ chapterId: first, spot: 'end' })
  await until(() => expect(again.core.pages.location.value?.page?.isChapterEnd).toBe(true))
  again.turns.next()
  await until(() => expect(again.core.chapter.value?.chapterId).toBe(second))
})
