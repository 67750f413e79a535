import { signal } from '@preact/signals'
import { render } from 'preact'
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { find } from '../../../core/registry'
import { playTouch } from '../../../platform/play-touch'
import { i18nService } from '../../../text/i18n-service'
import { ReaderReadingOptions } from '../../look/reading-options'
import { browserTextLayout } from '../layout/browser-text-layout'
import { ReaderPaginator } from '../pagination/reader-paginator'
import { linesOfText, testChapter, testMetrics } from '../pagination/test-chapter'
import { ReaderSelection } from '../selection/reader-selection'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderTextPage } from '../values/text-page'
import { bringScrollParts } from './bring-scroll-parts'
import { ReaderBody, type ReaderBodyProps } from './reader-body'
import { ReaderPager } from './reader-pager'

const host = document.body.appendChild(document.createElement('div'))
host.style.cssText = 'position: fixed; inset: 0'
const asked = vi.fn()
const onMetrics = vi.fn<(metrics: ReaderTextMetrics) => void>()

beforeAll(() => Promise.all([find(i18nService).ensureInitialized('zh-Hans'), bringScrollParts()]))
afterEach(() => {
  render(null, host)
  asked.mockReset()
  onMetrics.mockReset()
})

const layOut = (paragraphs: readonly string[], pageTurn: 'slide' | 'scroll' = 'slide', height = 796) => {
  const readingOptions = { ...ReaderReadingOptions.defaults, pageTurn }
  const metrics = testMetrics({ width: 350, pageHeight: height, firstPageHeight: height, readingOptions })
  return ReaderPaginator.layout(testChapter(paragraphs), metrics, browserTextLayout)
}

function show(pages: readonly ReaderTextPage[], changes: Partial<ReaderBodyProps> = {}) {
  render(
    <ReaderBody
      pager={new ReaderPager()}
      selection={new ReaderSelection()}
      pageCount={Math.max(1, pages.length)}
      pageAt={(index) => pages[index] ?? null}
      readingOptions={ReaderReadingOptions.defaults}
      annotationOptions={{ mentionDisplay: 'bubble' }}
      reservesChapterEndBar={false}
      annotationsFor={() => []}
      footnotesFor={() => []}
      onMetrics={onMetrics}
      onPageChanged={(page) => asked('page', page)}
      onPreviousPage={() => asked('previous')}
      onNextPage={() => asked('next')}
      onToggleChrome={() => asked('chrome')}
      {...changes}
    />,
    host,
  )
}

const tap = (x: number) =>
  document.elementFromPoint(x, 700)!.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX: x, clientY: 700 }))
const press = (key: string) =>
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))

it('tells for what room chapters are to be laid out, and holds their place meanwhile', async () => {
  show([], {
    reservesChapterEndBar: true,
    comingTitle: null,
    readingOptions: { ...ReaderReadingOptions.defaults, margin: 'large' },
  })
  await vi.waitFor(() => expect(onMetrics).toHaveBeenCalled())
  const [metrics] = onMetrics.mock.lastCall!
  expect(metrics).toMatchObject({
    width: innerWidth - 64,
    pageHeight: innerHeight - 48,
    firstPageHeight: innerHeight - 48,
  })
  expect(metrics.chapterEndMinHeight).toBeGreaterThan(24)
  expect(host.querySelectorAll('[data-key="reader-page-skeleton"] [data-skeleton]')).toHaveLength(15)
})

it('turns pages by taps and keys, as the text runs', () => {
  const pages = layOut([linesOfText(300)])
  show(pages)
  for (const x of [20, innerWidth / 2, innerWidth - 20]) tap(x)
  for (const key of ['ArrowRight', 'PageUp', 'a']) press(key)
  show(pages, { readingDirection: 'rtl' })
  tap(20)
  press('ArrowRight')
  const answers = ['previous', 'chrome', 'next', 'next', 'previous', 'next', 'previous']
  expect(asked.mock.calls.flat()).toEqual(answers)
})

it('keeps showing a chapter in the way it was laid out', () => {
  show(layOut([linesOfText(300)], 'scroll'))
  tap(20)
  expect(asked.mock.calls).toEqual([['chrome']])
})

it('ends a chapter with a mark where there is room, or with what its owner gives', () => {
  const mark = () => host.textContent!.includes('本章完')
  show(layOut(['字']))
  expect(mark()).toBe(true)
  show(layOut(['字'], 'slide', 60))
  expect(mark()).toBe(false)
  show(layOut(['字'], 'slide', 60), { chapterEndFooter: () => 'more to come' })
  expect(host.textContent).toContain('more to come')
})

it('lets a finger pull on from a chapter that is not laid out yet', async () => {
  show([], { readingOptions: { ...ReaderReadingOptions.defaults, pageTurn: 'scroll' } })
  await playTouch([600, 580, 560, 520].map((y) => ({ x: 200, y })))
  expect(asked.mock.calls).toEqual([['next']])
})

it('asks nothing more about a chapter that its owner let go', async () => {
  const pages = layOut([linesOfText(2000)])
  const chapter = signal(pages)
  const annotationsFor = (id: string) => {
    if (chapter.value[0]!.chapterId !== id) throw new Error(`${id} has gone`)
    return []
  }
  const pager = new ReaderPager()
  show(pages, { pager, annotationsFor, pageAt: (index) => chapter.value[index] ?? null })
  await vi.waitFor(() => expect(host.querySelectorAll('[data-chapter]')).toHaveLength(3))
  chapter.value = pages.map((page) => ({ ...page, chapterId: 'other' }))
  await vi.waitFor(() => expect(host.querySelectorAll('[data-chapter="other"]')).toHaveLength(3))
})

it('leaves words to a double click only where a single one turns no page', () => {
  show(layOut([linesOfText(300)]))
  const selects = (clientX: number) =>
    host
      .querySelector('[data-chapter]')!
      .dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true, clientX, detail: 2 }))
  expect([20, innerWidth / 2, innerWidth - 20].map(selects)).toEqual([false, true, false])
})

it('lets keys scroll a chapter as soon as it is laid out', () => {
  const readingOptions = { ...ReaderReadingOptions.defaults, pageTurn: 'scroll' as const }
  const pager = new ReaderPager()
  show([], { pager, readingOptions })
  show(layOut([linesOfText(300)], 'scroll'), { pager, readingOptions })
  expect(document.activeElement!.querySelector('[data-chapter]')).not.toBeNull()
  expect(host.contains(document.activeElement)).toBe(true)
})

it('passes over no scroll when a second key comes while pages turn', () => {
  const readingOptions = { ...ReaderReadingOptions.defaults, pageTurn: 'scroll' as const }
  const pager = new ReaderPager()
  const onNextPage = vi.fn(() => void pager.turnTo(pager.index.peek() + 1))
  const [page] = layOut(['字'], 'scroll')
  show([page!, page!, page!], { pager, readingOptions, onNextPage })
  const scroll = document.activeElement!
  for (let time = 0; time < 2; time++) {
    scroll.dispatchEvent(new KeyboardEvent('keydown', { key: 'PageDown', bubbles: true, cancelable: true }))
  }
  expect(onNextPage).toHaveBeenCalledOnce()
})
