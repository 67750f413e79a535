import { render } from 'preact'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import '../common/route-arguments/shell-routes'
import { playTouch, type TouchPoint } from '../platform/play-touch'
import { Navigator } from './navigator'
import { NavigatorView } from './navigator-view'
import { PageController } from './page-controller'
import { type PageProps, pageModule } from './route'

class TestController extends PageController {
  backsAnswered = 0
  override handleBack() {
    return this.backsAnswered-- > 0
  }
}

/** Taller than the screen, with a button in the corner that closes it. */
const Page = (_: PageProps) => (
  <main style={{ height: '100%', overflow: 'auto' }}>
    <button
      type="button"
      style={{ display: 'block', width: '60px', height: '60px' }}
      onClick={() => navigator.back()}
    />
    <h1>A page</h1>
    <div style={{ height: '3000px' }} />
  </main>
)

const broken = () => {
  throw new TypeError('a mistake')
}

const host = document.body.appendChild(document.createElement('div'))
let navigator: Navigator
const mounted = () => navigator.mounted.value.map(({ name, phase }) => `${name} ${phase.value}`)
const settled = (...names: string[]) =>
  expect.poll(mounted, { timeout: 5000 }).toEqual(names.map((name) => `${name} settled`))
const layer = (name: string) => document.querySelector<HTMLElement>(`[data-page-layer="${name}"]`)!
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

async function open(...names: ('/explore' | '/shelf' | '/splash')[]) {
  for (const name of names) void navigator.push(name)
  await settled('/', ...names)
}

beforeEach(async () => {
  navigator = new Navigator()
  navigator.configure({
    routes: { '/': {}, '/explore': {}, '/shelf': {}, '/splash': {} },
    load: async (name) => ({
      default: pageModule({ page: name === '/splash' ? broken : Page, controller: () => new TestController() }),
    }),
    redirect: () => null,
    unknown: '/',
  })
  void navigator.push('/')
  render(<NavigatorView navigator={navigator} failed={({ reason }) => reason} />, host)
  await settled('/')
})

afterEach(() => {
  render(null, host)
  document.body.dir = ''
})

const swipe: readonly TouchPoint[] = [5, 60, 150, 250, 350].map((x) => ({ x, y: 300, after: 60 }))

it('takes the reader back through pages and sheets, to where they had scrolled', async () => {
  await open('/explore')
  const scroller = layer('/explore').querySelector('main')!
  scroller.scrollTop = 700
  void navigator.show({
    kind: 'sheet',
    name: 'sheet',
    view: (entry) => <Overlay close={() => navigator.unmount(entry)} />,
  })
  void navigator.push('/shelf')
  await expect.poll(() => navigator.top.value?.phase.value).toBe('settled')
  navigator.back()
  expect(navigator.top.value?.name).toBe('sheet')
  navigator.back()
  expect(navigator.top.value?.name).toBe('/explore')
  await expect
    .poll(() => [layer('/explore').inert, getComputedStyle(layer('/explore')).visibility])
    .toEqual([false, 'visible'])
  expect(scroller.scrollTop).toBe(700)
})

const Overlay = ({ close }: { close: () => void }) => <button type="button" onClick={close} />

it('follows a swipe, unless the page answers it', async () => {
  await open('/explore')
  const controller = navigator.top.value!.controller as TestController
  controller.backsAnswered = 1
  await playTouch(swipe)
  await settled('/', '/explore')
  await playTouch(swipe)
  await settled('/')
})

it('goes back one page at a double tap', async () => {
  await open('/explore', '/shelf')
  const time = Date.now()
  for (const later of [0, 150]) {
    const clock = vi.spyOn(Date, 'now').mockReturnValue(time + later)
    await playTouch([{ x: 30, y: 30 }])
    clock.mockRestore()
  }
  await settled('/', '/explore')
})

it.each([0, 250])('leaves nothing behind of a page closed %d ms after it was opened', async (time) => {
  void navigator.push('/explore')
  await pause(time)
  navigator.pop()
  await settled('/')
  expect(getComputedStyle(layer('/')).visibility).toBe('visible')
})

it('lets go of a page that is closed under the finger', async () => {
  await open('/explore')
  navigator.top.value!.phase.subscribe((phase) => phase === 'dragged' && setTimeout(() => navigator.pop()))
  await playTouch(swipe.flatMap((point) => [point, { ...point, x: point.x + 10 }]))
  await settled('/')
})

it('brings pages in from the left where text runs from right to left', async () => {
  document.body.dir = 'rtl'
  void navigator.push('/explore')
  await expect.poll(() => layer('/explore').firstElementChild!.getBoundingClientRect().left).toBeLessThan(0)
  await settled('/', '/explore')
})

it('keeps a mistake in one page or sheet from the others', async () => {
  await open('/splash')
  expect(layer('/splash').textContent).toBe('mistake')
  const sheet = navigator.show({ kind: 'sheet', view: broken })
  expect(await sheet).toBeUndefined()
  navigator.back()
  await settled('/')
  await open('/explore')
})

it('begins at the heading of a new page, and goes back to where the reader was', async () => {
  expect(navigator.heading.value).toBe('')
  const button = layer('/').querySelector('button')!
  button.focus()
  await open('/explore')
  await expect.poll(() => document.activeElement).toBe(layer('/explore').querySelector('h1'))
  expect(navigator.heading.value).toBe('A page')
  navigator.back()
  await settled('/')
  await expect.poll(() => document.activeElement).toBe(button)
  expect(navigator.heading.value).toBe('')
})
