import { PictureStore } from '../platform/picture-store'

/** Where copies of network pictures lie. Each account has a store of its own, put here when the account changes. */
export const VarnelImageCache = {
  manager: new PictureStore('varnel_images'),
}
