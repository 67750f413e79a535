/*
 * Checks two things of `VarnelButton` in a browser: that loading stops taps without losing the
 * focus, and that the mark of a press follows the pointer events directly, without a new render.
 */
import { render } from 'preact'
import { afterEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import '../theme/theme'
import { VarnelButton } from './varnel-button'

const host = document.body.appendChild(document.createElement('div'))
const button = () => host.querySelector('button')!
afterEach(() => render(null, host))

it('takes no taps while it is at work, and keeps the focus', async () => {
  const onPressed = vi.fn()
  render(<VarnelButton label="Save" onPressed={onPressed} />, host)
  await userEvent.click(button())
  // Loading swaps `onPressed` for an empty function and sets only `aria-disabled`, so the element
  // stays enabled and focused.
  render(<VarnelButton label="Save" onPressed={onPressed} loading />, host)
  button().click()
  await userEvent.keyboard('{Enter}')
  // The one call comes from before loading.
  expect(onPressed).toHaveBeenCalledTimes(1)
  expect(document.activeElement).toBe(button())
  expect(button().ariaDisabled).toBe('true')
})

it('shows the press at once, and takes it back when the touch becomes a scroll', () => {
  // Starts at a child, from which `press` climbs to the button with `closest`.
  const touch = (type: string) =>
    button().firstElementChild!.dispatchEvent(new PointerEvent(type, { bubbles: true, isPrimary: true, button: 0 }))
  const isPressed = () => button().hasAttribute('data-pressed')
  render(<VarnelButton label="Save" onPressed={() => {}} />, host)
  touch('pointerdown')
  expect(isPressed()).toBe(true)
  touch('pointercancel')
  expect(isPressed()).toBe(false)
})
