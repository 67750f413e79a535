import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { until } from '../../core/on-change'
import type { PageStrip } from '../engine/body/page-strip'
import { testMetrics } from '../engine/pagination/test-chapter'
import { ReaderPages } from './reader-pages'

// They can't be fetched unless a test says so.
const blocks = vi.hoisted(() => ({ parts: null as unknown, bring: async () => {} }))
vi.mock('../engine/blocks/bring-blocks', () => ({
  knownBlockParts: () => blocks.parts,
  bringBlockParts: () => blocks.bring(),
}))

/** Paragraphs of two or three lines. */
const chapter = (id: string, count: number) =>
  ReaderChapterResponse({
    chapter_id: id,
    locale: 'en',
    paragraphs: Array.from({ length: count }, (_, paragraph_index) => ({
      paragraph_id: `${id}${paragraph_index}`,
      paragraph_index,
      body: 'The boatman said that nobody had ever seen the river change its colour.',
    })),
  })
const metrics = testMetrics({ width: 350, pageHeight: 600, firstPageHeight: 600 })
const spot = { paragraphIndex: 1500, charStart: 0 }

let pages: ReaderPages
beforeEach(() => {
  pages = new ReaderPages()
  pages.updateMetrics(metrics)
})
afterEach(() => pages.close())

const pagesOf = (id: string) => pages.chapters.value.find(({ chapterId }) => chapterId === id)!.pages
const inView = () => {
  const { slice, page } = pages.location.value!
  return [slice.chapterId, page?.paragraphs.some(({ paragraphIndex }) => paragraphIndex === 1500) ?? null]
}

it('shows no other page before the wanted one is there', async () => {
  const seen = new Set<string>()
  pages.open(chapter('a', 3000), { spot })
  const stop = pages.location.subscribe(() => seen.add(`${inView()}`))
  await expect.poll(() => pagesOf('a').at(-1)?.isChapterEnd).toBe(true)
  stop()
  expect([...seen]).toEqual(['a,', 'a,true'])
})

it('stays at the words when pages change, come before them or go', async () => {
  pages.open(chapter('c', 2000), { spot })
  pages.add(chapter('b', 40), 'before')
  await expect.poll(() => pagesOf('b').length).toBeGreaterThan(1)
  await expect.poll(inView).toEqual(['c', true])
  pages.updateMetrics({ ...metrics, width: 250 })
  await expect.poll(() => pagesOf('c')[0]!.layoutSpec.width).toBe(250)
  expect(inView()).toEqual(['c', true])
  pages.keepAround(0, 0)
  expect(inView()).toEqual(['c', true])
})

it('answers fingers while other pages are cut, and stays where they have led', async () => {
  showPages()
  pages.open(chapter('a', 3000), { spot })
  await expect.poll(() => pagesOf('a').at(-1)?.isChapterEnd).toBe(true)
  pages.updateMetrics({ ...metrics, width: 250 })
  await new Promise(requestAnimationFrame)
  expect(pagesOf('a')[0]!.layoutSpec.width).toBe(350)
  pages.turn(1)
  const { anchor } = pages.position.value!
  await expect.poll(() => pagesOf('a')[0]!.layoutSpec.width).toBe(250)
  expect(pages.isInView(anchor)).toBe(true)
})

it('turns on as far as it was told once the pages are there', async () => {
  showPages()
  pages.open(chapter('a', 3000), { spot: 'start' })
  await expect.poll(() => pagesOf('a').length).toBeGreaterThan(0)
  const early = pagesOf('a').length
  expect(pagesOf('a').at(-1)!.isChapterEnd).toBe(false)
  for (let turn = 0; turn < early + 3; turn++) expect(pages.turn(1)).toBe(true)
  await expect.poll(() => pages.location.value!.localIndex).toBe(early + 3)
})

it('lets no finger pass pages that are still to come', async () => {
  pages.open(chapter('a', 3000), { spot: 'start' })
  pages.add(chapter('b', 3), 'behind')
  await expect.poll(() => pagesOf('a').length).toBeGreaterThan(0)
  expect(pages.count.value).toBe(pagesOf('a').length)
  await expect.poll(() => pagesOf('a').at(-1)!.isChapterEnd).toBe(true)
  expect(pages.count.value).toBeGreaterThan(pagesOf('a').length)
})

it('leaves the marks of a text on its pages until those of another one are there', async () => {
  const [former, next] = [chapter('a', 40), chapter('a', 30)]
  pages.open(former, { spot: 'start' })
  await expect.poll(() => pagesOf('a').at(-1)?.isChapterEnd).toBe(true)
  const stood = pagesOf('a')
  pages.replace(next)
  expect(pages.textShown('a')).toBe(former)
  await expect.poll(() => pages.textShown('a')).toBe(next)
  expect(pagesOf('a')).not.toBe(stood)
})

it('leads a scroll to the start of its chapter, and knows where its last screen begins', async () => {
  const readingOptions = { ...metrics.readingOptions, pageTurn: 'scroll' as const }
  pages.updateMetrics({ ...metrics, readingOptions })
  pages.open(chapter('a', 40), { spot: 'start' })
  await expect.poll(() => pages.position.value).not.toBeNull()
  for (const paragraphIndex of [0, 9]) pages.scrollTo(0, { paragraphIndex, charStart: 0 })
  pages.goTo({ chapterId: 'a', spot: 'start' })
  expect(pages.scrollJump.value).toMatchObject({ anchor: { paragraphIndex: 0 }, toEnd: false })
  pages.goTo({ chapterId: 'a', spot: 'end' })
  pages.scrollTo(0, { paragraphIndex: 35, charStart: 10 })
  expect(pages.position.value!.anchor).toEqual({ paragraphIndex: 35, charStart: 10 })
  // Also where the reader has gone there page by page.
  pages.updateMetrics(metrics)
  await expect.poll(() => pagesOf('a').length).toBeGreaterThan(1)
  pages.goTo({ chapterId: 'a', spot: 'start' })
  pages.updateMetrics({ ...metrics, readingOptions })
  await expect.poll(() => pagesOf('a').length).toBe(1)
  expect(pages.scrollJump.value!.toEnd).toBe(false)
  // And where they read on to it.
  pages.add(chapter('b', 40), 'behind')
  await expect.poll(() => pagesOf('b').length).toBe(1)
  pages.turn(1)
  expect(pages.scrollJump.value).toMatchObject({ chapterId: 'b', toEnd: false })
})

it('reads a table as text only where what draws tables cannot be fetched', async () => {
  const table = { block_kind: 'table', table: { rows: [['Monday', 'closed']] } }
  const paragraphs = [{ paragraph_id: 't', paragraph_index: 0, body: 'Monday | closed', format: table }]
  pages.open(ReaderChapterResponse({ chapter_id: 'a', paragraphs }), { spot: 'start' })
  await expect.poll(() => pagesOf('a')[0]?.paragraphs).toMatchObject([{ kind: 'text', text: 'Monday | closed' }])
  blocks.bring = async () => {
    await new Promise((resolve) => setTimeout(resolve, 100))
    blocks.parts = await import('../engine/blocks/block-parts')
  }
  pages.open(ReaderChapterResponse({ chapter_id: 'b', paragraphs }), { spot: 'start' })
  await expect.poll(() => pagesOf('b')[0]?.paragraphs).toMatchObject([{ kind: 'block' }])
})

/** As a view does: each turn is reported. */
function showPages() {
  const strip = { hold: () => {}, settle: async () => true, place: 0 } as unknown as PageStrip
  pages.pager.enter({ strip, pageCount: () => 1000, onTurn: pages.changePage })
}

it('comes to the last page of the chapter before, also when that is not laid out yet', async () => {
  showPages()
  pages.open(chapter('c', 40), { spot: 'start' })
  await expect.poll(() => pagesOf('c').length).toBeGreaterThan(0)
  pages.add(chapter('b', 400), 'before')
  pages.add(chapter('a', 40), 'before')
  // The second turn is too quick to have been meant for the chapter before that one.
  for (let turn = 0; turn < 2; turn++) expect(pages.turn(-1)).toBe(true)
  expect([pages.location.value!.slice.chapterId, pages.position.value]).toEqual(['b', null])
  await expect.poll(() => pages.location.value!.page?.isChapterEnd).toBe(true)
  expect([pages.location.value!.slice.chapterId, pages.wasBrought]).toEqual(['b', false])
})

it('lets who has turned back too far turn on again, also while the chapter before is still to come', async () => {
  showPages()
  pages.open(chapter('c', 40), { spot: 'start' })
  await expect.poll(() => pagesOf('c').length).toBeGreaterThan(0)
  pages.add(chapter('b', 400), 'before')
  pages.turn(-1)
  expect([pages.chapter.value!.chapterId, pages.count.value]).toEqual(['b', 1 + pagesOf('c').length])
  pages.turn(1)
  expect(pages.chapter.value!.chapterId).toBe('c')
})

/** Where the reader is taken to be from now on: whoever hears of a place may save it at once. */
function placesTold() {
  const places: (string | null)[] = []
  onTestFinished(pages.position.subscribe((at) => places.push(at && `${at.chapterId}${at.anchor.paragraphIndex}`)))
  return places
}

it('takes no page for the last one of a chapter that was left while others were still to come', async () => {
  showPages()
  pages.open(chapter('a', 3000), { spot: 'start' })
  await expect.poll(() => pagesOf('a').length).toBeGreaterThan(0)
  pages.add(chapter('b', 40), 'behind')
  pages.goTo({ chapterId: 'b', spot: 'start' })
  await until(() => pages.position.value !== null)
  const places = placesTold()
  pages.turn(-1)
  expect([pages.chapter.value!.chapterId, pages.location.value!.page, pages.position.value]).toEqual(['a', null, null])
  await expect.poll(() => pages.location.value!.page?.isChapterEnd).toBe(true)
  expect(pages.chapter.value!.chapterId).toBe('a')
  expect(places).toEqual(['b0', null, `a${pages.position.value!.anchor.paragraphIndex}`])
})

it('is nowhere until the place that was chosen in an open chapter is there', async () => {
  pages.open(chapter('a', 40), { spot: 'start' })
  await until(() => pages.position.value !== null)
  pages.add(chapter('b', 3000), 'behind')
  const places = placesTold()
  pages.goTo({ chapterId: 'b', spot })
  await until(() => pages.position.value !== null)
  expect(places).toEqual(['a0', null, 'b1500'])
})

it('turns on to the next chapter as often as it was told before it knew where this one ends', async () => {
  showPages()
  pages.open(chapter('a', 3000), { spot: 'start' })
  pages.add(chapter('b', 40), 'behind')
  await expect.poll(() => pagesOf('a').length).toBeGreaterThan(0)
  expect(pagesOf('a').at(-1)!.isChapterEnd).toBe(false)
  for (let turn = 0; turn < 1000; turn++) expect(pages.turn(1)).toBe(true)
  await expect.poll(() => pages.chapter.value!.chapterId).toBe('b')
})

it('lets the reader turn through a long chapter while it is being cut', async () => {
  showPages()
  pages.open(chapter('a', 3), { spot: 'start' })
  await expect.poll(() => pagesOf('a').length).toBeGreaterThan(0)
  pages.add(chapter('b', 9000), 'behind')
  pages.turn(1)
  // Reads on wherever there is more.
  const seen = new Set<number>()
  const stop = pages.location.subscribe((location) => {
    const { slice, localIndex, page } = location!
    if (page && slice.chapterId === 'b' && !slice.pages.at(-1)!.isChapterEnd) seen.add(localIndex)
    queueMicrotask(() => pages.turn(1))
  })
  await expect.poll(() => pagesOf('b').at(-1)?.isChapterEnd, { timeout: 10_000 }).toBe(true)
  stop()
  expect(seen.size).toBeGreaterThan(3)
})

it('lets fingers have their frames once nobody waits for a chapter any more', async () => {
  pages.close()
  const rest = vi.fn(async () => {})
  pages = new ReaderPages({ rest })
  pages.updateMetrics(metrics)
  showPages()
  pages.open(chapter('b', 3000), { spot: 'start' })
  pages.add(chapter('a', 3), 'before')
  pages.turn(-1)
  await expect.poll(() => pagesOf('b').at(-1)?.isChapterEnd).toBe(true)
  expect(rest.mock.calls.length).toBeGreaterThan(3)
})

it('turns on while letters go on arriving', async () => {
  showPages()
  vi.spyOn(pages.layout, 'isProvisional').mockReturnValue(true)
  const letters = Object.assign(new Event('loadingdone'), { fontfaces: [{}] })
  const arriving = setInterval(() => document.fonts.dispatchEvent(letters), 20)
  pages.open(chapter('a', 6000), { spot: 'start' })
  await expect.poll(() => pagesOf('a').length).toBeGreaterThan(0)
  const early = pagesOf('a').length
  for (let turn = 0; turn < early + 3; turn++) pages.turn(1)
  await expect.poll(() => pages.location.value!.localIndex).toBe(early + 3)
  clearInterval(arriving)
})
