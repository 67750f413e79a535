import type { Context } from 'hono'
import type { Account } from '../accounts'
import { canManage, levelIn, managedBooklist, requiredBooklist } from '../answers/booklists'
import { ownPost, requiredPost } from '../answers/posts'
import { userOf } from '../answers/users'
import type { Area } from '../area'
import type { Booklist } from '../library/booklists'
import { writtenText } from '../moderation'
import { limitOf, pageOf } from '../paging'
import type { Post } from '../posts'
import { Refusal } from '../refusal'
import { accountOf, bodyOf, requiredAccount, textIn } from '../request'
import type { State } from '../state'

const kind = 'collection_discussion_post'

export function discussionPost(c: Context, state: State, post: Post): object {
  const account = accountOf(c, state)
  const writer = userOf(c, state, post.userId)
  const answered = post.replyToId ? state.posts.byId(post.replyToId) : null
  const replies = post.parentId ? [] : state.posts.repliesTo(post, account)
  return {
    id: post.id,
    collection_id: post.place,
    has_title: post.hasTitle === true,
    member_level: levelIn(post.place, post.userId),
    parent_post_id: post.parentId ?? null,
    reply_to_post_id: post.replyToId ?? null,
    reply_to_user_id: answered?.userId ?? null,
    reply_to_user: answered ? (userOf(c, state, answered.userId)?.display_name ?? null) : null,
    reply_preview: replies.slice(0, 2).map((reply) => discussionPost(c, state, reply)),
    user: writer?.display_name ?? '',
    user_id: post.userId,
    avatar_url: writer?.avatar_url ?? null,
    body: post.body,
    source_body: post.body,
    source_locale: post.locale,
    like_count: state.posts.likesOf(post),
    reply_count: replies.length,
    liked: state.posts.isLikedBy(account, post),
    created_at: post.createdAt,
    edited_at: post.editedAt ?? null,
    status: post.status,
  }
}

/** The talk below a booklist, among those who have joined it. */
export const discussionsArea: Area = (app, state) => {
  const { posts } = state
  const path = '/api/v1/reader/collections/:id/discussion'

  const isMember = (account: Account, list: Booklist) =>
    canManage(list, account) || state.memberships.of(account).includes(list.id)

  /** Whoever writes or likes has joined a discussion that is open. */
  function speakerIn(c: Context, list: Booklist): Account {
    const account = requiredAccount(c, state)
    if (['not_open', 'pending', 'rejected'].includes(list.discussion)) {
      throw new Refusal(409, 'collection_discussion_not_open')
    }
    if (list.discussion !== 'open') throw new Refusal(409, 'collection_discussion_closed')
    if (!isMember(account, list)) throw new Refusal(403, 'collection_discussion_join_required')
    return account
  }

  app.get('/api/v1/reader/collections/:id/membership', (c) => {
    const account = requiredAccount(c, state)
    const list = requiredBooklist(c, state, c.req.param('id'))
    const member = isMember(account, list)
    return c.json({ member, level: member ? levelIn(list.id, account.userId) : null, join_required: !member })
  })

  app.on(['POST', 'DELETE'], '/api/v1/reader/collections/:id/membership', (c) => {
    const account = requiredAccount(c, state)
    const list = requiredBooklist(c, state, c.req.param('id'))
    if (list.discussion !== 'open') throw new Refusal(409, 'collection_discussion_not_open')
    const others = state.memberships.of(account).filter((id) => id !== list.id)
    state.memberships.set(account, c.req.method === 'POST' ? [list.id, ...others] : others)
    const member = isMember(account, list)
    return c.json({ member, level: member ? levelIn(list.id, account.userId) : null, join_required: !member })
  })

  app.get(path, (c) => {
    const list = requiredBooklist(c, state, c.req.param('id'))
    const account = accountOf(c, state)
    const wanted = c.req.query('post_id')
    const newest = posts.under(kind, list.id, account).filter(({ id }) => !wanted || id === wanted)
    const sorted = [...newest].sort(orderOf(c.req.query('sort')))
    const { items, next_cursor } = pageOf(c, sorted, ({ id }) => id)
    const highlights = {
      rules_text: list.rules || null,
      pinned_post_id: list.pinnedPostId,
      can_edit: canManage(list, account),
    }
    return c.json({ items: items.map((post) => discussionPost(c, state, post)), next_cursor, highlights })
  })

  const lastWord = (post: Post) => posts.repliesTo(post, null).at(-1)?.createdAt ?? post.createdAt

  function orderOf(sort = 'composite'): (a: Post, b: Post) => number {
    if (sort === 'likes') return (a, b) => posts.likesOf(b) - posts.likesOf(a)
    if (sort === 'active') return (a, b) => lastWord(b).localeCompare(lastWord(a))
    if (sort === 'active_asc') return (a, b) => lastWord(a).localeCompare(lastWord(b))
    const weight = (post: Post) => posts.likesOf(post) + 3 * posts.repliesTo(post, null).length
    return (a, b) => weight(b) - weight(a)
  }

  app.post(path, async (c) => {
    const list = requiredBooklist(c, state, c.req.param('id'))
    const account = speakerIn(c, list)
    const body = await bodyOf(c)
    const post = { kind, place: list.id, body: writtenText(body), hasTitle: body.has_title === true } as const
    return c.json(discussionPost(c, state, posts.add(account, post)), 201)
  })

  app.put(`${path}/rules`, async (c) => {
    const list = managedBooklist(c, state, c.req.param('id'))
    const rules = textIn(await bodyOf(c), 'rules_text')
    state.setBooklists(state.booklists().map((it) => (it === list ? { ...it, rules } : it)))
    return c.json({ rules_text: rules })
  })

  app.on(['PUT', 'DELETE'], `${path}/pin/:postId`, (c) => {
    const list = managedBooklist(c, state, c.req.param('id'))
    const pinnedPostId = c.req.method === 'PUT' ? requiredPost(state, c.req.param('postId'), kind).id : null
    state.setBooklists(state.booklists().map((it) => (it === list ? { ...it, pinnedPostId } : it)))
    return c.json({ pinned_post_id: pinnedPostId })
  })

  app.put(`${path}/:postId`, async (c) => {
    speakerIn(c, requiredBooklist(c, state, c.req.param('id')))
    const post = ownPost(state, requiredAccount(c, state), c.req.param('postId'), kind)
    return c.json(discussionPost(c, state, posts.edit(post, writtenText(await bodyOf(c)))))
  })

  app.delete(`${path}/:postId`, (c) => {
    posts.remove(ownPost(state, requiredAccount(c, state), c.req.param('postId'), kind))
    return c.body(null, 204)
  })

  app.post(`${path}/:postId/like`, (c) => {
    const account = speakerIn(c, requiredBooklist(c, state, c.req.param('id')))
    const post = requiredPost(state, c.req.param('postId'), kind)
    posts.setLiked(account, post, !posts.isLikedBy(account, post))
    return c.json(discussionPost(c, state, post))
  })

  app.get(`${path}/:postId/replies`, (c) => {
    const post = requiredPost(state, c.req.param('postId'), kind)
    const account = accountOf(c, state)
    if (account) {
      const others = state.viewedPosts.of(account).filter(({ id }) => id !== post.id)
      state.viewedPosts.set(account, [{ id: post.id, at: new Date().toISOString() }, ...others])
    }
    const replies = posts.repliesTo(post, account)
    // The first page is as long as it takes to hold the reply that is asked for.
    const wanted = replies.findIndex(({ id }) => id === c.req.query('reply_id'))
    const { items, next_cursor } = pageOf(c, replies, (reply) => reply.id, Math.max(limitOf(c), wanted + 1))
    return c.json({ items: items.map((reply) => discussionPost(c, state, reply)), next_cursor })
  })

  app.post(`${path}/:postId/replies`, async (c) => {
    const list = requiredBooklist(c, state, c.req.param('id'))
    const account = speakerIn(c, list)
    const { id: parentId } = requiredPost(state, c.req.param('postId'), kind)
    const body = await bodyOf(c)
    const replyToId = textIn(body, 'reply_to_post_id') || undefined
    const reply = posts.add(account, { kind, place: list.id, parentId, replyToId, body: writtenText(body) })
    return c.json(discussionPost(c, state, reply), 201)
  })
}
