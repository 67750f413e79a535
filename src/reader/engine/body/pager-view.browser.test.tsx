import { render } from 'preact'
import { afterEach, expect, it, vi } from 'vitest'
import { playTouch } from '../../../platform/play-touch'
import type { TextDirection } from '../../look/text-style'
import { PagerView } from './pager-view'
import { ReaderPager } from './reader-pager'

const host = document.body.appendChild(document.createElement('div'))
host.style.cssText = 'position: fixed; inset: 0'
const asked = vi.fn()
let pager = new ReaderPager()

function show({ index = 0, pageCount = 9, direction = 'ltr' as TextDirection, shift = 0 } = {}) {
  pager.jumpTo(index)
  draw({ pageCount, direction, shift })
}

const draw = ({ pageCount = 9, direction = 'ltr' as TextDirection, shift = 0 }) =>
  render(
    <PagerView
      pager={pager}
      pageCount={pageCount}
      isVertical={false}
      direction={direction}
      pageAt={() => null}
      wholeOf={String}
      drawSlot={(_, index) => <p>page {index - shift}</p>}
      onPageChanged={(page) => asked('page', page)}
      onPreviousPage={() => asked('previous')}
      onNextPage={() => asked('next')}
    />,
    host,
  )

afterEach(() => {
  render(null, host)
  asked.mockReset()
  pager = new ReaderPager()
})

/** In parts of the page's width. */
const swipe = (from: number, to: number, milliseconds: number, rest = 0) =>
  playTouch(
    [0, 0.1, 0.4, 0.7, 1].map((part) => ({
      x: innerWidth * (from + (to - from) * part),
      y: 400,
      after: milliseconds / 4,
    })),
    rest,
  )
const atRest = () => vi.waitFor(() => expect(pager.isMoving.value).toBe(false))
const inView = () => {
  const pages = [...host.querySelectorAll('p')]
  return pages.filter((page) => Math.abs(page.getBoundingClientRect().left) < 1).map((page) => page.textContent)
}

it.each<[string, () => Promise<void>, number]>([
  ['a flick', () => swipe(0.7, 0.5, 60), 5],
  ['a flick back', () => swipe(0.3, 0.5, 60), 3],
  ['a short pull that ends at rest', () => swipe(0.7, 0.5, 60, 400), 4],
  ['a long pull that ends at rest', () => swipe(0.9, 0.3, 60, 400), 5],
  ['a finger that goes down', () => playTouch([300, 340, 400, 460].map((y) => ({ x: 200, y }))), 4],
])('after %s shows the page that the reader meant', async (_, act, page) => {
  show({ index: 4 })
  await act()
  await atRest()
  expect(inView()).toEqual([`page ${page}`])
  expect(asked.mock.calls).toEqual(page === 4 ? [] : [['page', page]])
})

it('knows what is seen while scripts keep the page busy, so that the next turn goes on from there', async () => {
  show({ index: 4 })
  void pager.turnTo(5)
  await vi.waitFor(() => expect(pager.seenIndex).toBeGreaterThan(4.01))
  const end = performance.now() + 400
  while (performance.now() < end);
  expect(pager.seenIndex).toBe(5)
})

it('turns the other way where text runs from right to left', async () => {
  show({ index: 4, direction: 'rtl' })
  await swipe(0.3, 0.5, 60)
  await atRest()
  expect(inView()).toEqual(['page 5'])
})

it('asks once a drag for what lies beyond the first and the last page', async () => {
  show({ pageCount: 1 })
  await swipe(0.2, 0.3, 60)
  expect(asked).not.toHaveBeenCalled()
  await swipe(0.2, 0.9, 60)
  await swipe(0.9, 0.2, 60)
  expect(asked.mock.calls).toEqual([['previous'], ['next']])
  expect(inView()).toEqual(['page 0'])
})

it('lets a finger catch a turning page and take it back', async () => {
  show({ index: 4 })
  const turned = pager.turnTo(5)
  await swipe(0.2, 0.9, 60)
  await turned
  await atRest()
  expect(inView()).toEqual(['page 4'])
})

it('follows a finger to its end also when the page beneath it is drawn anew', async () => {
  show({ index: 4 })
  const redraw = () => {
    for (const page of host.querySelectorAll('p')) page.replaceWith(page.cloneNode(true))
  }
  const y = host.querySelector('p')!.getBoundingClientRect().top + 9
  await playTouch([
    { x: innerWidth - 40, y },
    { x: innerWidth / 2, y, meanwhile: redraw },
    { x: 40, y },
  ])
  await atRest()
  expect(inView()).toEqual(['page 5'])
})

it('mounts nothing while pages turn, and brings a distant page as if it were the next', async () => {
  show({ index: 4 })
  await vi.waitFor(() => expect(host.querySelectorAll('p')).toHaveLength(5))
  const mounted = vi.fn()
  const observer = new MutationObserver((changes) => {
    if (changes.some(({ addedNodes }) => addedNodes.length > 0)) mounted()
  })
  observer.observe(host, { childList: true, subtree: true })
  await pager.turnTo(5)
  observer.disconnect()
  expect(mounted).not.toHaveBeenCalled()

  const turned = pager.turnTo(8)
  await vi.waitFor(() => expect(host.textContent).toContain('page 8'))
  expect(host.textContent).toContain('page 5')
  await turned
  expect(inView()).toEqual(['page 8'])
})

it('shows no page asleep, however far quick turns lead while letters arrive', async () => {
  show({ index: 4 })
  await vi.waitFor(() => expect(host.querySelectorAll('p')).toHaveLength(5))
  document.fonts.dispatchEvent(new Event('loading'))
  for (const next of [5, 6]) {
    void pager.turnTo(next)
    await vi.waitFor(() => expect(pager.seenIndex).toBeGreaterThan(next - 0.7), { interval: 5 })
  }
  const left = (page: Element) => page.getBoundingClientRect().left
  const seen = () => [...host.querySelectorAll('p')].filter((page) => Math.abs(left(page)) < innerWidth - 1)
  // The pager goes by the clock: a busy machine has yet to draw what it says.
  await vi.waitFor(() => expect(seen().map((page) => page.textContent)).toContain('page 6'), { interval: 5 })
  expect(seen().filter((page) => !page.checkVisibility())).toEqual([])
})

it('wakes the page that a turn leads to before anything moves: it would come in blank', async () => {
  show({ index: 4 })
  await vi.waitFor(() => expect(host.querySelectorAll('p')).toHaveLength(5))
  document.fonts.dispatchEvent(new Event('loading'))
  void pager.turnTo(5)
  await new Promise(requestAnimationFrame)
  const next = [...host.querySelectorAll('p')].find(({ textContent }) => textContent === 'page 5')
  expect(next?.checkVisibility()).toBe(true)
})

it('leaves the page in view untouched when others arrive before it', () => {
  show({ index: 1 })
  const [page] = [...host.querySelectorAll('p')].filter((it) => it.textContent === 'page 1')
  pager.renumber(3)
  draw({ pageCount: 12, shift: 3 })
  expect(inView()).toEqual(['page 1'])
  expect(page!.isConnected).toBe(true)
})
