import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { VarnelToast } from './varnel-toast'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const shown = () => (VarnelToast.isVisible.value ? VarnelToast.current.value?.text : null)

it('shows the newest text only, for two seconds from its own start', () => {
  VarnelToast.show('')
  expect(shown()).toBeNull()

  VarnelToast.show('Copied')
  vi.advanceTimersByTime(1000)
  VarnelToast.show('Saved')
  vi.advanceTimersByTime(1900)
  expect(shown()).toBe('Saved')
  vi.advanceTimersByTime(200)
  expect(shown()).toBeNull()

  VarnelToast.show('Sent')
  vi.advanceTimersByTime(300)
  expect(shown()).toBe('Sent')
  vi.advanceTimersByTime(3000)
  expect(VarnelToast.current.value).toBeNull()
})
