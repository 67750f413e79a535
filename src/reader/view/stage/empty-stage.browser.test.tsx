import { render } from 'preact'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { playTouch } from '../../../platform/play-touch'
import '../../../ui/theme/theme'
import { ReaderEmptyStage } from './empty-stage'

const host = document.body.appendChild(document.createElement('div'))
host.style.cssText = 'width: 300px; height: 400px'
let asked: string[]
const ask = (what: string) => () => void asked.push(what)
const turns = { onPreviousPage: ask('previous'), onNextPage: ask('next') }
const press = vi.fn()

const show = (direction: 'ltr' | 'rtl', canTurn = true) =>
  render(
    <ReaderEmptyStage onToggleChrome={ask('chrome')} turns={canTurn ? turns : null} direction={direction}>
      <button type="button" onClick={press}>
        retry
      </button>
    </ReaderEmptyStage>,
    host,
  )
beforeEach(() => {
  asked = []
})
afterEach(() => render(null, host))

const stage = () => host.firstElementChild!
function tapAll() {
  const { left } = stage().getBoundingClientRect()
  for (const x of [20, 150, 280]) {
    stage().dispatchEvent(new MouseEvent('click', { clientX: left + x, bubbles: true }))
  }
}
async function swipe(distance: number) {
  const { left, top } = stage().getBoundingClientRect()
  const points = [0, 0.1, 0.4, 1].map((part) => ({ x: left + 150 + part * distance, y: top + 200 }))
  await playTouch(points)
}

it.each([
  ['ltr', true, ['previous', 'chrome', 'next']],
  ['rtl', true, ['next', 'chrome', 'previous']],
  ['ltr', false, ['chrome', 'chrome', 'chrome']],
] as const)('is tapped as a page is (%s, pages: %s)', (direction, canTurn, expected) => {
  show(direction, canTurn)
  tapAll()
  expect(asked).toEqual(expected)
})

it('turns one page with a swipe, however long', async () => {
  show('ltr')
  await swipe(-140)
  expect(asked).toEqual(['next'])
  await swipe(40)
  expect(asked).toEqual(['next'])
  show('rtl')
  await swipe(-140)
  expect(asked).toEqual(['next', 'previous'])
})

it('follows the keys, and leaves its buttons alone', async () => {
  show('ltr')
  await userEvent.keyboard('{ArrowRight}{ArrowLeft}')
  expect(asked).toEqual(['next', 'previous'])
  host.querySelector('button')!.click()
  expect([press.mock.calls.length, asked.length]).toEqual([1, 2])
})
