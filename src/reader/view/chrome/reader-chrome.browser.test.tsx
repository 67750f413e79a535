import { render } from 'preact'
import { useState } from 'preact/hooks'
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { find } from '../../../core/registry'
import { i18nService } from '../../../text/i18n-service'
import '../../../ui/theme/theme'
import { ReaderMiniActions } from '../marks/mini-actions'
import { ReaderChrome } from './reader-chrome'

const host = document.body.appendChild(document.createElement('div'))
host.style.cssText = 'position: relative; width: 390px; height: 600px'
const onPanelSelected = vi.fn()

function Page() {
  const [visible, setVisible] = useState(false)
  return (
    <>
      {/* biome-ignore lint/a11y: stands for the pages of a book. */}
      <div data-key="text" style={{ position: 'absolute', inset: 0 }} onClick={() => setVisible(!visible)} />
      <ReaderChrome
        visible={visible}
        onToggle={() => setVisible(!visible)}
        title="Fog"
        subtitle=""
        activePanel="settings"
        miniActions={<ReaderMiniActions onComments={() => {}} />}
        onBack={() => {}}
        panels={['directory', 'settings']}
        onPanelSelected={onPanelSelected}
      />
    </>
  )
}
beforeAll(() => find(i18nService).ensureInitialized('en'))
beforeEach(() => render(<Page />, host))
afterEach(() => render(null, host))

const isVisible = () => host.querySelector('[data-visible]')?.getAttribute('data-visible') === 'true'
const panels = () => [...host.querySelectorAll<HTMLElement>('footer button')]

const touchedAt = (x: number, y: number) => document.elementFromPoint(x, y)?.getAttribute('data-key')

it('lets taps through to the text while it is hidden', () => {
  const { left, bottom } = host.getBoundingClientRect()
  expect(touchedAt(left + 100, bottom - 20)).toBe('text')
})

it('leaves the text beside its small bar to fingers: a scroll stood still under them there', async () => {
  await userEvent.keyboard('{Enter}')
  await expect.poll(isVisible).toBe(true)
  const { left, top } = host.querySelector('[data-key=reader-mini-comments]')!.getBoundingClientRect()
  expect(touchedAt(left - 20, top + 5)).toBe('text')
})

it('comes with Enter or with the focus, and gives the keys back when it goes', async () => {
  await userEvent.keyboard('{Enter}')
  await expect.poll(isVisible).toBe(true)
  await userEvent.keyboard('{Enter}')
  await expect.poll(isVisible).toBe(false)
  const [contents] = panels()
  contents!.focus()
  await expect.poll(isVisible).toBe(true)
  host.querySelector<HTMLElement>('[data-key=text]')!.click()
  await expect.poll(() => document.activeElement).toBe(document.body)
})

it('stays away when a sheet that was opened by finger gives the focus back', async () => {
  panels()[0]!.focus({ focusVisible: false })
  await expect.poll(() => document.activeElement).toBe(document.body)
  expect(isVisible()).toBe(false)
})

it('has a button for each panel below, the open one pressed', () => {
  expect(panels().map((button) => [button.textContent, button.ariaPressed])).toEqual([
    ['Contents', 'false'],
    ['Settings', 'true'],
  ])
})
