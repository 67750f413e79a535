import type { PictureWish, PreparedPicture } from './prepare-picture'

export interface PictureOrder extends PictureWish {
  readonly picture: Blob
}

export type PictureAnswer = PreparedPicture | { readonly trouble: string }

const quality = 0.85

async function prepare(order: PictureOrder): Promise<PreparedPicture> {
  const { picture, longest, grows, part, keepsPng, paper = 'white' } = order
  const bitmap = await createImageBitmap(picture, { imageOrientation: 'from-image' })
  const { x, y, width, height } = part ?? { x: 0, y: 0, width: bitmap.width, height: bitmap.height }
  const fitting = longest / Math.max(width, height)
  const scale = grows ? fitting : Math.min(1, fitting)
  const canvas = new OffscreenCanvas(Math.max(1, Math.round(width * scale)), Math.max(1, Math.round(height * scale)))
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  const type = keepsPng && picture.type === 'image/png' ? 'image/png' : 'image/jpeg'
  if (type === 'image/jpeg') {
    // What can be seen through would turn black.
    context.fillStyle = paper
    context.fillRect(0, 0, canvas.width, canvas.height)
  }
  context.drawImage(bitmap, x, y, width, height, 0, 0, canvas.width, canvas.height)
  bitmap.close()
  const blob = await canvas.convertToBlob({ type, quality })
  const bytes = new Uint8Array(await blob.arrayBuffer())
  return { bytes, type, width: canvas.width, height: canvas.height }
}

addEventListener('message', async ({ data }: MessageEvent<PictureOrder>) => {
  const answer: PictureAnswer = await prepare(data).catch((error) => ({ trouble: String(error?.name ?? error) }))
  if ('trouble' in answer) postMessage(answer)
  else postMessage(answer, { transfer: [answer.bytes.buffer] })
})
