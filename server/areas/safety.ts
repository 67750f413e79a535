import type { Area } from '../area'
import { Correspondence } from '../correspondence'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText, textIn } from '../request'

/** In the words of the API. */
export interface Report {
  readonly report_id: string
  readonly target_type: string
  readonly target_id: string
  readonly reason_code: string
  readonly details: string
  readonly status: string
  readonly resolution: string | null
}

const targetTypes = [
  'work',
  'user',
  'collection',
  'work_comment',
  'chapter_comment',
  'paragraph_comment',
  'collection_discussion_post',
  'direct_message',
  'essay',
  'essay_comment',
  'personal_library_comment',
]
const reasons = ['sexual_content', 'violence', 'harassment', 'hate', 'child_safety', 'copyright', 'spam', 'other']

/** Reports and blocks. Whoever wrote something can be named, so nobody is asked for an account. */
export const safetyArea: Area = (app, state) => {
  app.get('/api/v1/reader/reports', (c) => c.json(state.reports.of(requiredAccount(c, state))))

  app.post('/api/v1/reader/reports', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const [target_type, target_id] = [requiredText(body, 'target_type'), requiredText(body, 'target_id')]
    const reason_code = requiredText(body, 'reason_code')
    const details = textIn(body, 'details')
    if (!targetTypes.includes(target_type) || !reasons.includes(reason_code)) throw new Refusal(400, 'bad_request')
    if ([...details].length > 2000) throw new Refusal(400, 'value_too_long', { field: 'details' })
    if (target_type === 'user' && target_id === account.userId) throw new Refusal(403, 'forbidden')
    if (target_type === 'direct_message') {
      const { messages } = new Correspondence(state).required(account, target_id)
      const theirs = messages.filter(({ senderId }) => senderId !== account.userId).map(({ id }) => id)
      const evidence = Array.isArray(body.evidence_message_ids) ? body.evidence_message_ids : []
      if (evidence.length === 0 || !evidence.every((id) => theirs.includes(id))) throw new Refusal(400, 'invalid_value')
    }
    const reports = state.reports.of(account)
    const isSame = (report: Report) => report.target_type === target_type && report.target_id === target_id
    if (reports.some((report) => isSame(report) && report.status === 'open')) {
      throw new Refusal(409, 'conflict', { reason_code: 'already_reported' })
    }
    const subject = { target_type, target_id, reason_code, details }
    const report = { report_id: crypto.randomUUID(), ...subject, status: 'open', resolution: null }
    state.reports.set(account, [report, ...reports])
    return c.json(report, 201)
  })

  app.get('/api/v1/reader/blocked-users', (c) =>
    c.json(state.blockedUsers.of(requiredAccount(c, state)).map((user_id) => ({ user_id, blocked: true }))),
  )

  app.on(['PUT', 'DELETE'], '/api/v1/reader/blocked-users/:userId', (c) => {
    const account = requiredAccount(c, state)
    const userId = c.req.param('userId')
    if (userId === account.userId) throw new Refusal(403, 'forbidden')
    const blocked = c.req.method === 'PUT'
    const others = state.blockedUsers.of(account).filter((id) => id !== userId)
    state.blockedUsers.set(account, blocked ? [...others, userId] : others)
    return c.json({ user_id: userId, blocked })
  })

  app.post('/api/v1/reader/feedback-tickets', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const key = c.req.header('idempotency-key')
    if (!key) throw new Refusal(400, 'field_required', { field: 'idempotency-key' })
    if ([...requiredText(body, 'body')].length > 4000) throw new Refusal(400, 'value_too_long', { field: 'body' })
    requiredText(body, 'category')
    const ticket = state.feedback.get(key) ?? { ticket_id: crypto.randomUUID(), user_id: account.userId, ...body }
    state.feedback.set(key, ticket)
    return c.json(ticket, 201)
  })
}
