import { render } from 'preact'
import { afterEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import '../theme/theme'
import { VarnelTabs } from './varnel-tabs'

const host = document.body.appendChild(document.createElement('div'))
const tab = (name: string) => host.querySelector<HTMLElement>(`[data-key="varnel-tab-${name}"]`)!
const middle = (element: Element) => {
  const { left, width } = element.getBoundingClientRect()
  return left + width / 2
}
afterEach(() => {
  render(null, host)
  host.removeAttribute('style')
  document.documentElement.dir = 'ltr'
})

it.each(['ltr', 'rtl'])(
  'keeps the stroke under its label when the letters change their width, %s',
  async (direction) => {
    document.documentElement.dir = direction
    render(<VarnelTabs look="section" items={['Notes', 'Highlights']} index={1} onChanged={() => {}} />, host)
    const stroke = host.querySelector('svg')!
    const distance = () => Math.abs(middle(stroke) - middle(tab('Highlights')))
    await expect.poll(distance).toBeLessThan(0.6)
    const before = middle(stroke)
    host.style.setProperty('--ui-text4', '22px/1.2 monospace')
    await expect.poll(() => middle(stroke)).not.toBe(before)
    await expect.poll(distance).toBeLessThan(0.6)
  },
)

it('opens with a selected tab at the far end in view', () => {
  const items = Array.from({ length: 20 }, (_, number) => `Part ${number}`)
  render(<VarnelTabs look="title" items={items} index={19} onChanged={() => {}} />, host)
  expect(tab('Part 19').getBoundingClientRect().right).toBeLessThan(innerWidth + 1)
})

it('starts the next view under its pinned tabs', () => {
  const onChanged = vi.fn()
  const tabs = <VarnelTabs look="section" items={['One', 'Two']} index={0} onChanged={onChanged} />
  render(
    <div style={{ height: '300px', overflow: 'auto' }}>
      <div style={{ height: '120px' }} />
      <div style={{ position: 'sticky', top: '0' }}>{tabs}</div>
      <div style={{ height: '2000px' }} />
    </div>,
    host,
  )
  const page = host.firstElementChild!
  page.scrollTop = 700
  tab('One').click()
  expect([page.scrollTop, onChanged.mock.calls]).toEqual([700, []])
  tab('Two').click()
  expect([page.scrollTop, onChanged.mock.calls]).toEqual([120, [[1]]])
  page.scrollTop = 60
  tab('Two').click()
  expect(page.scrollTop).toBe(60)
})

it('can be reached by keyboard while no tab is selected', async () => {
  render(<VarnelTabs look="plain" items={['One', 'Two']} index={-1} onChanged={() => {}} />, host)
  await userEvent.keyboard('{Tab}')
  expect(document.activeElement).toBe(tab('One'))
})

it('follows the arrow keys as the tabs are drawn', async () => {
  document.documentElement.dir = 'rtl'
  render(<VarnelTabs look="segmented" items={['One', 'Two', 'Three']} index={0} onChanged={() => {}} />, host)
  tab('One').focus()
  await userEvent.keyboard('{ArrowLeft}')
  expect(document.activeElement).toBe(tab('Two'))
})
