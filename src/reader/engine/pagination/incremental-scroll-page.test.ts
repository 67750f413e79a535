/*
 * Runs the piecewise scroll layout to its end and compares its one page with that of the direct
 * call.
 */
import { expect, it } from 'vitest'
import { fixedAdvanceLayout } from '../layout/fixed-advance-layout'
import { ReaderIncrementalScrollPage } from './incremental-scroll-page'
import { readerScrollPage } from './scroll-page'
import { linesOfText, testChapter, testMetrics } from './test-chapter'

it('lays a scroll out piece by piece, with the same page as at once', () => {
  const chapter = testChapter([linesOfText(2), '', linesOfText(3)])
  const scroll = new ReaderIncrementalScrollPage(chapter, testMetrics(), fixedAdvanceLayout)
  let steps = 0
  for (; !scroll.isComplete; steps++) {
    expect(scroll.pages).toEqual([])
    // With no time to spend, each call resumes the layout once, so `steps` counts the pauses and
    // the end.
    scroll.stepFor(0)
  }
  expect(steps).toBeGreaterThan(2)
  expect(scroll.pages).toEqual([readerScrollPage(chapter, testMetrics(), fixedAdvanceLayout)])
})
