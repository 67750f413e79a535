import type { Context } from 'hono'
import { coversOf, ownerLabel, visibleBooklists } from '../answers/booklists'
import { writerOf } from '../answers/users'
import { originOf } from '../answers/works'
import type { Area } from '../area'
import { chapterTitleFor, titleFor } from '../editions'
import { chapterOf, workOf } from '../library/library'
import { mediaAddress } from '../library/media'
import { limitOf } from '../paging'
import type { Post, PostKind } from '../posts'
import { accountOf, requiredAccount } from '../request'

const kinds: Readonly<Partial<Record<PostKind, string>>> = {
  chapter_comment: 'chapter_comment',
  paragraph_comment: 'paragraph_comment',
  work_comment: 'work_review',
  collection_discussion_post: 'collection_discussion_post',
}

/** Everything that a reader likes, in one list. */
export const likesArea: Area = (app, state) => {
  function place(c: Context, { kind, place: id, paragraphIndex }: Post) {
    if (kind === 'collection_discussion_post') {
      const list = visibleBooklists(state, accountOf(c, state)).find((it) => it.id === id)
      if (!list) return {}
      const { id: collection_id, title: collection_title } = list
      return {
        collection_id,
        collection_title,
        collection_covers: coversOf(c, list),
        curator: ownerLabel(c, state, list),
      }
    }
    const chapter = chapterOf(id)
    const work = chapter?.work ?? workOf(id)
    return {
      work_id: work?.id,
      work_title: work && titleFor(c, state, work),
      work_cover_url: work ? mediaAddress(originOf(c), 'covers', work.id) : null,
      chapter_id: chapter?.entry.id,
      chapter_title: chapter && chapterTitleFor(c, state, chapter.work, chapter.entry),
      paragraph_index: paragraphIndex ?? null,
    }
  }

  app.get('/api/v1/reader/liked-content', (c) => {
    const account = requiredAccount(c, state)
    const liked = state.posts.likedBy(account).filter(({ post }) => kinds[post.kind])
    const items = liked.slice(0, limitOf(c, 100)).map(({ post, likedAt }) => ({
      kind: kinds[post.kind],
      id: post.id,
      ...writerOf(c, state, post.userId),
      body: post.body,
      source_locale: post.locale,
      rating: post.stars ?? null,
      like_count: state.posts.likesOf(post),
      liked: true,
      reply_count: state.posts.repliesTo(post, account).length,
      created_at: post.createdAt,
      liked_at: likedAt,
      ...place(c, post),
    }))
    return c.json({ items })
  })
}
