import { expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { listenToBackPresses } from './back-press'

it('takes the reader back through what taps have opened, without entries that a browser would pass over', async () => {
  let opened = 0
  document.body.innerHTML = '<button type="button">Open</button>'
  const button = document.querySelector('button')!
  button.addEventListener('click', () => opened++)
  listenToBackPresses(() => opened-- > 0)
  for (let tap = 0; tap < 3; tap++) await userEvent.click(button)
  const addEntry = vi.spyOn(history, 'pushState')
  for (const left of [2, 1, 0]) {
    history.back()
    await expect.poll(() => opened).toBe(left)
  }
  history.forward()
  await new Promise((resolve) => addEventListener('popstate', resolve, { once: true }))
  expect([opened, addEntry.mock.calls.length]).toEqual([0, 0])
})

it('goes back with Escape, but not with one that gives up what an input method was putting together', () => {
  const goBack = vi.fn(() => true)
  listenToBackPresses(goBack)
  for (const told of [{ isComposing: true }, { keyCode: 229 }, {}]) {
    dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', ...told }))
  }
  expect(goBack).toHaveBeenCalledOnce()
})
