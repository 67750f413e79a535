import { render } from 'preact'
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { find } from '../../../core/registry'
import { i18nService } from '../../../text/i18n-service'
import '../../../ui/theme/theme'
import { ReaderDirectoryList } from './directory-list'
import type { ReaderDirectoryEntry } from './directory-rows'

const host = document.body.appendChild(document.createElement('div'))
host.style.cssText = 'display: flex; width: 390px; height: 700px'
beforeAll(() => find(i18nService).ensureInitialized('en'))
afterEach(() => render(null, host))

const entries = Array.from(
  { length: 5000 },
  (_, place): ReaderDirectoryEntry => ({
    id: `c${place + 1}`,
    number: place + 1,
    title: 'Fog',
    locale: 'en',
    readingMinutes: 5,
    isLocked: false,
    groupTitle: null,
    parentId: null,
    depth: 0,
  }),
)
const onSelect = vi.fn<(id: string) => void>()
const row = (id: string) => host.querySelector<HTMLElement>(`[data-key="reader-directory-entry-${id}"]`)
const rows = () => host.querySelectorAll('[role=listitem]').length
const button = (key: string) => host.querySelector<HTMLButtonElement>(`[data-key="reader-directory-${key}"]`)!
const isInSight = (id: string) => {
  const [seen, list] = [row(id)?.getBoundingClientRect(), button('rows').getBoundingClientRect()]
  return seen !== undefined && seen.top >= list.top - 1 && seen.bottom <= list.bottom + 1
}

it('shows of thousands of chapters only those around the one that is read, before anything is painted', async () => {
  render(<ReaderDirectoryList entries={entries} currentId="c2500" onSelect={onSelect} />, host)
  await new Promise((resolve) => requestAnimationFrame(() => new ResizeObserver(resolve).observe(host)))
  expect(isInSight('c2500')).toBe(true)
  expect(rows()).toBeLessThan(60)
})

it('finds chapters while the reader types, and returns to theirs afterwards', async () => {
  render(<ReaderDirectoryList entries={entries} currentId="c2500" onSelect={onSelect} />, host)
  await userEvent.type(host.querySelector('input')!, '4321')
  await expect.poll(rows).toBe(1)
  row('c4321')!.click()
  expect(onSelect).toHaveBeenLastCalledWith('c4321')
  button('clear').click()
  await expect.poll(() => isInSight('c2500')).toBe(true)
})

it('leads to its ends, turns round and comes back', async () => {
  render(<ReaderDirectoryList entries={entries} currentId="c40" onSelect={onSelect} />, host)
  await expect.poll(() => button('bottom')).not.toBe(null)
  button('bottom').click()
  await expect.poll(() => isInSight('c5000')).toBe(true)
  await expect.poll(() => button('bottom').disabled).toBe(true)
  button('sort').click()
  await expect.poll(() => isInSight('c1')).toBe(true)
  button('locate').click()
  await expect.poll(() => isInSight('c40')).toBe(true)
})

it('is walked through with the arrow keys, and keeps the focus when it is scrolled', async () => {
  render(<ReaderDirectoryList entries={entries} currentId="c1" onSelect={onSelect} />, host)
  row('c1')!.focus()
  for (let step = 0; step < 20; step++) await userEvent.keyboard('{ArrowDown}')
  expect(document.activeElement).toBe(row('c21'))
  expect(isInSight('c21')).toBe(true)
  button('rows').scrollTop = 200_000
  await expect.poll(() => row('c3580')).not.toBe(null)
  expect(document.activeElement).toBe(row('c21'))
})
