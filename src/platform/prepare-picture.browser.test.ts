import { expect, it } from 'vitest'
import { preparePicture } from './prepare-picture'

/** Red on the left, blue on the right. */
async function drawn(type: string, width = 400, height = 200): Promise<Uint8Array<ArrayBuffer>> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  context.fillStyle = 'red'
  context.fillRect(0, 0, width / 2, height)
  context.fillStyle = 'blue'
  context.fillRect(width / 2, 0, width / 2, height)
  return new Uint8Array(await (await canvas.convertToBlob({ type })).arrayBuffer())
}

async function colourAt(bytes: Uint8Array<ArrayBuffer>, x: number, y: number): Promise<string> {
  const bitmap = await createImageBitmap(new Blob([bytes]))
  const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!
  context.drawImage(bitmap, 0, 0)
  const [red = 0, , blue = 0] = context.getImageData(x, y, 1, 1).data
  return red > blue ? 'red' : 'blue'
}

it('turns a photo upright, makes it smaller and forgets where it was taken', async () => {
  const photo = await drawn('image/jpeg')
  // "Turn right", as a phone held sideways notes it, with a word that nobody else should read.
  const note = new TextEncoder().encode('MM\0*\0\0\0\b\0\x01\x01\x12\0\x03\0\0\0\x01\0\x06\0\0\0\0\0\0secret')
  const exif = [0xff, 0xe1, 0, note.length + 8, 0x45, 0x78, 0x69, 0x66, 0, 0, ...note]
  const taken = new Uint8Array([...photo.subarray(0, 2), ...exif, ...photo.subarray(2)])
  const { bytes, ...size } = await preparePicture(new Blob([taken], { type: 'image/jpeg' }), { longest: 100 })
  expect(size).toEqual({ type: 'image/jpeg', width: 50, height: 100 })
  expect([await colourAt(bytes, 25, 10), await colourAt(bytes, 25, 90)]).toEqual(['red', 'blue'])
  expect(new TextDecoder('latin1').decode(bytes)).not.toContain('secret')
})

it('cuts a part out, keeps a small drawing as it is, and refuses what is no picture', async () => {
  const drawing = new Blob([await drawn('image/png')], { type: 'image/png' })
  const part = await preparePicture(drawing, { longest: 512, part: { x: 210, y: 0, width: 100, height: 100 } })
  expect([part.type, part.width, part.height, await colourAt(part.bytes, 5, 5)]).toEqual([
    'image/jpeg',
    100,
    100,
    'blue',
  ])
  const grown = await preparePicture(drawing, {
    longest: 512,
    grows: true,
    part: { x: 0, y: 0, width: 90, height: 90 },
  })
  expect([grown.width, grown.height]).toEqual([512, 512])
  expect(await preparePicture(drawing, { longest: 1280, keepsPng: true })).toMatchObject({
    type: 'image/png',
    width: 400,
  })
  await expect(preparePicture(new Blob(['words']), { longest: 9 })).rejects.toThrow('A picture could not be prepared')
})
