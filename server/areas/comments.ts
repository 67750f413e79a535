import { commentAnswer, firstOf, ownPost, replyAnswer, requiredPost, submissionAnswer } from '../answers/posts'
import type { Area } from '../area'
import { paragraphIdOf } from '../library/chapter'
import { chapterOf } from '../library/library'
import { writtenText } from '../moderation'
import { type Post, type PostKind, postKinds } from '../posts'
import { Refusal } from '../refusal'
import { accountOf, bodyOf, requiredAccount, requiredText, textIn } from '../request'

const kinds = ['paragraph_comment', 'chapter_comment'] as const

/** What readers write beside paragraphs and below chapters. */
export const commentsArea: Area = (app, state) => {
  const { posts } = state

  app.get('/api/v1/reader/works/:workId/paragraph-comments', (c) => {
    const chapterId = c.req.query('chapter_id') ?? ''
    const paragraphId = c.req.query('paragraph_id')
    const isWanted = ({ paragraphIndex = -1 }: Post) =>
      !paragraphId || paragraphIdOf(chapterId, paragraphIndex) === paragraphId
    const newest = posts.under('paragraph_comment', chapterId, accountOf(c, state)).filter(isWanted)
    const isHot = c.req.query('sort') === 'hot'
    const sorted = isHot ? [...newest].sort((a, b) => posts.likesOf(b) - posts.likesOf(a)) : newest
    return c.json(sorted.map((post) => commentAnswer(c, state, post)))
  })

  app.get('/api/v1/reader/works/:workId/chapter-comments', (c) => {
    const comments = posts.under('chapter_comment', c.req.query('chapter_id') ?? '', accountOf(c, state))
    return c.json(comments.map((post) => commentAnswer(c, state, post)))
  })

  for (const kind of kinds) {
    const path = `/api/v1/reader/${kind.replace('_', '-')}s`

    app.post(path, async (c) => {
      const account = requiredAccount(c, state)
      const body = await bodyOf(c)
      const place = requiredText(body, 'chapter_id')
      const paragraphs = chapterOf(place)?.entry.read()?.paragraphs
      if (!paragraphs) throw new Refusal(404, 'not_found')
      const paragraphIndex = kind === 'paragraph_comment' ? Number(body.paragraph_index) : undefined
      if (paragraphIndex !== undefined && !paragraphs[paragraphIndex]) {
        throw new Refusal(400, 'invalid_value', { field: 'paragraph_index' })
      }
      const post = posts.add(account, { kind, place, paragraphIndex, body: writtenText(body) })
      return c.json(commentAnswer(c, state, post), 201)
    })

    app.put(`${path}/:id`, async (c) => {
      const post = ownPost(state, requiredAccount(c, state), c.req.param('id'), kind)
      const edited = posts.edit(post, writtenText(await bodyOf(c)))
      return c.json(edited.parentId ? replyAnswer(c, state, edited) : commentAnswer(c, state, edited))
    })

    app.delete(`${path}/:id`, (c) => {
      posts.remove(ownPost(state, requiredAccount(c, state), c.req.param('id'), kind))
      return c.body(null, 204)
    })

    app.post(`${path}/:id/like`, async (c) => {
      const account = requiredAccount(c, state)
      const post = requiredPost(state, c.req.param('id'), kind)
      posts.setLiked(account, post, (await bodyOf(c)).liked === true)
      return c.json(commentAnswer(c, state, post))
    })

    app.get(`${path}/:id/replies`, (c) => {
      const replies = posts.repliesTo(requiredPost(state, c.req.param('id'), kind), accountOf(c, state))
      return c.json(replies.map((reply) => replyAnswer(c, state, reply)))
    })

    app.post(`${path}/:id/replies`, async (c) => {
      const account = requiredAccount(c, state)
      const { id: parentId, place, paragraphIndex } = requiredPost(state, c.req.param('id'), kind)
      const body = await bodyOf(c)
      const replyToId = textIn(body, 'reply_to_reply_id') || undefined
      const reply = posts.add(account, { kind, place, paragraphIndex, parentId, replyToId, body: writtenText(body) })
      return c.json(replyAnswer(c, state, reply), 201)
    })
  }

  /** What the reader wrote and nobody else sees yet. */
  app.get('/api/v1/reader/comment-submissions', (c) => {
    const account = requiredAccount(c, state)
    const kind = requiredKind(c.req.query('target_type'))
    const { work_id: workId, chapter_id: chapterId, collection_id: collectionId } = c.req.query()
    const held = posts.heldBack(account, kind, chapterId ?? collectionId ?? workId)
    return c.json({ items: firstOf(c, held).map(submissionAnswer) })
  })
}

function requiredKind(name: string | undefined): PostKind {
  const kind = postKinds.find((it) => it === name)
  if (!kind) throw new Refusal(400, 'invalid_value', { field: 'target_type' })
  return kind
}
