import type { Context } from 'hono'
import type { Area } from '../area'
import { chapterTitleFor, titleFor } from '../editions'
import type { Highlight } from '../library/highlights'
import { chapterOf } from '../library/library'
import type { OwnBook } from '../own-books/own-books'
import { limitOf, pageOf } from '../paging'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import type { State } from '../state'
import { requiredWork } from './works'

const idOf = ({ highlight_id }: Highlight) => highlight_id
const changeable = [
  ...['note_body', 'color_key', 'selection_start_offset', 'selection_end_offset'],
  ...['paragraph_content_hash', 'projection_id', 'source_version', 'anchor_status'],
]

/** The highlight with the present titles of its work and chapter, or of the reader's own book and its unit. */
function answer(c: Context, state: State, highlight: Highlight, own: readonly OwnBook[]) {
  if (highlight.personal_book_id) {
    const book = own.find(({ id }) => id === highlight.personal_book_id)
    const index = book?.units.findIndex(({ id }) => id === highlight.personal_unit_id) ?? -1
    return {
      ...highlight,
      work_title: book?.title ?? '',
      chapter_title: book?.units[index]?.title ?? '',
      chapter_no: index + 1,
      available: index >= 0,
    }
  }
  const place = chapterOf(highlight.chapter_id)
  return {
    ...highlight,
    work_title: place ? titleFor(c, state, place.work) : '',
    chapter_title: place ? chapterTitleFor(c, state, place.work, place.entry) : '',
    chapter_no: place?.entry.no ?? 0,
    available: place !== null && place.work.access !== 'withdrawn',
  }
}

export const highlightsArea: Area = (app, state) => {
  app.get('/api/v1/reader/highlights', (c) => {
    const account = requiredAccount(c, state)
    const { work_id, updated_after, include } = c.req.query()
    const books = include === 'personal_library' ? state.ownBooks.of(account) : []
    const all = state.highlights.of(account).filter((it) => !it.personal_book_id || include === 'personal_library')
    // Who asks for changes wants to hear of deletions, too, and of what happened in the very moment of the last answer.
    const isWanted = (it: Highlight) =>
      (!work_id || it.work_id === work_id) && (updated_after ? it.updated_at >= updated_after : it.status === 'active')
    const wanted = all.filter(isWanted)
    const { items, next_cursor } = pageOf(c, wanted, idOf, limitOf(c, 100))
    const note_count = wanted.filter(({ note_body }) => note_body !== '').length
    const counts = { total: wanted.length, note_count, server_time: new Date().toISOString() }
    return c.json({
      ...counts,
      full_resync_required: false,
      next_cursor,
      items: items.map((it) => answer(c, state, it, books)),
    })
  })

  app.get('/api/v1/reader/library/books/:bookId/highlights', (c) => {
    const account = requiredAccount(c, state)
    const book = state.ownBooks.required(account, c.req.param('bookId'))
    const own = state.highlights.of(account).filter((it) => it.personal_book_id === book.id && it.status === 'active')
    return c.json(own.slice(0, limitOf(c, 2000)).map((it) => answer(c, state, it, [book])))
  })

  app.get('/api/v1/reader/works/:workId/highlights', (c) => {
    const { id } = requiredWork(c.req.param('workId'))
    const own = state.highlights.of(requiredAccount(c, state))
    const items = own.filter((it) => it.work_id === id && it.status === 'active')
    return c.json({
      total: items.length,
      items: items.slice(0, limitOf(c, 2000)).map((it) => answer(c, state, it, [])),
      next_cursor: null,
    })
  })

  app.post('/api/v1/reader/highlights', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const own = state.highlights.of(account)
    const sent = own.find(({ client_id }) => client_id === requiredText(body, 'client_id'))
    const books = state.ownBooks.of(account)
    if (sent) return c.json({ highlight: answer(c, state, sent, books) })
    const made = newHighlight(body, books)
    state.highlights.set(account, [made, ...own])
    return c.json({ highlight: answer(c, state, made, books) }, 201)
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
    return c.json({ highlight: answer(c, state, changed, state.ownBooks.of(account)) })
  })
}

const changesIn = (body: Body) =>
  Object.fromEntries(Object.entries(body).filter(([field]) => changeable.includes(field)))

/** Where new words are marked: in a chapter, or in a unit of one of the reader's own books. */
function placeIn(body: Body, books: readonly OwnBook[]) {
  if (body.personal_book_id) {
    const book = books.find(({ id }) => id === body.personal_book_id)
    if (!book) throw new Refusal(404, 'personal_library_book_not_found')
    if (!book.units.some(({ id }) => id === body.personal_unit_id)) {
      throw new Refusal(404, 'personal_library_unit_not_found')
    }
    return { work_id: '', chapter_id: '', language: book.locale }
  }
  const place = chapterOf(requiredText(body, 'chapter_id'))
  if (!place) throw new Refusal(404, 'not_found')
  return { work_id: place.work.id, chapter_id: place.entry.id, language: place.work.language }
}

function newHighlight(body: Body, books: readonly OwnBook[]): Highlight {
  const { language, ...place } = placeIn(body, books)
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
    ...place,
    selected_text: requiredText(body, 'selected_text'),
    note_body: '',
    color_key: textIn(body, 'color_key') || 'yellow',
    source_locale: textIn(body, 'source_locale') || language,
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
