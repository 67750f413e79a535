import { beforeEach, expect, it, vi } from 'vitest'
import { PictureFailure } from '../platform/picture-store'
import { VarnelCoverPalette } from './cover-palette'
import { VarnelImageCache } from './image-cache'

const load = vi.spyOn(VarnelImageCache.manager, 'load')
beforeEach(() => {
  load.mockReset()
})

async function paintedCover(color: string) {
  const canvas = document.createElement('canvas')
  canvas.width = 20
  canvas.height = 28
  const context = canvas.getContext('2d')!
  context.fillStyle = color
  context.fillRect(0, 0, 20, 28)
  return new Promise<Blob>((resolve) => canvas.toBlob((blob) => resolve(blob!)))
}

it('loads a cover once for all who ask for its colour', async () => {
  load.mockResolvedValue(await paintedCover('rgb(200, 40, 40)'))
  const seeds = await Promise.all([
    VarnelCoverPalette.seedOf('https://covers.example/a.png'),
    VarnelCoverPalette.seedOf(' https://covers.example/a.png '),
  ])
  expect(seeds).toEqual([
    [200, 40, 40],
    [200, 40, 40],
  ])
  expect(load).toHaveBeenCalledTimes(1)
})

it('tries again after a failed load', async () => {
  load.mockRejectedValueOnce(new PictureFailure('gone')).mockResolvedValueOnce(await paintedCover('rgb(0, 0, 250)'))
  expect(await VarnelCoverPalette.seedOf('https://covers.example/b.png')).toBeNull()
  expect(await VarnelCoverPalette.seedOf('https://covers.example/b.png')).toEqual([0, 0, 250])
})

it('forgets the cover that was asked for longest ago', async () => {
  load.mockResolvedValue(await paintedCover('rgb(0, 0, 250)'))
  const covers = Array.from({ length: 201 }, (_, number) => `https://covers.example/${number}.png`)
  await Promise.all(covers.map((cover) => VarnelCoverPalette.seedOf(cover)))
  load.mockClear()
  await VarnelCoverPalette.seedOf('https://covers.example/1.png')
  expect(load).not.toHaveBeenCalled()
  await VarnelCoverPalette.seedOf('https://covers.example/0.png')
  expect(load).toHaveBeenCalledTimes(1)
})
