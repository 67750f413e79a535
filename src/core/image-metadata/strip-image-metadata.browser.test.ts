import { expect, it } from 'vitest'
import { stripImageMetadataOrThrow } from './strip-image-metadata'

async function drawn(type: string): Promise<Uint8Array<ArrayBuffer>> {
  const canvas = new OffscreenCanvas(40, 20)
  canvas.getContext('2d')!.fillRect(0, 0, 20, 20)
  return new Uint8Array(await (await canvas.convertToBlob({ type })).arrayBuffer())
}

async function sizeOf(bytes: Uint8Array, type: string): Promise<readonly number[]> {
  const { width, height } = await createImageBitmap(new Blob([new Uint8Array(bytes)], { type }))
  return [width, height]
}

it.each(['image/jpeg', 'image/png', 'image/webp'])('a picture of type %s can still be drawn', async (type) => {
  expect(await sizeOf(stripImageMetadataOrThrow(await drawn(type), type), type)).toEqual([40, 20])
})

it('a photo taken upright stays upright', async () => {
  const photo = await drawn('image/jpeg')
  const orientation = [0x4d, 0x4d, 0, 0x2a, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0, 0, 0, 0, 0]
  const exif = [
    0xff,
    0xe1,
    0,
    44,
    0x45,
    0x78,
    0x69,
    0x66,
    0,
    0,
    ...orientation,
    ...new TextEncoder().encode('somewhere!'),
  ]
  const taken = new Uint8Array([...photo.subarray(0, 2), ...exif, ...photo.subarray(2)])
  const stripped = stripImageMetadataOrThrow(taken, 'image/jpeg')
  expect(await sizeOf(stripped, 'image/jpeg')).toEqual([20, 40])
  expect(taken.length - stripped.length).toBe(10)
})
