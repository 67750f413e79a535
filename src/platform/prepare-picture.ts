import { PictureFailure } from './picture-store'
import type { PictureAnswer, PictureOrder } from './prepare-picture-worker'

export interface PictureWish {
  /** In pixels, of the longer side. A smaller picture keeps its size, unless it `grows`. */
  readonly longest: number
  readonly grows?: boolean
  /** What to cut out, in pixels of the upright picture. */
  readonly part?: { readonly x: number; readonly y: number; readonly width: number; readonly height: number }
  /** Keeps a PNG one, for drawings and what can be seen through. Everything else becomes a JPEG. */
  readonly keepsPng?: boolean
  /** What shows in a JPEG where the picture can be seen through: white, if not said. */
  readonly paper?: string
}

export interface PreparedPicture {
  readonly bytes: Uint8Array<ArrayBuffer>
  readonly type: 'image/jpeg' | 'image/png'
  readonly width: number
  readonly height: number
}

/**
 * Makes a chosen picture ready to be sent: upright, no larger than asked, and without what a camera has noted about place
 * and time. Happens beside the page, which goes on moving. Fails with a `PictureFailure` where the file is no picture.
 */
export function preparePicture(picture: Blob, wish: PictureWish): Promise<PreparedPicture> {
  const worker = new Worker(new URL('./prepare-picture-worker.ts', import.meta.url), { type: 'module' })
  const answer = new Promise<PreparedPicture>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<PictureAnswer>) => {
      if ('trouble' in data) reject(new PictureFailure(`A picture could not be prepared: ${data.trouble}`))
      else resolve(data)
    }
    worker.onerror = () => reject(new PictureFailure('Pictures can’t be prepared here'))
  })
  worker.postMessage({ picture, ...wish } satisfies PictureOrder)
  return answer.finally(() => worker.terminate())
}
