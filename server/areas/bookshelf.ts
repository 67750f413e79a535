import { workCard } from '../answers/works'
import type { Area } from '../area'
import { workOf } from '../library/library'
import { bodyOf, requiredAccount, requiredText } from '../request'
import { requiredWork } from './works'

/** The works that a reader keeps; what was put there last or read last comes first. */
export const bookshelfArea: Area = (app, state) => {
  app.get('/api/v1/reader/bookshelf', (c) => {
    const account = requiredAccount(c, state)
    const kept = state.shelves.of(account).flatMap((workId) => workOf(workId) ?? [])
    return c.json({ locale: account.defaultLocale, items: kept.map((work) => workCard(c, state, work)) })
  })

  app.post('/api/v1/reader/bookshelf/items', async (c) => {
    const account = requiredAccount(c, state)
    const { id } = requiredWork(requiredText(await bodyOf(c), 'work_id'))
    state.shelves.set(account, [id, ...state.shelves.of(account).filter((workId) => workId !== id)])
    return c.json({ work_id: id, edition_id: '', status: 'added' })
  })

  app.delete('/api/v1/reader/bookshelf/items/:workId', (c) => {
    const account = requiredAccount(c, state)
    const id = c.req.param('workId')
    state.shelves.set(
      account,
      state.shelves.of(account).filter((workId) => workId !== id),
    )
    return c.json({ work_id: id, edition_id: '', status: 'removed' })
  })
}
