import { render } from 'preact'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import '../theme/theme'
import { VarnelWoodShelf } from './varnel-wood-shelf'
import { VarnelWoodShelfGrid } from './varnel-wood-shelf-grid'

const host = document.body.appendChild(document.createElement('div'))
host.style.cssText = 'height: 800px; overflow-y: auto'
const onTap = vi.fn()
const onLongPress = vi.fn()

beforeEach(() => {
  vi.clearAllMocks()
})
afterEach(() => render(null, host))

const book = (number: number) => ({
  id: String(number),
  title: number % 2 ? 'A title that needs both of its lines' : 'Short',
  semanticLabel: `Book ${number}`,
})
const books = (count: number) => Array.from({ length: count }, (_, number) => book(number))
const tile = (number: number) => host.querySelector<HTMLElement>(`[data-key="book-${number}"]`)

it('builds only the shelves near the reader, and the last ones once they are reached', async () => {
  render(<VarnelWoodShelfGrid books={books(3000)} onTap={onTap} keyPrefix="book-" />, host)
  await expect.poll(() => tile(0)).not.toBeNull()
  expect(host.querySelectorAll('button').length).toBeLessThan(60)
  host.scrollTop = host.scrollHeight
  await expect.poll(() => tile(2999)).not.toBeNull()
  expect(tile(0)).toBeNull()
})

const showShelf = () =>
  render(
    <VarnelWoodShelf
      books={books(3)}
      bookWidth={100}
      index={0}
      onTap={onTap}
      onLongPress={onLongPress}
      keyPrefix="book-"
    />,
    host,
  )

it('stands all books on the board, however long their titles are', () => {
  showShelf()
  const tops = [0, 1, 2].map((number) => tile(number)!.firstElementChild!.getBoundingClientRect().top)
  expect(new Set(tops).size).toBe(1)
})

const press = (type: string, isPrimary = true) =>
  tile(1)!.dispatchEvent(new PointerEvent(type, { bubbles: true, clientX: 5, clientY: 5, isPrimary }))

it('takes a hold for a hold and not for a tap as well', async () => {
  showShelf()
  press('pointerdown')
  await expect.poll(() => onLongPress.mock.calls).toEqual([['1']])
  press('pointerup')
  const click = () => tile(1)!.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1 }))
  click()
  expect(onTap).not.toHaveBeenCalled()
  click()
  expect(onTap).toHaveBeenCalledExactlyOnceWith('1', expect.anything())
})

it('takes two fingers for no hold', async () => {
  showShelf()
  press('pointerdown')
  press('pointerdown', false)
  press('pointercancel')
  press('pointercancel', false)
  await new Promise((resolve) => setTimeout(resolve, 600))
  expect(onLongPress).not.toHaveBeenCalled()
})
