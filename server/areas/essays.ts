import type { Account } from '../accounts'
import { essayCard, essayComment, essayDetail, essayImage, requiredEssay, visibleEssays } from '../answers/essays'
import { ownPost, requiredPost } from '../answers/posts'
import type { Area } from '../area'
import type { Block, Essay } from '../library/essays'
import { reviewStateOf, writtenText } from '../moderation'
import { pageOf } from '../paging'
import type { PerAccount } from '../per-account'
import { Refusal } from '../refusal'
import { accountOf, type Body, bodyOf, requiredAccount, textIn } from '../request'

const kind = 'essay_comment'
const path = '/api/v1/reader/essays'
const idOf = ({ id }: { readonly id: string }) => id

export const essaysArea: Area = (app, state) => {
  const cards = (c: Parameters<typeof essayCard>[0], essays: readonly Essay[]) => {
    const { items, next_cursor } = pageOf(c, essays, idOf)
    return { items: items.map((essay) => essayCard(c, state, essay)), next_cursor }
  }

  const blockIn = (block: Body): Block => {
    if (block.type === 'text') return { type: 'text', text: textIn(block, 'text').trim() }
    const imageId = textIn(block, 'image_id')
    if (!essayImage(state, imageId)) throw new Refusal(400, 'invalid_value', { field: 'image_id' })
    return { type: 'image', imageId }
  }

  function writtenIn(body: Body) {
    const blocks = (Array.isArray(body.blocks) ? (body.blocks as readonly Body[]) : []).map(blockIn)
    const title = textIn(body, 'title').trim() || null
    const text = blocks.flatMap((block) => (block.type === 'text' ? block.text : [])).join('')
    if (text === '') throw new Refusal(400, 'field_required', { field: 'blocks' })
    if ([...text].length > 5000) throw new Refusal(400, 'value_too_long', { field: 'blocks' })
    const outcome = reviewStateOf(`${title} ${text}`)
    const status: Essay['status'] = outcome === 'published' ? 'visible' : outcome
    return { title, blocks, topics: Array.isArray(body.topics) ? body.topics.map(String) : [], status }
  }

  const ownEssay = (essay: Essay, { userId }: Account): Essay => {
    if (essay.userId !== userId) throw new Refusal(403, 'forbidden')
    return essay
  }

  app.get(`${path}/favorites`, (c) => {
    const kept = state.favoriteEssays.of(requiredAccount(c, state))
    return c.json(
      cards(
        c,
        visibleEssays(c, state).filter(({ id }) => kept.includes(id)),
      ),
    )
  })

  app.get('/api/v1/reader/users/:userId/essays', (c) =>
    c.json(
      cards(
        c,
        visibleEssays(c, state).filter(({ userId }) => userId === c.req.param('userId')),
      ),
    ),
  )

  app.get('/api/v1/reader/topics/:topic/essays', (c) => {
    const key = c.req.param('topic')
    const essays = visibleEssays(c, state).filter(({ topics }) => topics.includes(key))
    if (essays.length === 0) throw new Refusal(404, 'not_found')
    return c.json({ topic: { key, display_name: key, essay_count: essays.length }, ...cards(c, essays) })
  })

  app.get(`${path}/:id`, (c) => c.json(essayDetail(c, state, requiredEssay(c, state, c.req.param('id')))))

  app.post(path, async (c) => {
    const { userId } = requiredAccount(c, state)
    const made = { id: crypto.randomUUID(), userId, createdAt: new Date().toISOString(), editedAt: null }
    const essay: Essay = { ...made, ...writtenIn(await bodyOf(c)), likes: 0, favorites: 0 }
    state.setEssays([essay, ...state.essays()])
    return c.json(essayDetail(c, state, essay), 201)
  })

  app.patch(`${path}/:id`, async (c) => {
    const former = ownEssay(requiredEssay(c, state, c.req.param('id')), requiredAccount(c, state))
    const essay = { ...former, ...writtenIn(await bodyOf(c)), editedAt: new Date().toISOString() }
    state.setEssays(state.essays().map((it) => (it.id === essay.id ? essay : it)))
    return c.json(essayDetail(c, state, essay))
  })

  app.delete(`${path}/:id`, (c) => {
    const { id } = ownEssay(requiredEssay(c, state, c.req.param('id')), requiredAccount(c, state))
    state.setEssays(state.essays().filter((essay) => essay.id !== id))
    return c.body(null, 204)
  })

  const mark = (marked: PerAccount<readonly string[]>, account: Account, id: string, isOn: boolean) => {
    const others = marked.of(account).filter((it) => it !== id)
    marked.set(account, isOn ? [id, ...others] : others)
  }

  app.on(['PUT', 'DELETE'], `${path}/:id/like`, (c) => {
    const essay = requiredEssay(c, state, c.req.param('id'))
    mark(state.likedEssays, requiredAccount(c, state), essay.id, c.req.method === 'PUT')
    const { liked, like_count } = essayDetail(c, state, essay)
    return c.json({ liked, like_count })
  })

  app.on(['PUT', 'DELETE'], `${path}/:id/favorite`, (c) => {
    const essay = requiredEssay(c, state, c.req.param('id'))
    mark(state.favoriteEssays, requiredAccount(c, state), essay.id, c.req.method === 'PUT')
    const { favorited, favorite_count } = essayDetail(c, state, essay)
    return c.json({ favorited, favorite_count })
  })

  app.get(`${path}/:id/comments`, (c) => {
    const comments = state.posts.under(kind, requiredEssay(c, state, c.req.param('id')).id, accountOf(c, state))
    const { items, next_cursor } = pageOf(c, comments, idOf)
    return c.json({ items: items.map((post) => essayComment(c, state, post)), next_cursor })
  })

  app.get(`${path}/:id/comments/:commentId/replies`, (c) => {
    const comment = requiredPost(state, c.req.param('commentId'), kind)
    const { items, next_cursor } = pageOf(c, state.posts.repliesTo(comment, accountOf(c, state)), idOf)
    return c.json({ items: items.map((post) => essayComment(c, state, post)), next_cursor })
  })

  app.post(`${path}/:id/comments`, async (c) => {
    const account = requiredAccount(c, state)
    const { id: place } = requiredEssay(c, state, c.req.param('id'))
    const body = await bodyOf(c)
    const parentId = textIn(body, 'parent_comment_id') || undefined
    const replyToId = textIn(body, 'reply_to_comment_id') || undefined
    if (parentId) requiredPost(state, parentId, kind)
    const post = state.posts.add(account, { kind, place, parentId, replyToId, body: writtenText(body, 'body', 2000) })
    return c.json(essayComment(c, state, post), 201)
  })

  app.delete(`${path}/:id/comments/:commentId`, (c) => {
    state.posts.remove(ownPost(state, requiredAccount(c, state), c.req.param('commentId'), kind))
    return c.body(null, 204)
  })

  app.post('/api/v1/reader/essay-images', async (c) => {
    requiredAccount(c, state)
    const type = c.req.header('content-type') ?? ''
    const bytes = new Uint8Array(await c.req.arrayBuffer())
    if (!/^image\/(jpeg|png|webp)$/.test(type) || bytes.length === 0) throw new Refusal(400, 'invalid_value')
    const id = crypto.randomUUID()
    state.essayImages.set(id, { type, bytes })
    const url = `${new URL(c.req.url).origin}/api/v1/reader/essay-images/${id}`
    return c.json({ image_id: id, url, width: null, height: null }, 201)
  })

  app.get('/api/v1/reader/essay-images/:id', (c) => {
    const image = essayImage(state, c.req.param('id'))
    if (!image) throw new Refusal(404, 'not_found')
    return c.body(image.bytes, 200, { 'content-type': image.type })
  })
}
