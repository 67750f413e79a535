import { shownChapter } from '../answers/chapter'
import type { Area } from '../area'
import { contentLocale } from '../editions'
import { chapterOf } from '../library/library'
import { picturePath, pictures } from '../library/pictures'
import { Refusal } from '../refusal'

export const chaptersArea: Area = (app, state) => {
  app.get('/api/v1/reader/chapters/:chapterId', (c) => {
    const place = chapterOf(c.req.param('chapterId'))
    if (!place) throw new Refusal(404, 'not_found')
    if (place.work.access === 'withdrawn') throw new Refusal(451, 'rights_not_available')
    return c.json(shownChapter(c, state, place, contentLocale(c, state), c.req.query('mode')))
  })

  app.get(`${picturePath}:file`, (c) => {
    const picture = pictures.get(c.req.param('file').replace(/\.svg$/, ''))
    if (!picture) throw new Refusal(404, 'not_found')
    return c.body(picture.svg, 200, { 'content-type': 'image/svg+xml' })
  })
}
