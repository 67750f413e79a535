import {
  booklistCard,
  booklistDetail,
  canManage,
  isSubscribed,
  managedBooklist,
  requiredBooklist,
  visibleBooklists,
} from '../answers/booklists'
import type { Area } from '../area'
import { type Booklist, newBooklist } from '../library/booklists'
import { idOf } from '../library/ids'
import { workOf } from '../library/library'
import { personOf } from '../library/people'
import { writtenText } from '../moderation'
import { limitOf, pageOf } from '../paging'
import { Refusal } from '../refusal'
import { accountOf, type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import { requiredWork } from './works'

/** Some screens know a booklist by another id than its collection. */
const booklistIdOf = ({ id }: Booklist) => idOf('list', id)

const booksIn = (body: Body, former: Booklist['books'] = []): Booklist['books'] => {
  if (!Array.isArray(body.books)) return former
  return (body.books as readonly Body[]).map((book) => {
    // Withdrawn works are accepted: lists made earlier hold them, and so do the shelves from which new ones are made.
    const workId = workOf(requiredText(book, 'work_id'))?.id
    if (!workId) throw new Refusal(404, 'not_found')
    return former.find((it) => it.workId === workId) ?? { workId, reason: null }
  })
}

function changeOf({ books: former, latestChange }: Booklist, books: Booklist['books']): Booklist['latestChange'] {
  const isIn = (list: Booklist['books']) => (book: Booklist['books'][number]) =>
    list.some(({ workId }) => workId === book.workId)
  const added = books.filter((book) => !isIn(former)(book)).map(({ workId }) => workId)
  const removed = former.filter((book) => !isIn(books)(book)).length
  return added.length + removed > 0 ? { added, removed, at: new Date().toISOString() } : latestChange
}

export const booklistsArea: Area = (app, state) => {
  const change = (list: Booklist, changes: Partial<Booklist>) =>
    state.setBooklists(state.booklists().map((it) => (it.id === list.id ? { ...it, ...changes } : it)))

  app.get('/api/v1/reader/collections', (c) => {
    const categoryKey = c.req.query('category_key') ?? null
    const isWanted = ({ books, visibility, ownerId }: Booklist) =>
      visibility === 'public' &&
      (books.length > 0 || ownerId === null) &&
      (!categoryKey || books.some(({ workId }) => requiredWork(workId).genres.includes(categoryKey)))
    const wanted = state.booklists().filter(isWanted)
    const { items, next_cursor } = pageOf(
      c,
      wanted.sort((a, b) => b.subscribers - a.subscribers),
      ({ id }) => id,
    )
    return c.json({
      locale: 'zh-Hans',
      category_key: categoryKey,
      items: items.map((list) => booklistCard(c, state, list)),
      next_cursor,
    })
  })

  app.get('/api/v1/reader/collections/mine', (c) => {
    const account = requiredAccount(c, state)
    const own = state.booklists().filter(({ ownerId }) => ownerId === account.userId)
    return c.json({ locale: 'zh-Hans', items: own.map((list) => booklistCard(c, state, list)), next_cursor: null })
  })

  app.get('/api/v1/reader/collections/subscriptions', (c) => {
    const account = requiredAccount(c, state)
    const followed = visibleBooklists(state, account).filter((list) => isSubscribed(state, account, list))
    return c.json({ items: followed.slice(0, limitOf(c, 50)).map((list) => booklistCard(c, state, list)) })
  })

  app.get('/api/v1/reader/collections/:id', (c) =>
    c.json(booklistDetail(c, state, requiredBooklist(c, state, c.req.param('id')))),
  )

  app.put('/api/v1/reader/collections/:id', async (c) => {
    const list = managedBooklist(c, state, c.req.param('id'))
    const body = await bodyOf(c)
    const { visibility, tags } = body
    if (visibility !== undefined && visibility !== 'public' && visibility !== 'private') {
      throw new Refusal(400, 'invalid_value', { field: 'visibility' })
    }
    const books = booksIn(body, list.books)
    change(list, {
      latestChange: changeOf(list, books),
      title: 'title' in body ? writtenText(body, 'title', 100) : list.title,
      description: 'description' in body ? textIn(body, 'description') : list.description,
      tags: Array.isArray(tags) ? tags.map(String) : list.tags,
      visibility: visibility ?? list.visibility,
      books,
      updatedAt: new Date().toISOString(),
    })
    return c.json(booklistDetail(c, state, requiredBooklist(c, state, list.id)))
  })

  app.delete('/api/v1/reader/collections/:id', (c) => {
    const list = managedBooklist(c, state, c.req.param('id'))
    if (list.ownerId !== requiredAccount(c, state).userId) throw new Refusal(403, 'forbidden')
    state.setBooklists(state.booklists().filter(({ id }) => id !== list.id))
    return c.body(null, 204)
  })

  app.on(['PUT', 'DELETE'], '/api/v1/reader/subscriptions/collections/:id', (c) => {
    const account = requiredAccount(c, state)
    const { id } = requiredBooklist(c, state, c.req.param('id'))
    const others = state.subscriptions.of(account).filter((it) => it !== id)
    const subscribed = c.req.method === 'PUT'
    state.subscriptions.set(account, subscribed ? [id, ...others] : others)
    return c.json({ collection_id: id, subscribed })
  })

  app.post('/api/v1/reader/collections/:id/shares', (c) => {
    requiredAccount(c, state)
    requiredBooklist(c, state, c.req.param('id'))
    return c.json({ status: 'recorded' })
  })

  app.post('/api/v1/reader/booklists', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const made = newBooklist(account.userId, {
      title: writtenText(body, 'title', 100),
      description: textIn(body, 'description'),
      books: booksIn(body),
      isByAi: false,
    })
    state.setBooklists([made, ...state.booklists()])
    return c.json({ ...booklistDetail(c, state, made), id: booklistIdOf(made) }, 201)
  })

  app.get('/api/v1/reader/booklists/:id', (c) => {
    const list = visibleBooklists(state, accountOf(c, state)).find((it) => booklistIdOf(it) === c.req.param('id'))
    if (!list) throw new Refusal(404, 'not_found')
    return c.json({ ...booklistDetail(c, state, list), id: booklistIdOf(list) })
  })

  app.get('/api/v1/reader/collections/:id/managers', (c) => {
    const list = managedBooklist(c, state, c.req.param('id'))
    return c.json([...list.managers, ...list.invited].map((userId) => managerAnswer(list, userId)))
  })

  app.post('/api/v1/reader/collections/:id/managers', async (c) => {
    const list = managedBooklist(c, state, c.req.param('id'))
    const invited = state.accounts.byIdentifier(requiredText(await bodyOf(c), 'account_name'))
    if (!invited) throw new Refusal(404, 'not_found')
    const isKnown = [...list.managers, ...list.invited].includes(invited.userId)
    if (!isKnown) change(list, { invited: [...list.invited, invited.userId] })
    return c.json(managerAnswer(list, invited.userId), 201)
  })

  app.get('/api/v1/reader/collection-manager-invitations', (c) => {
    const { userId } = requiredAccount(c, state)
    const lists = state.booklists().filter(({ invited }) => invited.includes(userId))
    return c.json(lists.map((list) => managerAnswer(list, userId)))
  })

  app.post('/api/v1/reader/collections/:id/manager-invitation/accept', (c) => {
    const { userId } = requiredAccount(c, state)
    const list = state.booklists().find(({ id }) => id === c.req.param('id'))
    if (!list?.invited.includes(userId)) throw new Refusal(404, 'not_found')
    const managers = [...list.managers, userId]
    change(list, { managers, invited: list.invited.filter((id) => id !== userId) })
    return c.json(managerAnswer({ ...list, managers }, userId))
  })

  app.delete('/api/v1/reader/collections/:id/managers/:userId', (c) => {
    const list = managedBooklist(c, state, c.req.param('id'))
    const others = (userIds: readonly string[]) => userIds.filter((userId) => userId !== c.req.param('userId'))
    change(list, { managers: others(list.managers), invited: others(list.invited) })
    return c.body(null, 204)
  })

  app.get('/api/v1/reader/collections/:id/my-management-access', (c) => {
    const account = requiredAccount(c, state)
    return c.json({ accepted: canManage(requiredBooklist(c, state, c.req.param('id')), account) })
  })

  const nameOf = (userId: string) => state.accounts.byId(userId)?.displayName ?? personOf(userId)?.name ?? userId

  const managerAnswer = (list: Booklist, userId: string) => ({
    collection_id: list.id,
    collection_title: list.title,
    user_id: userId,
    display_name: nameOf(userId),
    inviter_name: nameOf(list.ownerId ?? ''),
    accepted: list.managers.includes(userId),
  })
}
