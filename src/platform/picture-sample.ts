import { PictureFailure } from './picture-store'

/** The picture squeezed into a small square, as RGBA pixels row by row. */
export async function samplePicture(picture: Blob, edge: number): Promise<Uint8ClampedArray> {
  const options: ImageBitmapOptions = { resizeWidth: edge, resizeHeight: edge, resizeQuality: 'medium' }
  const bitmap = await createImageBitmap(picture, options).catch((cause) => {
    throw new PictureFailure('A picture could not be decoded', { cause })
  })
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = edge
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.drawImage(bitmap, 0, 0)
  bitmap.close()
  return context.getImageData(0, 0, edge, edge).data
}
