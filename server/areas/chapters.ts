import type { Area } from '../area'
import { chapterAnswer } from '../library/chapter'
import { chapters } from '../library/chapters'
import { picturePath, pictures } from '../library/pictures'
import { Refusal } from '../refusal'
import { accountOf } from '../request'

export const chaptersArea: Area = (app, state) => {
  app.get('/api/v1/reader/chapters/:chapterId', (c) => {
    accountOf(c, state)
    const chapter = chapters.find(({ chapter_id }) => chapter_id === c.req.param('chapterId'))
    if (!chapter) throw new Refusal(404, 'not_found')
    return c.json(chapterAnswer(chapter, new URL(c.req.url).origin))
  })

  app.get(`${picturePath}:file`, (c) => {
    const picture = pictures.get(c.req.param('file').replace(/\.svg$/, ''))
    if (!picture) throw new Refusal(404, 'not_found')
    return c.body(picture.svg, 200, { 'content-type': 'image/svg+xml' })
  })
}
