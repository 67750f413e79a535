import { render } from 'preact'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { navigator } from '../../navigation/navigator'
import { NavigatorView } from '../../navigation/navigator-view'
import '../theme/theme'
import { VarnelSelect } from './varnel-select'

const onChanged = vi.fn()
const host = document.body.appendChild(document.createElement('div'))
const options = () => [...document.querySelectorAll<HTMLElement>('[role=option]')]

function show(top: string, value: string | null = 'Newest') {
  render(
    <>
      <NavigatorView navigator={navigator} failed={() => null} />
      <div style={{ position: 'fixed', top, left: '20px' }}>
        <VarnelSelect
          look="text"
          items={['Newest', 'Oldest', 'Most liked']}
          value={value}
          itemLabel={(it) => it}
          onChanged={onChanged}
        />
      </div>
    </>,
    host,
  )
  return host.querySelector<HTMLElement>('[aria-haspopup]')!
}

beforeEach(() => onChanged.mockReset())
afterEach(async () => {
  for (const entry of navigator.entries.peek()) navigator.remove(entry)
  await expect.poll(() => navigator.mounted.value).toEqual([])
  render(null, host)
})

it('offers what is not chosen yet, and tells what was picked', async () => {
  show('100px').click()
  await expect.poll(() => options().map((it) => it.textContent)).toEqual(['Oldest', 'Most liked'])
  expect(document.activeElement).toBe(options()[0])
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.poll(() => onChanged.mock.calls).toEqual([['Most liked']])
})

it('offers everything while nothing is chosen, and closes without a choice', async () => {
  const control = show('100px', null)
  control.focus()
  control.click()
  await expect.poll(options).toHaveLength(3)
  await userEvent.click(document.body, { position: { x: 300, y: 700 } })
  await expect.poll(() => options()).toEqual([])
  expect(onChanged).not.toHaveBeenCalled()
  await expect.poll(() => document.activeElement === control).toBe(true)
})

it('drops up where there is no room below', async () => {
  const control = show(`${innerHeight - 60}px`)
  const { top } = control.getBoundingClientRect()
  control.focus()
  control.click()
  await expect.poll(() => options()[0]?.getBoundingClientRect().top).toBeLessThan(top)
  await expect.poll(() => options().at(-1)!.getBoundingClientRect().bottom).toBeLessThan(innerHeight)
})
