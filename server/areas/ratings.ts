import type { Area } from '../area'
import { workOf } from '../library/library'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText } from '../request'
import { requiredWork } from './works'

export interface Rating {
  readonly workId: string
  readonly stars: number
  readonly updatedAt: string
}

export const ratingsArea: Area = (app, state) => {
  app.get('/api/v1/reader/ratings', (c) => {
    const items = state.ratings.of(requiredAccount(c, state)).flatMap(({ workId, stars, updatedAt }) => {
      const work = workOf(workId)
      // Its author has taken it down.
      if (!work) return []
      const { title, author, summary, language } = work
      return {
        work_id: workId,
        title,
        author,
        summary,
        source_locale: language,
        my_rating: stars,
        updated_at: updatedAt,
      }
    })
    return c.json({ locale: 'zh-Hans', items: items.slice(0, Number(c.req.query('limit') ?? 20)) })
  })

  app.post('/api/v1/reader/ratings', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const { id: workId } = requiredWork(requiredText(body, 'work_id'))
    const stars = body.rating
    if (typeof stars !== 'number' || !Number.isInteger(stars) || stars < 1 || stars > 5) {
      throw new Refusal(400, 'invalid_value', { field: 'rating' })
    }
    const others = state.ratings.of(account).filter((rating) => rating.workId !== workId)
    state.ratings.set(account, [{ workId, stars, updatedAt: new Date().toISOString() }, ...others])
    return c.json({ work_id: workId, my_rating: stars })
  })
}
