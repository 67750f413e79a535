import { coversOf, ownerLabel, visibleBooklists } from '../answers/booklists'
import { writerOf } from '../answers/users'
import { originOf } from '../answers/works'
import type { Area } from '../area'
import { chapterTitleFor, titleFor } from '../editions'
import { chapterOf, workOf } from '../library/library'
import { mediaAddress } from '../library/media'
import { limitOf } from '../paging'
import { lengthOf, progressOf, type Reading } from '../readings'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText } from '../request'
import { weeklyStats } from './reading-week'

/** How far readers have come, and what they have looked at. */
export const readingArea: Area = (app, state) => {
  app.post('/api/v1/reader/progress', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    requiredText(body, 'work_id')
    const place = chapterOf(requiredText(body, 'chapter_id'))
    if (!place) throw new Refusal(404, 'not_found')
    const { offset, locale } = body
    if (typeof offset !== 'number' || offset < 0) throw new Refusal(400, 'invalid_value', { field: 'offset' })
    // Offsets count in the text that was read, which may be a translation.
    const text = (typeof locale === 'string' && place.entry.read(locale)) || place.entry.read()
    const share = Math.min(1, offset / Math.max(1, lengthOf(text)))
    const { id: workId } = place.work
    const reading: Reading = { workId, chapterId: place.entry.id, share, updatedAt: new Date().toISOString() }
    const others = state.readings.of(account).filter((other) => other.workId !== workId)
    state.readings.set(account, [reading, ...others])
    return c.json({ work_id: workId, chapter_id: place.entry.id, offset, progress_ratio: progressOf(reading) })
  })

  app.get('/api/v1/reader/reading-history', (c) => {
    const account = requiredAccount(c, state)
    const items = state.readings.of(account).flatMap((reading) => {
      const place = chapterOf(reading.chapterId)
      if (!place) return []
      const { work, entry } = place
      const { author, language: source_locale } = work
      const title = titleFor(c, state, work)
      const chapter_title = chapterTitleFor(c, state, work, entry)
      const chapter = { chapter_id: entry.id, chapter_no: entry.no, chapter_title }
      const progress = { progress_ratio: progressOf(reading), updated_at: reading.updatedAt }
      return { work_id: work.id, title, author, source_locale, ...chapter, ...progress }
    })
    return c.json({ locale: account.defaultLocale, items: items.slice(0, limitOf(c, 50)) })
  })

  app.get('/api/v1/reader/reading-stats/weekly', (c) => c.json(weeklyStats(c, state, requiredAccount(c, state))))

  app.get('/api/v1/reader/recently-viewed', (c) => {
    const account = requiredAccount(c, state)
    const items = state.viewedWorks.of(account).flatMap(({ id, at: last_seen_at }) => {
      const work = workOf(id)
      if (!work) return []
      const cover_url = mediaAddress(originOf(c), 'covers', id)
      const { author, language: source_locale } = work
      return { work_id: id, title: titleFor(c, state, work), author, source_locale, cover_url, last_seen_at }
    })
    return c.json({ items: items.slice(0, limitOf(c, 50)) })
  })

  app.delete('/api/v1/reader/recently-viewed', (c) => {
    state.viewedWorks.set(requiredAccount(c, state), [])
    return c.body(null, 204)
  })

  const discussions = '/api/v1/reader/recently-viewed/discussions'

  app.get(discussions, (c) => {
    const account = requiredAccount(c, state)
    const items = state.viewedPosts.of(account).flatMap(({ id, at: last_seen_at }) => {
      const post = state.posts.byId(id)
      const list = visibleBooklists(state, account).find((it) => it.id === post?.place)
      if (!post || !list) return []
      const { user_display_name: user, user_avatar_url: avatar_url } = writerOf(c, state, post.userId)
      return {
        id,
        collection_id: list.id,
        collection_title: list.title,
        collection_avatar_url: null,
        collection_covers: coversOf(c, list),
        curator: ownerLabel(c, state, list),
        user,
        avatar_url,
        body: post.body,
        like_count: state.posts.likesOf(post),
        reply_count: state.posts.repliesTo(post, account).length,
        created_at: post.createdAt,
        last_seen_at,
      }
    })
    return c.json({ items })
  })

  app.delete(discussions, (c) => {
    state.viewedPosts.set(requiredAccount(c, state), [])
    return c.body(null, 204)
  })

  app.delete(`${discussions}/:postId`, (c) => {
    const account = requiredAccount(c, state)
    const others = state.viewedPosts.of(account).filter(({ id }) => id !== c.req.param('postId'))
    state.viewedPosts.set(account, others)
    return c.body(null, 204)
  })

  app.delete('/api/v1/reader/recently-viewed/:workId', (c) => {
    const account = requiredAccount(c, state)
    const others = state.viewedWorks.of(account).filter(({ id }) => id !== c.req.param('workId'))
    state.viewedWorks.set(account, others)
    return c.body(null, 204)
  })
}
