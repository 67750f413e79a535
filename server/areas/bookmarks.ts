import type { Context } from 'hono'
import type { Account } from '../accounts'
import type { Area } from '../area'
import { chapterTitleFor, titleFor } from '../editions'
import { chapterOf } from '../library/library'
import { limitOf, pageOf } from '../paging'
import { PerAccount } from '../per-account'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, textIn } from '../request'
import type { State } from '../state'

/** A marked place: in a chapter, or the chapter as a whole. */
export interface Bookmark {
  readonly bookmark_id: string
  /** Empty for a whole chapter that was marked the older way. It may say as well where that was. */
  readonly anchor_kind: 'chapter_heading' | 'position' | ''
  readonly chapter_id: string
  readonly locale: string
  readonly created_at: string
  readonly position: object | null
}

/** The same in a unit of a book that a reader has brought. */
interface OwnBookmark {
  readonly personal_book_id: string
  readonly personal_unit_id: string
  readonly personal_position: object | null
  readonly created_at: string
}

function answer(c: Context, state: State, bookmark: Bookmark) {
  const place = chapterOf(bookmark.chapter_id)
  return {
    ...bookmark,
    work_id: place?.work.id ?? '',
    work_title: place ? titleFor(c, state, place.work) : '',
    chapter_title: place ? chapterTitleFor(c, state, place.work, place.entry) : '',
    chapter_no: place?.entry.no ?? 0,
    available: place !== null && place.work.access !== 'withdrawn',
  }
}

export const bookmarksArea: Area = (app, state) => {
  const ownBookmarks = new PerAccount<readonly OwnBookmark[]>(() => [])

  /** With the present titles of the books. */
  const ownAnswers = (account: Account) =>
    ownBookmarks.of(account).flatMap((bookmark) => {
      const book = state.ownBooks.of(account).find(({ id }) => id === bookmark.personal_book_id)
      const index = book?.units.findIndex(({ id }) => id === bookmark.personal_unit_id) ?? -1
      const { title: chapter_title = '' } = book?.units[index] ?? {}
      return book ? { ...bookmark, work_title: book.title, chapter_title, chapter_no: index + 1, bookmark_id: '' } : []
    })

  app.get('/api/v1/reader/bookmarks', (c) => {
    const workId = c.req.query('work_id')
    const account = requiredAccount(c, state)
    const own = c.req.query('include') === 'personal_library' ? ownAnswers(account) : []
    const all = state.bookmarks.of(account).map((it) => answer(c, state, it))
    const hasPositions = c.req.query('include_positions')
    const wanted = all.filter(
      ({ work_id, anchor_kind }) => (!workId || work_id === workId) && (hasPositions || anchor_kind !== 'position'),
    )
    const idOf = (it: (typeof wanted)[number] | (typeof own)[number]) =>
      'personal_unit_id' in it ? it.personal_unit_id : it.bookmark_id
    const page = pageOf(c, [...own, ...wanted], idOf, limitOf(c, 100))
    // Without positions each stands for its chapter, and has no name of its own.
    return c.json(hasPositions ? page : { ...page, items: page.items.map((it) => ({ ...it, bookmark_id: '' })) })
  })

  app.get('/api/v1/reader/library/books/:bookId/bookmarks', (c) => {
    const account = requiredAccount(c, state)
    const { id } = state.ownBooks.required(account, c.req.param('bookId'))
    const own = ownBookmarks.of(account).filter(({ personal_book_id }) => personal_book_id === id)
    return c.json({ items: own.map(({ personal_unit_id: unit_id }) => ({ unit_id, bookmarked: true })) })
  })

  app.put('/api/v1/reader/library/books/:bookId/units/:unitId/bookmark', async (c) => {
    const account = requiredAccount(c, state)
    const { bookId: personal_book_id, unitId: personal_unit_id } = c.req.param()
    state.ownBooks.requiredUnit(account, personal_book_id, personal_unit_id)
    const { bookmarked, position } = await bodyOf(c)
    const others = ownBookmarks.of(account).filter((it) => it.personal_unit_id !== personal_unit_id)
    const personal_position = typeof position === 'object' ? position : null
    const made = { personal_book_id, personal_unit_id, personal_position, created_at: new Date().toISOString() }
    ownBookmarks.set(account, bookmarked === true ? [made, ...others] : others)
    return c.json({ unit_id: personal_unit_id, bookmarked: bookmarked === true })
  })

  app.put('/api/v1/reader/bookmarks/:chapterId', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const made = { ...newBookmark(c.req.param('chapterId'), body), anchor_kind: '' } as const
    const others = state.bookmarks.of(account).filter(({ chapter_id }) => chapter_id !== made.chapter_id)
    const bookmarked = body.bookmarked === true
    state.bookmarks.set(account, bookmarked ? [made, ...others] : others)
    return c.json({ bookmarked, position: bookmarked ? made.position : null })
  })

  app.post('/api/v1/reader/bookmarks/:chapterId/positions', async (c) => {
    const account = requiredAccount(c, state)
    const made = newBookmark(c.req.param('chapterId'), await bodyOf(c))
    const own = state.bookmarks.of(account)
    const isSame = (it: Bookmark) =>
      it.chapter_id === made.chapter_id && JSON.stringify(it.position) === JSON.stringify(made.position)
    const former = own.find(isSame)
    if (!former) state.bookmarks.set(account, [made, ...own])
    return c.json(answer(c, state, former ?? made), former ? 200 : 201)
  })

  app.delete('/api/v1/reader/bookmarks/:chapterId/positions/:id', (c) => {
    const account = requiredAccount(c, state)
    const others = state.bookmarks.of(account).filter(({ bookmark_id }) => bookmark_id !== c.req.param('id'))
    state.bookmarks.set(account, others)
    return c.body(null, 204)
  })
}

function newBookmark(chapterId: string, body: Body): Bookmark {
  const place = chapterOf(chapterId)
  if (!place) throw new Refusal(404, 'not_found')
  const position = typeof body.position === 'object' ? body.position : null
  return {
    bookmark_id: crypto.randomUUID(),
    anchor_kind: position ? 'position' : 'chapter_heading',
    chapter_id: place.entry.id,
    locale: textIn(body, 'locale') || place.work.language,
    created_at: new Date().toISOString(),
    position,
  }
}
