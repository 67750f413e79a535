import { render } from 'preact'
import { afterEach, expect, it, vi } from 'vitest'
import { VarnelImageCache } from '../../core/image-cache'
import { VarnelBookCover } from './varnel-book-cover'

const host = document.body.appendChild(document.createElement('div'))
afterEach(() => {
  render(null, host)
  vi.restoreAllMocks()
})

/** An address that no server answers. */
const unreachable = 'https://localhost:9/cover.png'

const painted = () =>
  new Promise<Blob>((resolve) => {
    const canvas = document.createElement('canvas')
    canvas.getContext('2d')!.fillRect(0, 0, 9, 9)
    canvas.toBlob((blob) => resolve(blob!))
  })

it('prints the title on a jacket when the picture does not come', async () => {
  render(<VarnelBookCover imageUrl={unreachable} title="  A Tale " />, host)
  expect(host.textContent).toBe('')
  await expect.poll(() => host.textContent).toBe('A Tale')
})

it('shows the copy of an earlier day when the network is away, and no broken picture before', async () => {
  let findCopy = (_: Blob) => {}
  const copy = new Promise<Blob>((resolve) => {
    findCopy = resolve
  })
  vi.spyOn(VarnelImageCache.manager, 'find').mockReturnValue(copy)
  render(<VarnelBookCover imageUrl={unreachable} title="A Tale" />, host)
  await expect.poll(() => host.querySelector('img')).toBeNull()
  findCopy(await painted())
  await expect.poll(() => host.querySelector('img')?.naturalWidth).toBeGreaterThan(0)
  expect(host.textContent).toBe('')
})

it('shows the next picture after one that failed', async () => {
  render(<VarnelBookCover imageUrl={unreachable} title="A Tale" />, host)
  await expect.poll(() => host.textContent).toBe('A Tale')
  render(<VarnelBookCover image={await painted()} title="A Tale" />, host)
  await expect.poll(() => host.querySelector('img')?.naturalWidth).toBeGreaterThan(0)
  expect(host.textContent).toBe('')
})
