import { createHash } from 'node:crypto'
import type { Context } from 'hono'
import {
  commentAnswer,
  firstOf,
  ownPost,
  replyAnswer,
  requiredPost,
  reviewAnswer,
  submissionAnswer,
} from '../answers/posts'
import type { Area } from '../area'
import { writtenText } from '../moderation'
import type { OwnBook, Unit } from '../own-books/own-books'
import { limitOf } from '../paging'
import type { Post, PostKind } from '../posts'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, textIn } from '../request'
import type { State } from '../state'

const root = '/api/v1/reader/library/books/:bookId'
const kinds = ['paragraph_comment', 'chapter_comment', 'work_comment'] as const

/** What the readers of a shared book say to each other. Nobody else sees it, nor is it counted anywhere. */
export const ownBookCircleArea: Area = (app, whole) => {
  // The same answers as for what is said of works, out of other posts and ratings.
  const state: State = Object.create(whole, {
    posts: { value: whole.circle.posts },
    ratings: { value: whole.circle.ratings },
  })
  const { posts } = state

  const requiredBook = (c: Context): OwnBook =>
    state.ownBooks.required(requiredAccount(c, state), c.req.param('bookId') ?? '')
  const requiredUnit = (c: Context): Unit => {
    const { bookId = '', unitId = '' } = c.req.param()
    return state.ownBooks.requiredUnit(requiredAccount(c, state), bookId, unitId)
  }
  /** A comment, a reply or a review of this book. */
  const requiredComment = (c: Context, isOwn = false): Post => {
    const { id, units } = requiredBook(c)
    const post = posts.byId(c.req.param('commentId') ?? '')
    const isOfBook = post && (post.place === id || units.some((unit) => unit.id === post.place))
    if (!isOfBook) throw new Refusal(404, 'personal_library_comment_not_found')
    return isOwn
      ? ownPost(state, requiredAccount(c, state), post.id, post.kind)
      : requiredPost(state, post.id, post.kind)
  }
  const under = (c: Context, kind: PostKind, place: string) => posts.under(kind, place, requiredAccount(c, state))

  app.get(`${root}/units/:unitId/comment-counts`, (c) => {
    const { id } = requiredUnit(c)
    const counts = new Map<number, number>()
    for (const { paragraphIndex = 0 } of under(c, 'paragraph_comment', id)) {
      counts.set(paragraphIndex, (counts.get(paragraphIndex) ?? 0) + 1)
    }
    return c.json({
      unit_comment_count: under(c, 'chapter_comment', id).length,
      paragraphs: [...counts].map(([paragraph_index, count]) => ({ paragraph_index, count })),
    })
  })

  app.get(`${root}/units/:unitId/paragraph-comments`, (c) => {
    const wanted = c.req.query('paragraph_index')
    const comments = under(c, 'paragraph_comment', requiredUnit(c).id).filter(
      ({ paragraphIndex }) => wanted === undefined || paragraphIndex === Number(wanted),
    )
    const sorted =
      c.req.query('sort') === 'hot' ? comments.toSorted((a, b) => posts.likesOf(b) - posts.likesOf(a)) : comments
    return c.json(sorted.map((post) => commentAnswer(c, state, post)))
  })

  app.post(`${root}/units/:unitId/paragraph-comments`, async (c) => {
    const unit = requiredUnit(c)
    const body = await bodyOf(c)
    const paragraphIndex = checkAnchor(unit, body)
    const post = { kind: 'paragraph_comment', place: unit.id, paragraphIndex, body: writtenText(body) } as const
    return c.json(commentAnswer(c, state, posts.add(requiredAccount(c, state), post)), 201)
  })

  app.get(`${root}/units/:unitId/comments`, (c) =>
    c.json(under(c, 'chapter_comment', requiredUnit(c).id).map((post) => commentAnswer(c, state, post))),
  )

  app.post(`${root}/units/:unitId/comments`, async (c) => {
    const { id: place } = requiredUnit(c)
    const post = { kind: 'chapter_comment', place, body: writtenText(await bodyOf(c)) } as const
    return c.json(commentAnswer(c, state, posts.add(requiredAccount(c, state), post)), 201)
  })

  app.get(`${root}/comments/:commentId/replies`, (c) => {
    const replies = posts.repliesTo(requiredComment(c), requiredAccount(c, state))
    return c.json(replies.map((reply) => replyAnswer(c, state, reply)))
  })

  app.post(`${root}/comments/:commentId/replies`, async (c) => {
    const { id: parentId, kind, place, paragraphIndex } = requiredComment(c)
    const body = await bodyOf(c)
    const replyToId = textIn(body, 'reply_to_reply_id') || undefined
    const reply = { kind, place, paragraphIndex, parentId, replyToId, body: writtenText(body) }
    return c.json(replyAnswer(c, state, posts.add(requiredAccount(c, state), reply)), 201)
  })

  app.put(`${root}/comments/:commentId`, async (c) => {
    const edited = posts.edit(requiredComment(c, true), writtenText(await bodyOf(c)))
    const { id: comment_id, status, editedAt: edited_at, locale: source_locale } = edited
    return c.json({ comment_id, status, edited_at, source_locale })
  })

  app.delete(`${root}/comments/:commentId`, (c) => {
    posts.remove(requiredComment(c, true))
    return c.body(null, 204)
  })

  app.put(`${root}/comments/:commentId/like`, async (c) => {
    const post = requiredComment(c)
    const liked = (await bodyOf(c)).liked === true
    posts.setLiked(requiredAccount(c, state), post, liked)
    return c.json({ comment_id: post.id, like_count: posts.likesOf(post), liked })
  })

  app.get(`${root}/comment-submissions`, (c) => {
    const { id, units } = requiredBook(c)
    const unitId = c.req.query('unit_id')
    const places = unitId ? [unitId] : [id, ...units.map((unit) => unit.id)]
    const held = kinds.flatMap((kind) => posts.heldBack(requiredAccount(c, state), kind))
    const wanted = held.filter(({ place }) => places.includes(place))
    const answers = firstOf(c, wanted).map((post) => ({
      ...submissionAnswer(post),
      paragraph_id: post.paragraphIndex === undefined ? null : paragraphIdOf(post.place, post.paragraphIndex),
    }))
    return c.json({ items: answers })
  })

  app.get(`${root}/reviews`, (c) => {
    const { id } = requiredBook(c)
    const account = requiredAccount(c, state)
    const reviews = under(c, 'work_comment', id)
    const own = reviews.find(({ userId }) => userId === account.userId)
    const stars = state.accounts
      .all()
      .flatMap((reader) => state.ratings.of(reader))
      .filter(({ workId }) => workId === id)
      .map((rating) => rating.stars)
    return c.json({
      total: reviews.length,
      sort: 'latest',
      items: reviews.slice(0, limitOf(c)).map((post) => reviewAnswer(c, state, post)),
      my_rating: state.ratings.of(account).find(({ workId }) => workId === id)?.stars ?? null,
      my_review: own ? reviewAnswer(c, state, own) : null,
      average_rating: stars.length > 0 ? stars.reduce((sum, it) => sum + it, 0) / stars.length : 0,
      rating_count: stars.length,
    })
  })

  app.post(`${root}/reviews`, async (c) => {
    const { id: place } = requiredBook(c)
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const isFormer = (post: Post) => post.userId === account.userId && post.place === place && !post.parentId
    if (posts.of('work_comment').some(isFormer)) throw new Refusal(409, 'conflict')
    const review = posts.add(account, { kind: 'work_comment', place, body: writtenText(body) })
    if (body.rating !== undefined) rate(c, place, body)
    return c.json(reviewAnswer(c, state, review), 201)
  })

  app.put(`${root}/rating`, async (c) => {
    const { id } = requiredBook(c)
    return c.json({ book_id: id, rating: rate(c, id, await bodyOf(c)) })
  })

  function rate(c: Context, workId: string, { rating: stars }: Body): number {
    if (typeof stars !== 'number' || stars < 1 || stars > 5)
      throw new Refusal(400, 'invalid_value', { field: 'rating' })
    const account = requiredAccount(c, state)
    const others = state.ratings.of(account).filter((it) => it.workId !== workId)
    state.ratings.set(account, [{ workId, stars, updatedAt: new Date().toISOString() }, ...others])
    return stars
  }
}

/** Units have no paragraphs of their own: each is named after its unit and its place. */
function paragraphIdOf(unitId: string, index: number): string {
  const bytes = createHash('md5').update(`${unitId}-${index}`).digest()
  bytes[6] = (bytes[6]! % 16) + 0x30
  bytes[8] = (bytes[8]! % 64) + 0x80
  return bytes.toString('hex').replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

/** The words that were commented have to be those of the text. */
function checkAnchor(unit: Unit, body: Body): number {
  const index = Number(body.paragraph_index)
  const text = unit.body.split('\n\n')[index]
  if (text === undefined) throw new Refusal(400, 'invalid_value', { field: 'paragraph_index' })
  const hash = createHash('sha256').update(text).digest('hex')
  if (textIn(body, 'paragraph_content_hash') !== hash) throw new Refusal(409, 'paragraph_content_hash_mismatch')
  const [start, end] = [Number(body.anchor_start_offset), Number(body.anchor_end_offset)]
  if (!(start >= 0 && start <= end && end <= text.length)) throw new Refusal(400, 'invalid_anchor_offset')
  return index
}
