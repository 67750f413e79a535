import type { Area } from '../area'
import { Refusal } from '../refusal'
import { offeredTypefaces } from '../typefaces'

/** Typefaces that readers can fetch to read in. */
export const typefacesArea: Area = (app) => {
  app.get('/fonts/catalog-v1.json', (c) => {
    const { origin } = new URL(c.req.url)
    const fonts = [...offeredTypefaces().values()].map(({ bytes, ...font }) => ({
      ...font,
      url: `${origin}/fonts/${font.id}.ttf`,
      bytes: bytes.length,
    }))
    return c.json({ version: 1, fonts })
  })

  app.get('/fonts/:file{.+\\.ttf}', (c) => {
    const typeface = offeredTypefaces().get(c.req.param('file').slice(0, -4))
    if (!typeface) throw new Refusal(404, 'not_found')
    return c.body(typeface.bytes, 200, { 'content-type': 'font/ttf' })
  })
}
