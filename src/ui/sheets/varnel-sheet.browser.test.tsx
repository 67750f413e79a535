/*
 * Opens sheets through `VarnelSheet` in a browser and checks how they close, scroll, move, size
 * themselves and treat the focus. Each test starts with a dialog holding one button, over which
 * the sheet comes to lie, and ends with the navigator emptied, because that navigator is shared by
 * all tests. Motion is reduced except in the test of the slide, so most positions can be read
 * without waiting for an animation to run its course.
 */
import { signal } from '@preact/signals'
import { render } from 'preact'
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { navigator } from '../../navigation/navigator'
import { NavigatorView } from '../../navigation/navigator-view'
import { reducedMotion } from '../../platform/motion-preference'
import { playTouch } from '../../platform/play-touch'
import { reduceMotion } from '../../platform/test-browser'
import '../theme/theme'
import { type SheetContentProps, type SheetOptions, VarnelSheet } from './varnel-sheet'

const host = document.body.appendChild(document.createElement('div'))
const height = 600
const restingTop = innerHeight - height

const panel = () => document.querySelector<HTMLElement>('[role=dialog]')
/**
 * With no panel left this gives the window's height, the same number as for a panel that has slid
 * out completely.
 */
const panelTop = () => Math.round(panel()?.getBoundingClientRect().top ?? innerHeight)
const sheets = () => navigator.entries.value.filter((entry) => entry.kind === 'sheet').length
/**
 * Hits the barrier only while 50 pixels from the top is above the panel, so the window has to be
 * higher than 650.
 */
const tapBarrier = () => playTouch([{ x: 100, y: 50 }])

const Lines = ({ close }: SheetContentProps<string>) => (
  <div data-key="lines" style={{ flex: 1, minHeight: 0, overflowY: 'auto' }}>
    <button type="button" data-key="done" onClick={() => close('done')} />
    <div style={{ height: '2000px' }} />
  </div>
)

async function open(options: SheetOptions = {}) {
  const result = VarnelSheet.show<string>(Lines, { height, ...options })
  await expect.poll(() => navigator.top.value?.phase.value).toBe('settled')
  // Wrapped in an object because an async function would otherwise wait for the promise itself,
  // which stays open until the sheet closes.
  return { result }
}

/** Pulls the panel down, evenly; the first pixels only tell that it is a pull. */
const pull = (pixels: number, milliseconds: number, rest = 0) => {
  const y = restingTop + 100
  // Four equal steps: `pull(80, 80)` moves 20 pixels every 20 ms, which is 1000 pixels a second.
  const steps = [0.25, 0.5, 0.75, 1].map((part) => ({ x: 100, y: y + 10 + pixels * part, after: milliseconds / 4 }))
  return playTouch([{ x: 100, y }, { x: 100, y: y + 10 }, ...steps], rest)
}

// Reduced motion turns the sheet's animation times into 0.
beforeAll(() => reduceMotion('reduce'))
afterAll(() => reduceMotion(''))

beforeEach(async () => {
  // This button is what the tests below find as the first `button` of the document.
  navigator.show({ kind: 'dialog', view: () => <button type="button">below</button> })
  render(<NavigatorView navigator={navigator} failed={() => null} />, host)
})

afterEach(() => {
  for (const entry of navigator.entries.peek()) navigator.remove(entry)
  // Leaving the entries and being unmounted are separate steps; a sheet normally unmounts only
  // after its slide out, which is not waited for here.
  navigator.mounted.peek().forEach((entry) => {
    navigator.unmount(entry)
  })
  render(null, host)
})

// A sheet goes above 700 pixels a second or beyond 0.3 of its height, here 180 pixels. So 150
// stays and 185 goes at a slow pace, while 80 pixels suffice at 1000 a second, unless the finger
// rests before it lifts.
it.each<[string, () => Promise<void>, boolean]>([
  ['a slow pull over less than a third', () => pull(150, 2000, 200), true],
  ['a slow pull over more than a third', () => pull(185, 2000, 200), false],
  ['a short flick', () => pull(80, 80), false],
  ['a flick that came to rest', () => pull(80, 80, 200), true],
  ['a pull upwards', () => pull(-80, 80), true],
  ['a tap on the barrier', tapBarrier, false],
  ['a press of back', async () => void navigator.back(), false],
])('knows whether to go after %s', async (_, act, stays) => {
  const { result } = await open()
  await act()
  expect(sheets()).toBe(stays ? 1 : 0)
  // The entry is gone at once, but the panel may still be on its way out, so its place is polled.
  await expect.poll(panelTop).toBe(stays ? restingTop : innerHeight)
  if (!stays) expect(await result).toBeUndefined()
})

/**
 * The pull is far beyond both limits, 400 pixels at 4000 a second, so only a refusal can keep the
 * sheet.
 */
const everyWayOut = async () => {
  await pull(400, 100)
  await tapBarrier()
  navigator.back()
}

it('stays while it is locked', async () => {
  const locked = signal(true)
  await open({ locked })
  await everyWayOut()
  expect([sheets(), panelTop()]).toEqual([1, restingTop])
  // The lock is read anew at each attempt, so opening it takes effect without a new render.
  locked.value = false
  navigator.back()
  expect(sheets()).toBe(0)
})

it('leaves closing to its content when it is asked to', async () => {
  const { result } = await open({ dismissible: false })
  await everyWayOut()
  expect([sheets(), panelTop()]).toEqual([1, restingTop])
  // The content's `close` goes straight to the navigator and does not ask whether the reader may
  // dismiss.
  document.querySelector<HTMLElement>('[data-key=done]')!.click()
  expect(await result).toBe('done')
})

it('survives the double tap that opened it', async () => {
  const below = document.querySelector('button')!
  below.addEventListener('click', () => void VarnelSheet.show(Lines, { height }))
  await userEvent.dblClick(below)
  // 0 would mean that the second click closed the sheet, 2 that it opened another.
  expect(sheets()).toBe(1)
})

it('scrolls its content back to the start before it gives way to a pull', async () => {
  await open()
  const lines = document.querySelector('[data-key=lines]')!
  // A pull belongs to the content as long as anything between the finger and the panel is scrolled
  // down.
  lines.scrollTop = 1000
  await pull(300, 100)
  expect([sheets(), panelTop()]).toEqual([1, restingTop])
  lines.scrollTop = 0
  await pull(300, 100)
  expect(sheets()).toBe(0)
})

it('stands on the keyboard, in what room that leaves, with the field that is written in', async () => {
  void VarnelSheet.show(() => <input style={{ flex: 'none', marginTop: '500px' }} />, { height })
  await expect.poll(() => navigator.top.value?.phase.value).toBe('settled')
  const field = panel()!.querySelector('input')!
  field.focus()
  // Pretends that a keyboard takes 300 pixels. The sheet of 600 then fills what is left, provided
  // the window is no higher than 900.
  const seen = vi.spyOn(visualViewport!, 'height', 'get').mockReturnValue(innerHeight - 300)
  visualViewport!.dispatchEvent(new Event('resize'))
  await expect.poll(panelTop).toBe(0)
  expect(panel()!.offsetHeight).toBe(innerHeight - 300)
  await expect.poll(() => field.getBoundingClientRect().bottom).toBeLessThanOrEqual(innerHeight - 300)
  seen.mockRestore()
  visualViewport!.dispatchEvent(new Event('resize'))
})

it('slides in from below, also when a field in it takes the focus at once', async () => {
  await reduceMotion('')
  await expect.poll(() => reducedMotion.value).toBe(false)
  // The spy still runs the real animations. Calls and results share an index, and the panel's has
  // to be looked up because the barrier is animated too.
  const { contexts, results } = vi.spyOn(Element.prototype, 'animate').mock
  void VarnelSheet.show(() => <input ref={(field) => field?.focus()} />, { height })
  await expect.poll(() => contexts.includes(panel()!)).toBe(true)
  // It may be over by now.
  const slide: Animation = results[contexts.indexOf(panel()!)]!.value
  // Paused and set back to its first frame, the panel must lie just below the window; had the
  // focus scrolled it into view, it would be higher.
  slide.pause()
  slide.currentTime = 0
  expect(panelTop()).toBe(innerHeight)
  slide.finish()
  await reduceMotion('reduce')
})

it('is as high as its text, unless it is given a height', async () => {
  const texts = { title: 'Go?', confirmLabel: 'Yes', cancelLabel: 'No' }
  void VarnelSheet.confirm(texts)
  await expect.poll(() => panel()?.offsetHeight).toBeLessThan(220)
  navigator.back()
  void VarnelSheet.confirm({ ...texts, message: 'Think twice. '.repeat(400) })
  // Polled because `panel()` may at first still find the sheet that is leaving.
  await expect.poll(() => panel()?.offsetHeight).toBe(578)
})

it('takes the keyboard focus and gives it back', async () => {
  const below = document.querySelector('button')!
  below.focus()
  await open()
  // Nothing in the content asks for the focus, so the panel itself takes it.
  expect(document.activeElement).toBe(panel())
  navigator.back()
  await expect.poll(() => document.activeElement).toBe(below)
})

it('answers with the first of two quick picks', async () => {
  const options = ['a', 'b'].map((value) => ({ label: value, value }))
  const picked = VarnelSheet.options({ title: 'Pick', options, selected: null })
  const rows = () => panel()!.querySelectorAll<HTMLElement>('li button')
  await expect.poll(() => rows().length).toBe(2)
  rows()[1]!.click()
  // Both clicks come before a new render, so the second is refused by a ref, not by state. The
  // mark must then be seen within the 150 ms before the sheet closes.
  rows()[0]!.click()
  await expect.poll(() => [...rows()].map((row) => row.ariaPressed)).toEqual(['false', 'true'])
  expect(await picked).toBe('b')
})

it('shows all of a short list, also with large letters and a long description', async () => {
  document.documentElement.style.fontSize = '28px'
  const options = ['a', 'b', 'c'].map((value) => ({ label: value, value, description: value }))
  const description = 'Why one would choose, in more words than one line takes. '.repeat(2)
  void VarnelSheet.options({ title: 'Pick', description, options, selected: 'c' })
  await expect.poll(() => panel()?.querySelector('ul')).toBeTruthy()
  const list = panel()!.querySelector('ul')!.parentElement!
  // Equal heights mean that nothing is left to scroll.
  expect(list.scrollHeight).toBe(list.clientHeight)
  document.documentElement.style.fontSize = ''
})
