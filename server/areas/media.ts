import type { Area } from '../area'
import { isAlbum, readMedia } from '../library/media'
import { Refusal } from '../refusal'

/** The pictures that lie in the library: covers and faces. */
export const mediaArea: Area = (app) => {
  app.get('/media/:album/:file', (c) => {
    const album = c.req.param('album')
    const picture = isAlbum(album) ? readMedia(album, c.req.param('file').replace(/\.\w+$/, '')) : null
    if (!picture) throw new Refusal(404, 'not_found')
    return c.body(picture.bytes, 200, { 'content-type': picture.type, 'cache-control': 'max-age=60' })
  })
}
