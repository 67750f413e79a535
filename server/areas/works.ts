import type { Area } from '../area'
import { Refusal } from '../refusal'
import { accountOf } from '../request'

export const worksArea: Area = (app, state) => {
  app.get('/api/v1/reader/works/:workId', (c) => {
    accountOf(c, state)
    const work = state.works.find(({ work_id }) => work_id === c.req.param('workId'))
    if (!work) throw new Refusal(404, 'not_found')
    return c.json({ ...work, locale: work.source_locale, access_status: 'available' })
  })
}
