/*
 * Keeps the main thread busy past the hold time and checks that `useLongPress` lets the tap
 * through, while a press on an idle page still becomes a hold.
 */
import { render } from 'preact'
import { expect, it, vi } from 'vitest'
import { useLongPress } from './use-long-press'

it('takes no tap for a hold because the page was busy', async () => {
  const [held, tapped] = [vi.fn(), vi.fn()]
  const Target = () => <button type="button" onClick={tapped} {...useLongPress(held)} />
  render(<Target />, document.body)
  const button = document.querySelector('button')!
  const tell = (type: string) => button.dispatchEvent(new PointerEvent(type, { isPrimary: true, bubbles: true }))
  tell('pointerdown')
  // 700 ms exceeds the hold's 500 plus 50 of lateness, so the overdue timer waits another 100
  // instead of acting.
  const end = performance.now() + 700
  while (performance.now() < end);
  // What the finger did meanwhile is told once there is time.
  await new Promise((resolve) => setTimeout(resolve, 10))
  // Arrives within those 100 ms and clears the timer.
  tell('pointerup')
  button.dispatchEvent(new MouseEvent('click', { detail: 1, bubbles: true }))
  expect([held.mock.calls.length, tapped.mock.calls.length]).toEqual([0, 1])

  tell('pointerdown')
  await vi.waitFor(() => expect(held).toHaveBeenCalled())
})
