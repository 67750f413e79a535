/*
 * Drives the paginator through real frames with the browser's text layout, once to the chapter's
 * end and once until an abort.
 */
import { expect, it } from 'vitest'
import { measuringHost } from '../../../ui/layout/measuring-host'
import { browserTextLayout } from '../layout/browser-text-layout'
import { ReaderIncrementalChapterPaginator } from './incremental-paginator'
import { paginateInFrames } from './paginate-in-frames'
import { ReaderPaginator } from './reader-paginator'
import { linesOfText, testChapter, testMetrics } from './test-chapter'

/**
 * The argument runs from 1 to 9 and starts over: index 8 gives 9, index 9 gives 1.
 */
const chapter = testChapter(Array.from({ length: 2000 }, (_, index) => linesOfText(1 + (index % 9))))

it('lays a chapter out frame by frame, with the same pages as at once', async () => {
  const paginator = new ReaderIncrementalChapterPaginator(chapter, testMetrics(), browserTextLayout)
  // A paragraph that was begun is placed to its end, so this may add more than one page.
  paginator.step(1)
  const first = paginator.pages.length
  expect(await paginateInFrames(paginator)).toBe(true)
  expect(first).toBeLessThan(5)
  expect(paginator.pages).toEqual(ReaderPaginator.layout(chapter, testMetrics(), browserTextLayout))
})

it('stops when it is told to, and leaves nothing behind', async () => {
  const paginator = new ReaderIncrementalChapterPaginator(chapter, testMetrics(), browserTextLayout)
  const stop = new AbortController()
  const done = paginateInFrames(paginator, stop)
  requestAnimationFrame(() => stop.abort())
  expect(await done).toBe(false)
  expect(paginator.pages.at(-1)?.isChapterEnd).toBeFalsy()
  // Closing the paginator ends its generator, whose `finally` releases the batch being measured.
  expect(measuringHost().childElementCount).toBe(0)
})
