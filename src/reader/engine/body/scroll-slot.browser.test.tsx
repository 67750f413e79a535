/*
 * Lays out a chapter with the browser's own text measuring, mounts it as one scroll, and checks
 * where words stand on the screen and what the slot tells its owner. `show` renders into one
 * shared host, and the callbacks keep the last answers in `place`, `state` and `asked`. A second
 * `show` within a test updates the same slot, which still remembers its last jump and place. The
 * slot reports in an animation frame, so a test has to wait before it reads those answers.
 */
import { render } from 'preact'
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { find } from '../../../core/registry'
import { playTouch } from '../../../platform/play-touch'
import { i18nService } from '../../../text/i18n-service'
import { ReaderReadingOptions } from '../../look/reading-options'
import { browserTextLayout } from '../layout/browser-text-layout'
import { ReaderPagedText } from '../page/paged-text'
import { readerParagraphKey } from '../page/paragraph-key'
import { ReaderPaginator } from '../pagination/reader-paginator'
import { testChapter, testMetrics } from '../pagination/test-chapter'
import type { ReaderPageAnchor } from '../values/page-anchor'
import { type ReaderScrollJump, ReaderScrollSlot, type ReaderScrollState } from './scroll-slot'

const host = document.body.appendChild(document.createElement('div'))
// With the host at the window's corner, a `top` of 0 in screen coordinates is the scroll's upper
// edge, which the tests below rely on.
host.style.cssText = 'position: fixed; inset: 0'
const asked = vi.fn()
let place: ReaderPageAnchor | null = null
let state: ReaderScrollState | null = null

beforeAll(() => find(i18nService).ensureInitialized('zh-Hans'))
afterEach(() => {
  // Unmounting comes first: it cancels a frame still asked for, which could otherwise fill `place`
  // and `state` again after they are cleared.
  render(null, host)
  asked.mockReset()
  place = state = null
})

// Paragraphs of one to nine lines, and words that take less room than was to be expected.
const long = testChapter(
  Array.from({ length: 900 }, (_, index) =>
    index % 3 ? 'lili '.repeat(20 + 9 * (index % 7)) : `${index} 字字`.repeat(12),
  ),
)

function show(chapter = long, { fontSize = 16, jump = null as ReaderScrollJump | null, end = 20 } = {}) {
  const readingOptions = { ...ReaderReadingOptions.defaults, pageTurn: 'scroll' as const }
  const metrics = testMetrics({ readingOptions, width: 340, baseStyle: { fontSize, lineHeight: 1.5 } })
  const [page] = ReaderPaginator.layout(chapter, metrics, browserTextLayout)
  render(
    <ReaderScrollSlot
      page={page!}
      jump={jump}
      holdsText={() => false}
      onAnchor={(anchor) => {
        place = anchor
      }}
      onJumpState={(next) => {
        state = next
      }}
      onNextPage={() => asked('next')}
      onPreviousPage={() => asked('previous')}
      drawPage={(part) => <ReaderPagedText page={part} annotations={[]} footnotes={[]} />}
    >
      <p style={{ height: `${end}px` }}>end</p>
    </ReaderScrollSlot>,
    host,
  )
}

const scroller = () => host.firstElementChild as HTMLElement
const paragraph = (index: number) => host.querySelector(`[data-key="${readerParagraphKey(index, 0)}"]`)
const frame = () => new Promise((resolve) => requestAnimationFrame(resolve))
/**
 * A jump whose token was already followed is ignored, so a test that jumps again in the same slot
 * must give another one.
 */
const jumpTo = (paragraphIndex: number, charStart: number, token = 1): ReaderScrollJump => ({
  chapterId: 'c1',
  anchor: { paragraphIndex, charStart },
  toEnd: false,
  token,
})

it('shows a place of a long chapter at the upper edge, and tells that it is there', async () => {
  // Paragraph 601 has 20 + 9 * 6 = 74 repeats, 370 characters, so character 90 lies below its
  // first line and the paragraph's top ends up above the edge.
  show(long, { jump: jumpTo(601, 90) })
  const { top, bottom } = paragraph(601)!.getBoundingClientRect()
  expect(top).toBeLessThan(0)
  expect(bottom).toBeGreaterThan(0)
  expect(host.querySelectorAll('[data-key]').length).toBeLessThan(100)
  await vi.waitFor(() => expect(state?.appliedJumpToken).toBe(1))
  expect(place?.paragraphIndex).toBe(601)
  // What is told is the start of the line at the edge, not the character asked for, hence a range
  // instead of exactly 90.
  expect(place!.charStart).toBeLessThanOrEqual(90)
  expect(place!.charStart).toBeGreaterThan(30)
})

it('never moves the words in view by what it mounts around them', async () => {
  show(long, { jump: jumpTo(601, 0) })
  for (let step = 0; step < 40; step++) {
    await frame()
    const shown = [...host.querySelectorAll('[data-key]')].find((it) => it.getBoundingClientRect().top >= 0)!
    const before = shown.getBoundingClientRect().top
    scroller().scrollTop -= 150
    await frame()
    // With 0 digits, `toBeCloseTo` allows less than half a pixel of difference.
    expect(shown.getBoundingClientRect().top).toBeCloseTo(before + 150, 0)
  }
  expect(place!.paragraphIndex).toBeLessThan(590)
})

it('comes to rest where the chapter begins, however wrong its guesses were', async () => {
  show(long, { jump: jumpTo(40, 0) })
  // Wrong guesses are normally made up for in the blank space above the text. Once section 0 is
  // mounted that space has to be 0, so the difference goes into `scrollTop` instead.
  for (let step = 0; step < 60 && scroller().scrollTop > 0; step++) {
    scroller().scrollTop -= 200
    await frame()
  }
  await vi.waitFor(() => expect(place).toMatchObject({ paragraphIndex: 0, charStart: 0 }))
  expect(paragraph(0)!.getBoundingClientRect().top).toBeCloseTo(24, 0)
})

it('stays at the same words when the chapter is laid out anew, to the pixel where it can', async () => {
  show(long, { jump: jumpTo(301, 40) })
  await vi.waitFor(() => expect(place).not.toBeNull())
  // Puts the edge 7 pixels into a line, so that the place carries a `cut`. Without it, the jump
  // back would align the line's top with the edge.
  scroller().scrollTop += 7
  await frame()
  // The first wait was queued before the scroll event is heard, so it can end ahead of the report;
  // after the second, `place` is up to date.
  await frame()
  const before = place!
  const { top } = paragraph(301)!.getBoundingClientRect()
  show(long, { jump: { ...jumpTo(0, 0, 2), anchor: before } })
  expect(paragraph(301)!.getBoundingClientRect().top).toBeCloseTo(top, 0)

  // Larger letters break the lines elsewhere, so only the paragraph and roughly the character can
  // be the same.
  show(long, { fontSize: 24, jump: { ...jumpTo(0, 0, 3), anchor: before } })
  await frame()
  await frame()
  expect(place!.paragraphIndex).toBe(301)
  expect(Math.abs(place!.charStart - before.charStart)).toBeLessThan(40)
})

it('takes it for no move when what stands below the last words gets shorter', async () => {
  const jump = { ...jumpTo(0, 0), toEnd: true }
  show(long, { jump, end: 600 })
  await vi.waitFor(() => expect(place).not.toBeNull())
  await frame()
  await frame()
  const [before, { scrollTop }] = [place, scroller()]
  // Taking 550 pixels away makes the browser pull `scrollTop` back to the new end. The words move
  // without the reader, so the slot remembers their new place but doesn't tell it.
  host.querySelector<HTMLElement>('p:last-of-type')!.style.height = '50px'
  await vi.waitFor(() => expect(scroller().scrollTop).toBeLessThan(scrollTop))
  await frame()
  await frame()
  expect(place).toEqual(before)
  // Now the remembered `scrollTop` no longer exceeds the end, so this counts as the reader's own
  // move and is told.
  scroller().scrollTop -= 300
  await vi.waitFor(() => expect(place).not.toEqual(before))
})

it.each([
  ['end', 'next', [600, 580, 560, 520]],
  ['start', 'previous', [500, 520, 540, 580]],
])('asks once for what lies beyond its %s when a finger pulls on', async (end, answer, ys) => {
  show(long, { jump: { ...jumpTo(0, 0), toEnd: end === 'end' } })
  // `state` is null until the first report, so this waits for one at the start as well, where the
  // expected value is false.
  await vi.waitFor(() => expect(state?.isAtScrollEnd).toBe(end === 'end'))
  // The first two points are 20 pixels apart, too little to ask for anything; the whole pull
  // covers 80 and must ask only once.
  await playTouch(ys.slice(0, 2).map((y) => ({ x: 200, y })))
  expect(asked).not.toHaveBeenCalled()
  await playTouch(ys.map((y) => ({ x: 200, y })))
  expect(asked.mock.calls).toEqual([[answer]])
})

it.each([
  ['is shorter than the screen', ['字字', '字字']],
  ['has no text', []],
])('lets a finger pull at a chapter that %s', async (_, paragraphs) => {
  // A chapter without text has the range 0 to 0, which counts as its start and its end at the same
  // time.
  show(testChapter(paragraphs))
  await playTouch([300, 320, 350, 380].map((y) => ({ x: 200, y })))
  expect(asked.mock.calls).toEqual([['previous']])
})

it('opens where a chapter begins when the place it is asked for is no longer in it', async () => {
  // The chapter has 900 paragraphs, so no section holds 5000: the view begins at section 0 and
  // `goTo` returns false, which leaves the token unapplied.
  show(long, { jump: jumpTo(5000, 0) })
  await vi.waitFor(() => expect(place).toMatchObject({ paragraphIndex: 0, charStart: 0 }))
  expect(state?.appliedJumpToken).toBeNull()
})
