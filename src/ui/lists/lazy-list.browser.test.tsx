import { render } from 'preact'
import { afterEach, expect, it } from 'vitest'
import '../theme/theme'
import { LazyList } from './lazy-list'

const host = document.body.appendChild(document.createElement('div'))
/** Rows come in one after another. */
const frames = async () => {
  for (let count = 0; count < 16; count++) await new Promise(requestAnimationFrame)
}
afterEach(() => render(null, host))

it('leaves the reader where they were while another tab was open', async () => {
  const row = (index: number) => (
    <p key={index} style={{ height: '120px' }}>
      {index}
    </p>
  )
  render(
    <div style={{ height: '600px', overflow: 'auto' }}>
      <LazyList count={80} row={row} />
    </div>,
    host,
  )
  const scroller = host.firstElementChild!
  const rows = () => host.querySelectorAll('p').length
  scroller.scrollTop = 3000
  await expect.poll(() => host.querySelector('p')?.textContent).not.toBe('0')
  await frames()
  const shown = rows()
  const before = [scroller.scrollTop, scroller.scrollHeight]
  host.style.contentVisibility = 'hidden'
  await frames()
  expect(rows()).toBe(shown)
  host.style.contentVisibility = ''
  await frames()
  expect(rows()).toBe(shown)
  expect([scroller.scrollTop, scroller.scrollHeight]).toEqual(before)
})

it('keeps the room of rows that are far away, each as high as it was', async () => {
  const height = (index: number) => 40 + 30 * (index % 5)
  const row = (index: number) => <p key={index} style={{ height: `${height(index)}px`, margin: 0 }} />
  const show = (count: number) =>
    render(
      <div style={{ height: '600px', overflow: 'auto' }}>
        <LazyList count={count} row={row} />
      </div>,
      host,
    )
  // Lists grow while they are read.
  show(21)
  await frames()
  show(130)
  const scroller = host.firstElementChild!
  const whole = Array.from({ length: 130 }, (_, index) => height(index)).reduce((sum, it) => sum + it)
  for (let top = 0; top < whole; top += 1000) {
    scroller.scrollTop = top
    await frames()
  }
  expect(host.querySelectorAll('p').length).toBeLessThan(40)
  expect(scroller.scrollHeight).toBe(whole)
})
