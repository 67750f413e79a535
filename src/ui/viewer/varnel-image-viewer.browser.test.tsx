import { render } from 'preact'
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { NavigatorView } from '../../navigation/navigator-view'
import { i18nService } from '../../text/i18n-service'
import '../theme/theme'
import { VarnelImageViewer } from './varnel-image-viewer'

const host = document.body.appendChild(document.createElement('div'))
const pages = () => host.querySelector<HTMLElement>('[role="dialog"] > div')
const place = () => pages()?.style.transform
const zoom = (index: number) => (pages()!.children[index]!.firstElementChild as HTMLElement).style.transform

beforeAll(async () => {
  await find(i18nService).useLocale('en')
  // Only fingers that the browser itself reports can be captured.
  vi.spyOn(Element.prototype, 'setPointerCapture').mockImplementation(() => {})
  render(<NavigatorView navigator={navigator} failed={() => null} />, host)
})
afterAll(() => render(null, host))

let closed = vi.fn()
beforeEach(async () => {
  closed = vi.fn()
  void VarnelImageViewer.show(['a', 'b', 'c'], 7, (name) => <b>{name}</b>).then(closed)
  await expect.poll(() => navigator.top.peek()?.phase.peek()).toBe('settled')
  expect(place()).toBe('translateX(calc(-200% + 0px))')
  return async () => {
    navigator.pop()
    await expect.poll(pages).toBeNull()
  }
})

function touch(...points: [x: number, y: number][]) {
  const send = (type: string, [clientX, clientY]: [number, number]) =>
    pages()!.dispatchEvent(new PointerEvent(type, { bubbles: true, clientX, clientY, pointerId: 1 }))
  send('pointerdown', points[0]!)
  for (const point of points.slice(1)) send('pointermove', point)
  send('pointerup', points.at(-1)!)
}

it('turns pages by a swipe, and pans instead once a double tap has magnified the picture', () => {
  touch([50, 400], [100, 400], [350, 400])
  expect(place()).toBe('translateX(calc(-100% + 0px))')
  touch([100, 400])
  touch([100, 400])
  expect(zoom(1)).toContain('scale(2.5)')
  touch([50, 400], [100, 400], [350, 400])
  expect(place()).toBe('translateX(calc(-100% + 0px))')
  expect(closed).not.toHaveBeenCalled()
})

it('springs back from its last page', () => {
  touch([350, 400], [300, 400], [50, 400])
  expect(place()).toBe('translateX(calc(-200% + 0px))')
})

it.each([
  ['a single tap', () => touch([100, 400])],
  ['the button that is read out', () => host.querySelector<HTMLElement>('[role="dialog"] button')!.click()],
])('closes by %s', async (_way, close) => {
  close()
  await expect.poll(() => closed.mock.calls.length).toBe(1)
})
