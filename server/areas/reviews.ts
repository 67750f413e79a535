import { ownPost, replyAnswer, requiredPost, reviewAnswer } from '../answers/posts'
import type { Area } from '../area'
import { writtenText } from '../moderation'
import { limitOf } from '../paging'
import type { Post } from '../posts'
import { Refusal } from '../refusal'
import { accountOf, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import { requiredWork } from './works'

const kind = 'work_comment'

/** What readers say of a whole work. */
export const reviewsArea: Area = (app, state) => {
  const { posts } = state

  app.get('/api/v1/reader/works/:workId/reviews', (c) => {
    const work = requiredWork(c.req.param('workId'))
    const account = accountOf(c, state)
    const reviews = posts.under(kind, work.id, account)
    const sorted = [...reviews].sort((a, b) => posts.likesOf(b) - posts.likesOf(a))
    const own = reviews.find(({ userId }) => userId === account?.userId)
    const rating = account && state.ratings.of(account).find(({ workId }) => workId === work.id)
    return c.json({
      total: reviews.length,
      sort: 'helpful',
      items: sorted.slice(0, limitOf(c)).map((post) => reviewAnswer(c, state, post)),
      my_rating: rating?.stars ?? null,
      my_review: own ? reviewAnswer(c, state, own) : null,
    })
  })

  app.post('/api/v1/reader/work-comments', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const { id: place } = requiredWork(requiredText(body, 'work_id'))
    const isFormer = (post: Post) => post.userId === account.userId && post.place === place && !post.parentId
    if (posts.of(kind).some(isFormer)) throw new Refusal(409, 'conflict')
    return c.json(reviewAnswer(c, state, posts.add(account, { kind, place, body: writtenText(body) })), 201)
  })

  app.put('/api/v1/reader/work-comments/:id', async (c) => {
    const post = ownPost(state, requiredAccount(c, state), c.req.param('id'), kind)
    const edited = posts.edit(post, writtenText(await bodyOf(c)))
    return c.json(edited.parentId ? replyAnswer(c, state, edited) : reviewAnswer(c, state, edited))
  })

  app.delete('/api/v1/reader/work-comments/:id', (c) => {
    posts.remove(ownPost(state, requiredAccount(c, state), c.req.param('id'), kind))
    return c.body(null, 204)
  })

  app.put('/api/v1/reader/works/:workId/reviews/:id/like', async (c) => {
    const account = requiredAccount(c, state)
    const post = requiredPost(state, c.req.param('id'), kind)
    const liked = (await bodyOf(c)).liked === true
    posts.setLiked(account, post, liked)
    return c.json({ review_id: post.id, like_count: posts.likesOf(post), liked })
  })

  app.get('/api/v1/reader/works/:workId/reviews/:id/replies', (c) => {
    const replies = posts.repliesTo(requiredPost(state, c.req.param('id'), kind), accountOf(c, state))
    return c.json(replies.map((reply) => replyAnswer(c, state, reply)))
  })

  app.post('/api/v1/reader/works/:workId/reviews/:id/replies', async (c) => {
    const account = requiredAccount(c, state)
    const { id: parentId, place } = requiredPost(state, c.req.param('id'), kind)
    const body = await bodyOf(c)
    const replyToId = textIn(body, 'reply_to_reply_id') || undefined
    return c.json(
      replyAnswer(c, state, posts.add(account, { kind, place, parentId, replyToId, body: writtenText(body) })),
      201,
    )
  })
}
