import { render } from 'preact'
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import { find } from '../../../core/registry'
import { i18nService } from '../../../text/i18n-service'
import '../../../ui/theme/theme'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import type { ReaderMentionDisplay } from '../../look/annotation-options'
import { ReaderPalette } from '../../look/reader-palette'
import { ReaderReadingOptions } from '../../look/reading-options'
import { readerTextStyle } from '../../look/reading-text-style'
import { browserTextLayout } from '../layout/browser-text-layout'
import { ReaderPaginator } from '../pagination/reader-paginator'
import { ReaderChapterHeading } from '../values/chapter-heading'
import { ReaderHighlightMark } from '../values/highlight-mark'
import { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderTextPage } from '../values/text-page'
import { ReaderPagedText, type ReaderPagedTextProps } from './paged-text'
import { loadSampleChapter, sampleChapters } from './sample-chapters'
import { readerShownTextAround } from './shown-text'
import type { ReaderSliceMark } from './slice-marks'
import { markRect } from './tap-answer'

const pageHeight = 796
const host = document.body.appendChild(document.createElement('div'))
host.style.width = '350px'
for (const [name, value] of Object.entries(ReaderPalette.properties(ReaderPalette.of(ReaderReadingOptions.defaults)))) {
  host.style.setProperty(name, value)
}

beforeAll(async () => {
  await find(i18nService).ensureInitialized('zh-Hans')
  VarnelTypographyState.follow()
})
afterEach(() => render(null, host))

async function load(id: string): Promise<ReaderChapterResponse> {
  const chapter = await loadSampleChapter(id, 'serif')
  await document.fonts.ready
  return chapter
}

function pagesOf(chapter: ReaderChapterResponse, mentionDisplay: ReaderMentionDisplay): readonly ReaderTextPage[] {
  const readingOptions = ReaderReadingOptions.defaults
  const metrics: ReaderTextMetrics = {
    width: 350,
    firstPageHeight: pageHeight,
    pageHeight,
    baseStyle: readerTextStyle(readingOptions, chapter.locale),
    textScale: 1,
    textDirection: 'ltr',
    textAlign: 'start',
    annotationOptions: { mentionDisplay },
    readingOptions,
    chapterEndMinHeight: 0,
  }
  const { chapterId, paragraphs, inlineAnnotations: annotations, footnotes } = chapter
  const text = { chapterId, paragraphs, annotations, footnotes, heading: ReaderChapterHeading.of(chapter) }
  return ReaderPaginator.layout(text, ReaderTextMetrics.forLocale(metrics, chapter.locale), browserTextLayout)
}

function show(chapter: ReaderChapterResponse, page: ReaderTextPage, props: Partial<ReaderPagedTextProps> = {}) {
  const { inlineAnnotations, footnotes, termMarks } = chapter
  const marks = { annotations: inlineAnnotations, footnotes, termMarks }
  render(<ReaderPagedText key={page.index} page={page} {...marks} {...props} />, host)
  return host.firstElementChild as HTMLElement
}

it.each(sampleChapters)('draws the pages of %s as tall as they were measured', async (id) => {
  const chapter = await load(id)
  for (const notes of ['bubble', 'inlineCard'] as const) {
    const pages = pagesOf(chapter, notes)
    const drawn = pages.map((page) => Math.round(show(chapter, page).getBoundingClientRect().height))
    expect(drawn, notes).toEqual(pages.map(({ remainingHeight }) => Math.round(pageHeight - remainingHeight)))
  }
})

/** Where the first mark of a kind was painted on the page. */
function placeOf(kind: ReaderSliceMark['kind']): DOMRect {
  for (const element of host.querySelectorAll('[data-key^="reader-paragraph"] *')) {
    const text = readerShownTextAround(element)
    const mark = text?.marks.find((candidate) => candidate.kind === kind)
    if (text && mark) return markRect(text, mark)
  }
  throw new Error(`The page has no ${kind}`)
}

function tap({ left, top, height }: DOMRect, beside = 3) {
  const point = { clientX: left + beside, clientY: top + height / 2 }
  const target = document.elementFromPoint(point.clientX, point.clientY)!
  target.dispatchEvent(new MouseEvent('click', { bubbles: true, ...point }))
}

const card = () => host.querySelector('[popover]')

it('opens the card of what is tapped, and leaves other taps to the page behind', async () => {
  const chapter = await load('lamp-river-1')
  const [page, next] = pagesOf(chapter, 'bubble')
  const behind = vi.fn()
  const onTermOpen = vi.fn()
  const onTermClose = vi.fn()
  host.addEventListener('click', behind)
  show(chapter, page!, { onTermOpen, onTermClose })
  await Promise.resolve()

  tap(placeOf('term'))
  await expect.poll(card).not.toBeNull()
  expect(card()!.textContent).toContain('青水入夜后的名字')
  expect(onTermOpen).toHaveBeenCalledWith(chapter.chapterId, chapter.termMarks[0])
  card()!.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await expect.poll(card).toBeNull()
  expect(onTermClose).toHaveBeenCalledOnce()

  tap(placeOf('mention'))
  await expect.poll(card).not.toBeNull()
  show(chapter, next!)
  expect(card()).toBeNull()
  expect(behind).not.toHaveBeenCalled()

  await Promise.resolve()
  tap(placeOf('footnote'), -5)
  await expect.poll(() => card()?.textContent).toContain('船篷是竹篾编的')
  card()!.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await expect.poll(card).toBeNull()
  tap(placeOf('footnote'), -20)
  expect(behind).toHaveBeenCalledOnce()
})

it('opens no card once the reader has turned on', async () => {
  const chapter = await load('lamp-river-1')
  show(chapter, pagesOf(chapter, 'bubble')[0]!)
  await Promise.resolve()
  tap(placeOf('term'))
  host.style.translate = '-100vw'
  await new Promise((resolve) => setTimeout(resolve, 100))
  host.style.translate = ''
  expect(card()).toBeNull()
})

it('gives a touch between a highlight and the bubble behind it to only one of them', async () => {
  const chapter = await load('lamp-river-1')
  const [page] = pagesOf(chapter, 'bubble')
  const mark = { ...ReaderHighlightMark.searchFocus(1, 0, chapter.paragraphs[1]!.body.length), id: 'own' }
  const actions = { onHighlightTap: vi.fn(), onParagraphComments: vi.fn() }
  show(chapter, page!, { highlights: [mark], ...actions })
  await Promise.resolve()
  const bubble = host.querySelector('[data-key="reader-comment-bubble-1"]')!.getBoundingClientRect()
  tap(bubble, -4)
  expect(actions.onHighlightTap).toHaveBeenCalledOnce()
  expect(actions.onParagraphComments).not.toHaveBeenCalled()
  tap(bubble, 4)
  expect(actions.onHighlightTap).toHaveBeenCalledOnce()
  expect(actions.onParagraphComments).toHaveBeenCalledOnce()
})

it('lets keys reach what a finger can touch', async () => {
  const chapter = await load('lamp-river-1')
  const [page] = pagesOf(chapter, 'bubble')
  show(chapter, page!)
  await Promise.resolve()
  const names = [...host.querySelectorAll('button')].map((button) => button.ariaLabel)
  expect(names).toEqual(['脚注 1', '术语，灯河', '注释，戌时', '术语，沈渡'])
  host.querySelector<HTMLElement>('[aria-label="注释，戌时"]')!.click()
  await expect.poll(() => card()?.textContent).toContain('店铺在这时上门板')
  // What nobody took leads back to the page below.
  const isTaken = new Promise<boolean>((resolve) =>
    window.addEventListener('keydown', ({ defaultPrevented }) => resolve(defaultPrevented), { once: true }),
  )
  await userEvent.keyboard('{Escape}')
  expect(await isTaken).toBe(true)
  await expect.poll(card).toBeNull()
})

it('paints a new highlight without touching the text', async () => {
  const chapter = await load('night-post-1')
  const [page] = pagesOf(chapter, 'bubble')
  const fills = () => [...host.querySelectorAll<SVGPathElement>('path[style*="--hue"]')]
  show(chapter, page!)
  await Promise.resolve()
  const text = readerShownTextAround(host.querySelector('[data-key^="reader-paragraph-0"] [lang]')!)
  expect(fills()).toHaveLength(0)
  const mark = { ...ReaderHighlightMark.searchFocus(0, 10, 200), colorKey: 'pink' }
  show(chapter, page!, { highlights: [mark] })
  await Promise.resolve()
  expect(fills().map((fill) => fill.style.getPropertyValue('--hue'))).toEqual(['#f29bb8'])
  expect(text!.text.element.isConnected).toBe(true)
})
