import type { Area } from '../area'
import type { Highlight } from '../library/highlights'
import { chapterOf } from '../library/library'
import { limitOf, pageOf } from '../paging'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import { requiredWork } from './works'

const idOf = ({ highlight_id }: Highlight) => highlight_id
const changeable = [
  ...['note_body', 'color_key', 'selection_start_offset', 'selection_end_offset'],
  ...['paragraph_content_hash', 'projection_id', 'source_version', 'anchor_status'],
]

/** The highlight with the present titles of its work and chapter. */
function answer(highlight: Highlight) {
  const place = chapterOf(highlight.chapter_id)
  return {
    ...highlight,
    work_title: place?.work.title ?? '',
    chapter_title: place?.entry.title ?? '',
    chapter_no: place?.entry.no ?? 0,
    available: place !== null && place.work.access !== 'withdrawn',
  }
}

export const highlightsArea: Area = (app, state) => {
  app.get('/api/v1/reader/highlights', (c) => {
    const all = state.highlights.of(requiredAccount(c, state))
    const { work_id, updated_after } = c.req.query()
    // Who asks for changes wants to hear of deletions, too.
    const isWanted = (it: Highlight) =>
      (!work_id || it.work_id === work_id) && (updated_after ? it.updated_at > updated_after : it.status === 'active')
    const wanted = all.filter(isWanted)
    const { items, next_cursor } = pageOf(c, wanted, idOf, limitOf(c, 100))
    const note_count = wanted.filter(({ note_body }) => note_body !== '').length
    const counts = { total: wanted.length, note_count, server_time: new Date().toISOString() }
    return c.json({ ...counts, full_resync_required: false, next_cursor, items: items.map(answer) })
  })

  app.get('/api/v1/reader/works/:workId/highlights', (c) => {
    const { id } = requiredWork(c.req.param('workId'))
    const own = state.highlights.of(requiredAccount(c, state))
    const items = own.filter((it) => it.work_id === id && it.status === 'active')
    return c.json({ total: items.length, items: items.slice(0, limitOf(c, 2000)).map(answer), next_cursor: null })
  })

  app.post('/api/v1/reader/highlights', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const own = state.highlights.of(account)
    const sent = own.find(({ client_id }) => client_id === requiredText(body, 'client_id'))
    if (sent) return c.json({ highlight: answer(sent) })
    const made = newHighlight(body)
    state.highlights.set(account, [made, ...own])
    return c.json({ highlight: answer(made) }, 201)
  })

  app.on(['PUT', 'DELETE'], '/api/v1/reader/highlights/:id', async (c) => {
    const account = requiredAccount(c, state)
    const own = state.highlights.of(account)
    const former = own.find((it) => it.highlight_id === c.req.param('id') && it.status === 'active')
    if (!former) throw new Refusal(404, 'not_found')
    const updated_at = new Date().toISOString()
    const changed: Highlight =
      c.req.method === 'DELETE'
        ? { ...former, status: 'deleted', deleted_at: updated_at, updated_at }
        : { ...former, ...changesIn(await bodyOf(c)), updated_at }
    state.highlights.set(
      account,
      own.map((it) => (it === former ? changed : it)),
    )
    return c.json({ highlight: answer(changed) })
  })
}

const changesIn = (body: Body) =>
  Object.fromEntries(Object.entries(body).filter(([field]) => changeable.includes(field)))

function newHighlight(body: Body): Highlight {
  const chapter_id = requiredText(body, 'chapter_id')
  const place = chapterOf(chapter_id)
  if (!place) throw new Refusal(404, 'not_found')
  const [paragraph_index, start, end] = ['paragraph_index', 'selection_start_offset', 'selection_end_offset'].map(
    (field) => Number(body[field]),
  )
  if (![paragraph_index, start, end].every(Number.isInteger) || start! < 0 || end! < start!) {
    throw new Refusal(400, 'invalid_value', { field: 'selection_start_offset' })
  }
  const now = new Date().toISOString()
  return {
    ...body,
    highlight_id: crypto.randomUUID(),
    work_id: place.work.id,
    chapter_id: place.entry.id,
    selected_text: requiredText(body, 'selected_text'),
    note_body: '',
    color_key: textIn(body, 'color_key') || 'yellow',
    source_locale: textIn(body, 'source_locale') || place.work.language,
    status: 'active',
    anchor_status: 'active',
    created_at: now,
    updated_at: now,
    deleted_at: null,
    paragraph_id: textIn(body, 'paragraph_id'),
    paragraph_index: paragraph_index!,
    selection_start_offset: start!,
    selection_end_offset: end!,
    text_prefix: textIn(body, 'text_prefix'),
    text_suffix: textIn(body, 'text_suffix'),
    paragraph_content_hash: textIn(body, 'paragraph_content_hash') || null,
  }
}
