import { render } from 'preact'
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { find } from '../../../core/registry'
import { i18nService } from '../../../text/i18n-service'
import '../../../ui/theme/theme'
import { ReaderProgressBar, type ReaderProgressBarProps } from './progress-bar'

const host = document.body.appendChild(document.createElement('div'))
host.style.cssText = 'width: 390px; padding-top: 120px'
beforeAll(() => find(i18nService).ensureInitialized('en'))

const onJump = vi.fn<(ratio: number) => void>()
/** Ten chapters, of which six can be reached; the first is a preface. */
const props: ReaderProgressBarProps = {
  chapterCount: 10,
  chapterAt: (index) => ({ displayNumber: index, title: index ? `Ferry ${index}` : 'Preface', direction: 'ltr' }),
  currentChapterIndex: 1,
  progressRatio: 0.15,
  maxDraggableChapterIndex: 5,
  boundaryKind: 'trial',
  onJump,
}
const show = (changes: Partial<ReaderProgressBarProps> = {}) =>
  render(<ReaderProgressBar {...props} {...changes} />, host)
beforeEach(() => onJump.mockReset())
afterEach(() => render(null, host))

const slider = () => host.querySelector<HTMLInputElement>('[data-key=reader-progress-slider]')!
const preview = () => host.querySelector('[data-key=reader-progress-preview]')?.textContent ?? null

function finger(type: string, ratio: number, isMirrored = false) {
  const { left, right, width } = slider().getBoundingClientRect()
  const along = 9 + ratio * (width - 18)
  const clientX = isMirrored ? right - along : left + along
  slider().parentElement!.dispatchEvent(
    new PointerEvent(type, { clientX, clientY: 0, pointerId: 1, bubbles: true, isPrimary: true }),
  )
}
// A made-up finger can't be captured.
beforeAll(() => {
  vi.spyOn(Element.prototype, 'setPointerCapture').mockImplementation(() => {})
})

it.each(['ltr', 'rtl'] as const)('follows a finger and jumps once, when it is lifted (%s)', async (direction) => {
  const isMirrored = direction === 'rtl'
  show({ direction })
  finger('pointerdown', 0.2, isMirrored)
  finger('pointermove', 0.35, isMirrored)
  await expect.poll(preview).toBe('3. Ferry 3 · 35%')
  expect(onJump).not.toHaveBeenCalled()
  finger('pointerup', 0.35, isMirrored)
  expect(onJump).toHaveBeenCalledOnce()
  expect(onJump.mock.lastCall![0]).toBeCloseTo(0.35)
  await expect.poll(preview).toBe(null)
})

it('stops where the reader may not go yet, and says why', async () => {
  show()
  finger('pointerdown', 0.9)
  await expect.poll(preview).toBe('5. Ferry 5 · 60%Free up to chapter 5')
  finger('pointerup', 0.9)
  expect(onJump).toHaveBeenCalledWith(0.6)
})

it('forgets a drag that the device takes away', async () => {
  show()
  finger('pointerdown', 0.05)
  await expect.poll(preview).toBe('Preface · 5%')
  finger('pointercancel', 0.05)
  await expect.poll(preview).toBe(null)
  expect(onJump).not.toHaveBeenCalled()
})

it('takes the reader along once the keys rest', async () => {
  show({ progressRatio: 0.5 })
  slider().focus()
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}')
  expect(slider().ariaValueText).toBe('Chapter 5 · 53%')
  await expect.poll(() => onJump.mock.calls).toEqual([[0.53]])
})

it('can only be stepped through while no chapter can be reached', async () => {
  const onNextChapter = vi.fn()
  show({ maxDraggableChapterIndex: -1, onNextChapter })
  finger('pointerdown', 0.5)
  finger('pointerup', 0.5)
  expect(onJump).not.toHaveBeenCalled()
  expect(slider().disabled).toBe(true)
  host.querySelector<HTMLElement>('[data-key=reader-progress-next]')!.click()
  expect(onNextChapter).toHaveBeenCalledOnce()
})
