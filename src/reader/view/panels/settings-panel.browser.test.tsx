import { render } from 'preact'
import { useState } from 'preact/hooks'
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { find } from '../../../core/registry'
import { i18nService } from '../../../text/i18n-service'
import '../../../ui/theme/theme'
import { ReaderReadingOptions } from '../../look/reading-options'
import type { ReaderSettingsSection } from '../../session/reader-panels'
import { ReaderSettingsPanel } from './settings-panel'

const host = document.body.appendChild(document.createElement('div'))
host.style.cssText = 'width: 350px'
let options = ReaderReadingOptions.defaults

function Panel({ first }: { readonly first: ReaderSettingsSection }) {
  const [now, setNow] = useState(ReaderReadingOptions.defaults)
  const [section, setSection] = useState(first)
  options = now
  return <ReaderSettingsPanel options={now} onChanged={setNow} section={section} onSection={setSection} fonts={null} />
}
beforeAll(async () => {
  await find(i18nService).ensureInitialized('en')
  // A made-up finger can't be captured.
  vi.spyOn(Element.prototype, 'setPointerCapture').mockImplementation(() => {})
})
beforeEach(() => render(<Panel first="root" />, host))
afterEach(() => render(null, host))

const part = <T extends HTMLElement = HTMLElement>(key: string) => host.querySelector<T>(`[data-key="${key}"]`)!

function finger(key: string, type: string, x: (width: number) => number) {
  const area = part(key).parentElement!
  const { left, width } = area.getBoundingClientRect()
  area.dispatchEvent(new PointerEvent(type, { clientX: left + x(width), pointerId: 1, bubbles: true }))
}
const size = 'reader-settings-font-size'
/** Where the middle of the thumb can go. */
const along = (share: number) => (width: number) => 46 + share * (width - 92)

it('changes the size of letters under the finger, by whole steps', async () => {
  finger(size, 'pointerdown', along(0.2))
  finger(size, 'pointermove', along(0.4))
  finger(size, 'pointerup', along(0.4))
  await expect.poll(() => options.fontSize).toBe(19)
})

it('goes one step on with a tap on an end, and no further than the last', async () => {
  for (let tap = 0; tap < 4; tap++) {
    finger(size, 'pointerdown', () => 10)
    finger(size, 'pointerup', () => 10)
    await new Promise((resolve) => requestAnimationFrame(resolve))
  }
  expect(options.fontSize).toBe(14)
})

it('takes back what a finger did on its way to scroll', async () => {
  finger(size, 'pointerdown', along(1))
  await expect.poll(() => options.fontSize).toBe(26)
  finger(size, 'pointercancel', along(1))
  await expect.poll(() => options.fontSize).toBe(16)
})

it('has a page for the layout, whose sliders work with keys as well', async () => {
  part('reader-settings-font-family').click()
  await expect.poll(() => part('reader-settings-margin')).not.toBe(null)
  part('reader-settings-margin').focus()
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}')
  part('reader-settings-line-spacing').focus()
  await userEvent.keyboard('{Home}')
  expect(options).toMatchObject({ margin: 'large', lineSpacing: 'tight' })
})

it('pins page numbers only where there are pages', async () => {
  part('reader-settings-page-turn').click()
  await expect.poll(() => host.querySelector('[role=switch]')).not.toBe(null)
  part('reader-settings-page-turn-scroll').click()
  await expect.poll(() => host.querySelector('[role=switch]')).toBe(null)
  expect(options).toMatchObject({ pageTurn: 'scroll', pinChapterPage: true })
})
