import type { Context } from 'hono'
import type { Account } from '../accounts'
import { ownBookAnswer, ownBookDetail, unitAnswer } from '../answers/own-books'
import type { Area } from '../area'
import { readableFormats } from '../own-books/book-file'
import type { OwnBook, Place, Unit } from '../own-books/own-books'
import { limitOf, pageOf } from '../paging'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText, textIn } from '../request'
import type { State } from '../state'
import { placesOf } from './work-text'

export const ownBookLimits = { bytesOfFile: 50 * 1024 * 1024, books: 50, bytes: 500 * 1024 * 1024, imports: 3 }
export const sharingTerms = '2026-01'

const root = '/api/v1/reader/library'

/** What the device may keep: nothing of a book that somebody else shares. */
const keep = (c: Context, mayKeep = true) => c.header('cache-control', mayKeep ? 'private' : 'no-store')

export const ownBooksOf = (state: State, account: Account): readonly OwnBook[] =>
  state.ownBooks.of(account).filter(({ ownerId }) => ownerId === account.userId)

/** Books that readers have brought themselves: which there are, what stands in them, and where their readers are. */
export const ownBooksArea: Area = (app, state) => {
  const { ownBooks } = state

  const requiredUnit = (c: Context): { readonly book: OwnBook; readonly unit: Unit } => {
    const [account, { bookId = '', unitId = '' }] = [requiredAccount(c, state), c.req.param()]
    return { book: ownBooks.required(account, bookId), unit: ownBooks.requiredUnit(account, bookId, unitId) }
  }
  const isOwn = (c: Context, { ownerId }: OwnBook) => ownerId === requiredAccount(c, state).userId

  app.get(`${root}/capabilities`, (c) => {
    const account = requiredAccount(c, state)
    const own = ownBooksOf(state, account)
    keep(c)
    return c.json({
      enabled: true,
      translation_enabled: false,
      sharing_enabled: true,
      ai_explain_enabled: true,
      annotations_enabled: true,
      comments_scope: 'share',
      search_enabled: true,
      formats: readableFormats,
      max_file_bytes: ownBookLimits.bytesOfFile,
      books: { used: own.length, limit: ownBookLimits.books },
      bytes: { used: own.reduce((sum, { bytes }) => sum + bytes, 0), limit: ownBookLimits.bytes },
      active_imports: { used: state.ownImports.openOf(account).length, limit: ownBookLimits.imports },
      sharing_terms: { version: sharingTerms, accepted: ownBooks.agreed.has(account.userId) },
    })
  })

  app.get(`${root}/books`, (c) => {
    const account = requiredAccount(c, state)
    const { items, next_cursor } = pageOf(c, ownBooks.of(account), ({ id }) => id)
    keep(c)
    return c.json({
      items: items.map((book) => ownBookAnswer(c, state, account, book)),
      next_cursor,
      sync_cursor: ownBooks.position,
    })
  })

  app.get(`${root}/changes`, (c) => {
    const account = requiredAccount(c, state)
    const since = Number(c.req.query('since') ?? 0)
    const changes = ownBooks.changesSince(account, since)
    const changed = ownBooks.of(account).filter(({ id }) => changes.some(({ bookId }) => bookId === id))
    keep(c)
    return c.json({
      books: changed.map((book) => ownBookAnswer(c, state, account, book)),
      removed: changes.filter(({ isGone }) => isGone).map(({ bookId }) => ({ book_id: bookId })),
      next_since: ownBooks.position,
      has_more: false,
      // Of a server that has started anew.
      resync_required: since > ownBooks.position,
    })
  })

  app.get(`${root}/books/:bookId`, (c) => {
    const account = requiredAccount(c, state)
    const book = ownBooks.required(account, c.req.param('bookId'))
    keep(c, isOwn(c, book))
    return c.json(ownBookDetail(c, state, account, book))
  })

  app.patch(`${root}/books/:bookId`, async (c) => {
    const account = requiredAccount(c, state)
    const book = ownBooks.requiredOwn(account, c.req.param('bookId'))
    const body = await bodyOf(c)
    const title = requiredText(body, 'title').trim()
    if (title.length > 500) throw new Refusal(400, 'value_too_long', { field: 'title' })
    const locale = textIn(body, 'source_locale') || book.locale
    const changed = ownBooks.put({ ...book, title, author: textIn(body, 'author_name').trim(), locale })
    return c.json(ownBookDetail(c, state, account, changed))
  })

  app.delete(`${root}/books/:bookId`, (c) => {
    ownBooks.remove(ownBooks.requiredOwn(requiredAccount(c, state), c.req.param('bookId')))
    return c.body(null, 204)
  })

  app.get(`${root}/books/:bookId/cover`, (c) => {
    const { cover } = ownBooks.required(requiredAccount(c, state), c.req.param('bookId'))
    if (!cover) throw new Refusal(404, 'not_found')
    return c.body(new Uint8Array(cover.bytes))
  })

  app.get(`${root}/books/:bookId/units/:unitId`, (c) => {
    const { book, unit } = requiredUnit(c)
    keep(c, isOwn(c, book))
    return c.json(unitAnswer(book, unit, c.req.query('view') ?? 'source', c.req.query('locale') || undefined))
  })

  app.get(`${root}/books/:bookId/units/:unitId/images/:sha256`, (c) => {
    const picture = requiredUnit(c).book.pictures.find(({ sha256 }) => sha256 === c.req.param('sha256'))
    if (!picture) throw new Refusal(404, 'not_found')
    return c.body(new Uint8Array(picture.bytes))
  })

  app.get(`${root}/books/:bookId/search`, (c) => {
    const book = ownBooks.required(requiredAccount(c, state), c.req.param('bookId'))
    const words = (c.req.query('q') ?? '').trim().toLowerCase()
    const found = (words ? book.units : []).flatMap((unit) =>
      unit.body.split('\n\n').flatMap((body, paragraph_index) =>
        placesOf(words, body).map((place) => ({
          chapter_id: unit.id,
          chapter_no: book.units.indexOf(unit) + 1,
          chapter_title: unit.title,
          paragraph_index,
          ...place,
        })),
      ),
    )
    const limit = limitOf(c, 100)
    return c.json({ truncated: found.length > limit, items: found.slice(0, limit) })
  })

  app.put(`${root}/books/:bookId/reading-state`, async (c) => {
    const account = requiredAccount(c, state)
    const book = ownBooks.required(account, c.req.param('bookId'))
    const body = await bodyOf(c)
    const place: Place = {
      unit_id: requiredText(body, 'unit_id'),
      offset: Number(body.offset) || 0,
      progress_ratio: Number(body.progress_ratio) || 0,
      view_mode: textIn(body, 'view_mode'),
      ...(textIn(body, 'view_locale') && { view_locale: textIn(body, 'view_locale') }),
      client_updated_at: new Date(requiredText(body, 'client_updated_at')).toISOString(),
    }
    requiredText(body, 'device_id')
    const former = ownBooks.placeOf(account, book.id)
    const applied = !former || former.client_updated_at < place.client_updated_at
    if (applied) ownBooks.setPlace(account, book.id, place)
    return c.json({ applied, reading_state: applied ? place : former })
  })

  app.post(`${root}/books/:bookId/reading-segments`, async (c) => {
    ownBooks.required(requiredAccount(c, state), c.req.param('bookId'))
    requiredText(await bodyOf(c), 'unit_id')
    return c.json({ recorded: true })
  })
}
