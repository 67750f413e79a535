import type { Area } from '../area'
import { chapterOf } from '../library/library'
import { limitOf, pageOf } from '../paging'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, textIn } from '../request'

/** A marked place: in a chapter, or the chapter as a whole. */
export interface Bookmark {
  readonly bookmark_id: string
  readonly anchor_kind: 'chapter_heading' | 'position'
  readonly chapter_id: string
  readonly locale: string
  readonly created_at: string
  readonly position: object | null
}

function answer(bookmark: Bookmark) {
  const place = chapterOf(bookmark.chapter_id)
  return {
    ...bookmark,
    work_id: place?.work.id ?? '',
    work_title: place?.work.title ?? '',
    chapter_title: place?.entry.title ?? '',
    chapter_no: place?.entry.no ?? 0,
    available: place !== null && place.work.access !== 'withdrawn',
  }
}

export const bookmarksArea: Area = (app, state) => {
  app.get('/api/v1/reader/bookmarks', (c) => {
    const workId = c.req.query('work_id')
    const all = state.bookmarks.of(requiredAccount(c, state)).map(answer)
    const wanted = all.filter(
      ({ work_id, anchor_kind }) =>
        (!workId || work_id === workId) && (c.req.query('include_positions') || anchor_kind === 'chapter_heading'),
    )
    return c.json(pageOf(c, wanted, ({ bookmark_id }) => bookmark_id, limitOf(c, 100)))
  })

  app.put('/api/v1/reader/bookmarks/:chapterId', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const made = newBookmark(c.req.param('chapterId'), body)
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
    return c.json(answer(former ?? made), former ? 200 : 201)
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
