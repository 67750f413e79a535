import type { Context } from 'hono'
import { booklistCard } from '../answers/booklists'
import { reviewAnswer } from '../answers/posts'
import { type User, userOf } from '../answers/users'
import { workCard } from '../answers/works'
import type { Area } from '../area'
import { anybody, worksOf } from '../library/authors'
import { chancesOf } from '../library/ids'
import { workOf } from '../library/library'
import { people } from '../library/people'
import { daysAgo } from '../library/times'
import { limitOf, pageOf } from '../paging'
import { Refusal } from '../refusal'
import { accountOf, requiredAccount } from '../request'

/** Whether one person of the library follows another: about one in four does. */
const isFan = (follower: string, of: string) => follower !== of && chancesOf(`${follower} follows ${of}`)() < 0.25

/** The public side of everybody, and who follows whom. */
export const usersArea: Area = (app, state) => {
  const path = '/api/v1/reader/users/:userId'

  /** Accounts say themselves whom they follow; the other people of the library do so by chance. */
  function followedBy(userId: string): readonly string[] {
    const account = state.accounts.byId(userId)
    if (account) return state.follows.of(account)
    return anybody(userId) ? people().flatMap(({ id }) => (isFan(userId, id) ? id : [])) : []
  }

  const followersOf = (userId: string): readonly string[] => {
    const ids = new Set([...people().map(({ id }) => id), ...state.accounts.all().map((account) => account.userId)])
    return [...ids].filter((id) => followedBy(id).includes(userId))
  }

  function requiredUser(c: Context): User {
    const user = userOf(c, state, c.req.param('userId') ?? '')
    if (!user) throw new Refusal(404, 'not_found')
    return user
  }

  app.get(path, (c) => {
    const user = requiredUser(c)
    const { user_id: userId } = user
    const account = accountOf(c, state)
    const booklists = publicBooklists(userId)
    const stats = {
      following_count: followedBy(userId).length,
      follower_count: followersOf(userId).length,
      work_count: worksOf(userId).length,
      booklist_count: booklists.length,
      review_count: reviewsBy(userId).length,
      personal_collection_subscriber_count: 0,
    }
    const following = !!account && state.follows.of(account).includes(userId)
    const is_self = account?.userId === userId
    return c.json({ ...user, stats, following, is_self, personal_collection_id: null })
  })

  app.on(['POST', 'DELETE'], `${path}/follow`, (c) => {
    const account = requiredAccount(c, state)
    const { user_id: userId } = requiredUser(c)
    if (userId === account.userId) throw new Refusal(403, 'forbidden')
    const others = state.follows.of(account).filter((id) => id !== userId)
    const following = c.req.method === 'POST'
    state.follows.set(account, following ? [userId, ...others] : others)
    return c.json({ user_id: userId, following, follower_count: followersOf(userId).length })
  })

  for (const [name, idsOf] of Object.entries({ followers: followersOf, following: followedBy })) {
    app.get(`${path}/${name}`, (c) => {
      const account = requiredAccount(c, state)
      const { user_id: userId } = requiredUser(c)
      const wanted = (c.req.query('q') ?? '').trim().toLowerCase()
      const users = idsOf(userId).flatMap((id) => userOf(c, state, id) ?? [])
      const found = users.filter(({ display_name }) => display_name.toLowerCase().includes(wanted))
      const { items, next_cursor } = pageOf(c, found, ({ user_id }) => user_id)
      const own = state.follows.of(account)
      const answer = items.map((user) => ({
        ...user,
        following: own.includes(user.user_id),
        followed_at: daysAgo(400 * chancesOf(`${userId}${user.user_id}`)()),
      }))
      return c.json({ total: found.length, items: answer, next_cursor })
    })
  }

  const publicBooklists = (userId: string) =>
    state.booklists().filter(({ ownerId, visibility }) => ownerId === userId && visibility === 'public')

  app.get(`${path}/booklists`, (c) => {
    const lists = publicBooklists(requiredUser(c).user_id)
    const items = lists.slice(0, limitOf(c)).map((list) => booklistCard(c, state, list))
    return c.json({ total: lists.length, items })
  })

  const reviewsBy = (userId: string) =>
    state.posts
      .of('work_comment')
      .filter((post) => post.userId === userId && !post.parentId && post.status === 'published')

  app.get(`${path}/reviews`, (c) => {
    const reviews = reviewsBy(requiredUser(c).user_id)
    const items = reviews.slice(0, limitOf(c)).map((post) => ({
      ...reviewAnswer(c, state, post),
      work_id: post.place,
      work_title: workOf(post.place)?.title ?? '',
    }))
    return c.json({ total: reviews.length, items })
  })

  app.get(`${path}/works`, (c) => {
    const works = worksOf(requiredUser(c).user_id)
    return c.json({ total: works.length, items: works.slice(0, limitOf(c)).map((work) => workCard(c, state, work)) })
  })
}
