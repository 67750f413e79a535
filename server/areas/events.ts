import type { Area } from '../area'
import { Refusal } from '../refusal'
import { accountOf, type Body, bodyOf, requiredAccount, requiredText } from '../request'

/** What readers do, as the app tells it. */
export const eventsArea: Area = (app, state) => {
  app.post('/api/v1/reader/events', async (c) => {
    requiredAccount(c, state)
    requiredText(await bodyOf(c), 'event_type')
    return c.json({ status: 'recorded' })
  })

  app.post('/api/v1/reader/telemetry/events', async (c) => {
    accountOf(c, state)
    const body = await bodyOf(c)
    for (const field of ['session_id', 'device_id', 'sent_at']) requiredText(body, field)
    if (!Array.isArray(body.events) || body.events.length > 50) throw new Refusal(400, 'bad_request')
    const { enabled, events } = state.telemetry
    const fresh = (body.events as readonly Body[]).filter((event) => !events.has(requiredText(event, 'event_id')))
    if (enabled) for (const event of fresh) events.set(String(event.event_id), event)
    const accepted = enabled ? fresh.length : 0
    return c.json({ enabled, accepted, duplicates: body.events.length - fresh.length, rejected: [] })
  })
}
