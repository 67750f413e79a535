import type { Context } from 'hono'
import { canManage, managedBooklist, requiredBooklist } from '../answers/booklists'
import type { Area } from '../area'
import type { Booklist } from '../library/booklists'
import { writtenText } from '../moderation'
import { Refusal } from '../refusal'
import { accountOf, bodyOf, requiredAccount } from '../request'

const path = '/api/v1/reader/collections/:id'

/** What it takes to open a discussion. */
const thresholds = { items: 3, subscribers: 20, shares: 0 } as const

const noticeAnswer = ({ id: notice_id, title, body, at, editedAt }: Booklist['notices'][number]) => ({
  notice_id,
  title,
  body,
  published_at: at,
  edited_at: editedAt ?? null,
})

const groupAnswer = ({ id: tag_id, name, workIds: work_ids }: Booklist['groups'][number]) => ({
  tag_id,
  name,
  work_ids,
})

/** What the keepers of a booklist add to it: notices, groups of its books, and the discussion itself. */
export const booklistNoticesArea: Area = (app, state) => {
  const change = (list: Booklist, changes: Partial<Booklist>) =>
    state.setBooklists(state.booklists().map((it) => (it.id === list.id ? { ...it, ...changes } : it)))

  const listIn = (c: Context) => requiredBooklist(c, state, c.req.param('id') ?? '')
  const ownListIn = (c: Context) => managedBooklist(c, state, c.req.param('id') ?? '')

  app.get(`${path}/notices`, (c) => {
    const list = listIn(c)
    const can_manage = canManage(list, accountOf(c, state))
    return c.json({ enabled: true, can_manage, items: list.notices.map(noticeAnswer) })
  })

  app.post(`${path}/notices`, async (c) => {
    const list = ownListIn(c)
    const body = await bodyOf(c)
    const [title, text] = [writtenText(body, 'title', 100), writtenText(body)]
    const notice = { id: crypto.randomUUID(), title, body: text, at: new Date().toISOString() }
    change(list, { notices: [notice, ...list.notices] })
    return c.json(noticeAnswer(notice), 201)
  })

  app.put(`${path}/notices/:noticeId`, async (c) => {
    const list = ownListIn(c)
    const former = list.notices.find(({ id }) => id === c.req.param('noticeId'))
    if (!former) throw new Refusal(404, 'not_found')
    const body = await bodyOf(c)
    const editedAt = new Date().toISOString()
    const notice = { ...former, editedAt, title: writtenText(body, 'title', 100), body: writtenText(body) }
    change(list, { notices: list.notices.map((it) => (it === former ? notice : it)) })
    return c.json(noticeAnswer(notice))
  })

  app.delete(`${path}/notices/:noticeId`, (c) => {
    const list = ownListIn(c)
    change(list, { notices: list.notices.filter(({ id }) => id !== c.req.param('noticeId')) })
    return c.body(null, 204)
  })

  app.get(`${path}/local-tags`, (c) => {
    const list = listIn(c)
    return c.json({
      enabled: true,
      can_manage: canManage(list, accountOf(c, state)),
      items: list.groups.map(groupAnswer),
    })
  })

  app.post(`${path}/local-tags`, async (c) => {
    const list = ownListIn(c)
    const body = await bodyOf(c)
    const workIds = Array.isArray(body.work_ids) ? body.work_ids.map(String) : []
    const group = { id: crypto.randomUUID(), name: writtenText(body, 'name', 40), workIds }
    change(list, { groups: [...list.groups, group] })
    return c.json(groupAnswer(group), 201)
  })

  app.put(`${path}/local-tags/:tagId`, async (c) => {
    const list = ownListIn(c)
    const former = list.groups.find(({ id }) => id === c.req.param('tagId'))
    if (!former) throw new Refusal(404, 'not_found')
    const body = await bodyOf(c)
    const workIds = Array.isArray(body.work_ids) ? body.work_ids.map(String) : former.workIds
    const group = { ...former, name: writtenText(body, 'name', 40), workIds }
    change(list, { groups: list.groups.map((it) => (it === former ? group : it)) })
    return c.json(groupAnswer(group))
  })

  app.delete(`${path}/local-tags/:tagId`, (c) => {
    const list = ownListIn(c)
    change(list, { groups: list.groups.filter(({ id }) => id !== c.req.param('tagId')) })
    return c.body(null, 204)
  })

  function opening(list: Booklist) {
    const current = { items: list.books.length, subscribers: list.subscribers, shares: 0 }
    const measured = Object.entries(thresholds).map(([name, required]) => {
      const reached = current[name as keyof typeof thresholds]
      return [name, { current: reached, required, met: reached >= required }] as const
    })
    const isPublic = list.visibility === 'public'
    const isMet = measured.every(([, { met }]) => met)
    const isOpenable = ['not_open', 'rejected', 'closed_by_owner'].includes(list.discussion)
    const isRejected = list.discussion === 'rejected'
    const isClosed = list.discussion === 'closed_by_operator'
    return {
      status: list.discussion,
      can_apply: isPublic && isMet && isOpenable,
      apply_blocked_reason: isPublic ? (isMet ? null : 'threshold_not_met') : 'not_public',
      thresholds: Object.fromEntries(measured),
      existing_post_count: state.posts.under('collection_discussion_post', list.id, null).length,
      latest_application: isRejected
        ? { status: 'rejected', reason_code: 'too_few_books', note: '再添几本书就来吧。' }
        : null,
      operator_closure: isClosed ? { reason_code: 'off_topic', note: 'The talk had left the books behind.' } : null,
    }
  }

  app.get(`${path}/discussion-opening`, (c) => {
    requiredAccount(c, state)
    return c.json(opening(listIn(c)))
  })

  app.post(`${path}/discussion-opening/applications`, (c) => {
    const list = ownListIn(c)
    const { can_apply, apply_blocked_reason } = opening(list)
    if (apply_blocked_reason === 'threshold_not_met') throw new Refusal(409, 'collection_discussion_threshold_not_met')
    if (!can_apply) throw new Refusal(409, 'collection_discussion_application_not_allowed')
    change(list, { discussion: 'pending' })
    return c.json(opening(requiredBooklist(c, state, list.id)))
  })
}
